import type { MessageFamily } from '../family'

/** The English level test: choosing age and level, profiles, and the test itself. */
export const cefrPage = {
  navTitle: ['英语分级评测', 'CEFR Level Test'],
  examTitle: ['正在答题', 'In progress'],

  heroTitle: ['少儿英语分级评测', 'English level test for kids'],
  heroSubPick: ['先选年龄，再选等级', 'Pick an age, then a level'],
  heroSubProfile: ['已读取档案年龄，选择测评等级', 'Age set from profile — pick a level'],

  profilesHubTitle: ['家庭成员与学习档案', 'Family & learner profiles'],
  profilesHubSub: ['创建档案、家庭绑定、评测记录与扫码', 'Profiles, family linking, test history & scan'],
  loginAccount: ['登录账号', 'Sign in'],
  loginCloudSave: ['永久存档', 'Cloud save'],
  guestMode: ['游客模式', 'Guest mode'],
  guestTemp: ['本次临时评测', 'One-time test'],
  createProfile: ['创建档案', 'Create profile'],
  createProfileCloud: ['云端永久保存', 'Saved to the cloud'],

  guideDemo: ['操作指引', 'How to use'],
  guideLevels: ['等级对照', 'Level guide'],

  focusSelecting: ['正在选择：', 'Selecting: '],
  focusProfilePrefix: ['已读取档案年龄，', 'Age set from profile — '],
  focusAge: ['年龄', 'age'],
  focusLevel: ['等级', 'level'],
  focusPickLevel: ['选择测评等级', 'pick a level'],

  recLevel: ['推荐等级：', 'Suggested: '],
  cambridgeExam: ['剑桥考试：', 'Cambridge: '],
  summaryAge: ['年龄', 'Age'],
  summaryLevel: ['等级', 'Level'],
  summaryProfile: ['档案', 'Profile'],

  startExam: ['🐰 开始评测', '🐰 Start test'],
  startExamSoon: ['🐰 开始评测（即将开放）', '🐰 Start test (Coming soon)'],
  comingSoon: ['即将开放，敬请期待', 'Coming soon, stay tuned'],

  pickAgeTitle: ['选择年龄', 'Select age'],
  pickLevelTitle: ['选择等级', 'Select level'],
  pickAgeHint: ['橙色为对应等级', 'Orange marks matching levels'],
  pickLevelHint: ['紫色为对应年龄推荐等级', 'Purple marks age-suggested levels'],
  done: ['完成', 'Done'],

  welcomeTitle: ['✨ 便捷操作', '✨ Quick tips'],
  welcomeLine1: ['· 选完年龄后点击圆心，可回到重新选年龄', '· Picked an age? Tap the center to choose again'],
  welcomeLine2: ['· 点左上角「操作指引」，跟着练一遍就会了', '· Tap “How to use” at top left for a quick walkthrough'],
  welcomeLine3: ['· 点右上角「等级对照」查看完整对照', '· Tap “Level guide” at top right for the full table'],
  gotIt: ['知道了', 'Got it'],
  skip: ['跳过', 'Skip'],

  guideTableTitle: ['参考推荐等级', 'Suggested levels'],
  guideColAge: ['年龄', 'Age'],
  guideColLevel: ['等级', 'Level'],
  guideColVocab: ['词汇量', 'Vocabulary'],
  guideColCam: ['剑桥考试', 'Cambridge'],
  guideColScene: ['适配场景', 'Scenario'],

  switchUser: ['切换用户', 'Switch user'],
  switchSub: ['选择学习档案开始评测，或临时使用游客模式', 'Pick a profile or use guest mode'],
  guestLocalOnly: ['临时评测，数据仅存本机', 'One-time test, saved on this device only'],
  createProfileBtn: ['创建{type}档案', 'Create {type} profile'],

  modePickTitle: ['🐰 选择评测方式', '🐰 Choose how to test'],
  modeCreateTitle: ['新建学习档案', 'New learning profile'],
  modeSubCreateType: ['请选择档案类型，填写后即可开始评测', 'Choose a profile type and fill it in to start the test'],
  modeSubHasProfile: [
    '推荐使用学习档案，永久保存评测数据与成长记录',
    'Use a profile to keep your results and track progress',
  ],
  modeSubNoProfile: [
    '建议先创建学习档案，永久保存评测记录，还能查看成长曲线',
    'Create a profile first to keep your results and see progress over time',
  ],

  useProfileCard: ['使用学习档案', 'Use Learner Profile'],
  loginCreateProfile: ['登录并创建档案', 'Sign in & create profile'],
  pickProfileStart: ['选择档案开始评测', 'Pick a profile & start'],
  createProfileNow: ['立即创建档案', 'Create profile now'],
  guestTry: ['暂不建档，游客模式体验（仅本次有效，数据仅存本机）', 'Try as guest (this device only)'],
  profileLimit: ['档案数量已达上限', 'Profile limit reached'],

  pickProfileTitle: ['选择学习档案', 'Select learning profile'],
  noProfileYet: ['还没有学习档案，请先创建', 'No profiles yet — create one first'],
  createProfileLink: ['创建档案', 'Create profile'],

  newProfilePre: ['新建', 'New '],
  profileSuffix: ['档案', ' profile'],
  profileFormSub: ['填写基本信息，保存后即可开始评测', 'Basic info — save to start the test'],

  birthDate: ['出生日期', 'Date of Birth'],
  relation: ['与孩子关系', 'Relation to Child'],
  nationality: ['国籍', 'Nationality'],
  region: ['所在地区', 'Region'],
  regionPlaceholder: ['请选择省、市、区县', 'Province, city, district'],

  saving: ['保存中…', 'Saving…'],
  saveAndStart: ['保存并开始', 'Save & start'],
  switch: ['切换', 'Switch'],
  guestExperience: ['游客体验', 'Guest'],
  noProfileSelected: ['未选择档案', 'No profile selected'],

  dragLevel: ['拖动指针选等级', 'Drag to pick level'],
  dragAge: ['拖动指针选年龄', 'Drag to pick age'],

  demo: {
    'pick-age': {
      title: ['第 1 步', 'Step 1'],
      text: ['请在外圈点击或拖动，选择一个年龄', 'Tap or drag the outer ring to pick an age'],
    },
    'pick-level': {
      title: ['第 2 步', 'Step 2'],
      text: ['很好！现在继续拖动或点击外圈，选择一个等级', 'Great! Drag or tap the outer ring to pick a level'],
    },
    'back-age': {
      title: ['第 3 步', 'Step 3'],
      text: ['点击圆心区域，可以重新选择年龄', 'Tap the center to reselect age'],
    },
    done: {
      title: ['完成', 'Done'],
      text: ['你已学会全部快捷操作，可以开始评测啦！', "You're ready — start the test!"],
    },
  },
  profileDemo: {
    'pick-level': {
      title: ['第 1 步', 'Step 1'],
      text: ['你已建立个人档案，选择一个等级', 'Profile ready — pick a test level'],
    },
    center: {
      title: ['第 2 步', 'Step 2'],
      text: ['点击中心圆，一键回到推荐等级', 'Tap center to jump to suggested level'],
    },
    done: {
      title: ['完成', 'Done'],
      text: ['您已学会全部快捷操作，可以开始评测啦！', "You're ready — start the test!"],
    },
  },

  resumeTitle: ['上次的评测还没做完', 'This test isn’t finished yet'],
  resumeText: [
    '已完成 {answered}/{total} 题，接着做吗？',
    '{answered} of {total} questions are done. Go on with them?',
  ],
  resumeGoOn: ['继续作答', 'Go on'],
  resumeAnew: ['重新开始', 'Start again'],

  examAgeLabel: ['评测年龄：', 'Age band: '],
  examLevelLabel: ['当前等级：', 'Level: '],
  sectionDone: ['✓ 完成', '✓ Done'],
  questionTotal: ['总题 {n}/{total}', 'Q {n}/{total}'],
  listeningBadge: ['👂 听力题', '👂 Listening'],
  listeningQ: ['第 {n} / {total} 题', 'Q {n} / {total}'],
  speakingBadge: ['🗣️ 口语题', '🗣️ Speaking'],
  speakingQ: ['第 {n} / {total} 题', 'Q {n} / {total}'],
  speakingPick: ['请阅读题目，选择最恰当的口语表达', 'Read the prompt and pick the best spoken answer'],

  guidePrompt: ['引导问句', 'Guide question'],
  speakHoldSub: ['按住录音，松开提交（最长 60 秒）', 'Hold to record, release to submit (max 60s)'],
  scoreTotal: ['总分', 'Total'],
  scoreAccuracy: ['准确度', 'Accuracy'],
  phoneFeedback: ['音素反馈', 'Phoneme feedback'],

  spellHint: ['拼写提示', 'Spelling hint'],
  fillHint: ['补全提示', 'Fill-in hint'],
  writingPlaceholder: ['请输入完整单词', 'Type the full word'],

  skipQuestion: ['跳过本题', 'Skip question'],
  skipSection: ['跳过{section}', 'Skip {section}'],
  writingRefTitle: ['✍️ 短句仿写（参考题，不计分）', '✍️ Sentence practice (reference, not scored)'],
  writingRef: ['参考：', 'Reference: '],
  prevQuestion: ['上一题', 'Previous'],
  nextQuestion: ['下一题', 'Next'],
  submitPaper: ['🎉 交卷', '🎉 Submit'],

  typeImageTextImage: ['题文图答', 'Text + image answer'],
  typeTextImageText: ['题图文答', 'Text + image prompt'],
  typeWordReadText: ['文字跟读', 'Read aloud (text)'],
  typeWordReadImage: ['看图跟读', 'Read aloud (picture)'],
  typeSpellImage: ['看图拼写', 'Spell from picture'],
  typeLetterFill: ['字母填空', 'Letter fill-in'],
  typeWordSpell: ['单词拼写', 'Word spelling'],
  typeListenPickImage: ['听音选图', 'Listen & pick image'],
  typeSingleChoice: ['单选题', 'Multiple choice'],

  stemTipReadingImage: ['请阅读题目，选择对应图片', 'Read the prompt and pick the matching image'],
  stemTipReadingWord: ['请选择图片对应的英语单词', 'Pick the English word for the image'],
  stemTipWriting: ['请根据提示补全或拼写单词', 'Complete or spell the word from the hint'],

  speakDone: ['本题已完成打分', 'Scored for this question'],
  speakEvaluating: ['评测中…', 'Scoring…'],
  speakRelease: ['松开结束录音', 'Release to stop'],
  speakRetry: ['按住重录', 'Hold to record again'],
  speakHold: ['按住录音', 'Hold to record'],

  listenPlaying: ['正在播放…', 'Playing…'],
  listenAuto: ['自动播放中', 'Auto-playing'],
  listenFinished: ['已听完', 'Finished listening'],
  listenTap: ['点我播放', 'Tap to play'],

  listenHintPlaying: ['竖起小耳朵，仔细听小兔子朗读', 'Listen carefully to the bunny'],
  listenHintWait: ['马上开始，请稍等片刻', 'Starting soon, please wait'],
  listenHintGoAnswer: ['每题最多听 2 次，现在去选答案吧', 'Max 2 plays — pick your answer'],
  listenHintOnceMore: ['还可再听 1 次，点左边按钮播放', 'One more play left — tap the button'],
  listenHintDefault: ['竖起小耳朵听一听，每人每题最多 2 次', 'Listen carefully — max 2 plays per question'],

  loadNetwork: ['无法连接题库服务，请检查网络后重试', 'Cannot reach question bank — check network'],
  loadNetworkWithCount: [
    '题库拉取异常（服务端{n}题），请检查网络后重试',
    'Question bank error (server {n} items) — check network',
  ],
  loadApprovedEmpty: ['暂无已通过题目，请先在管理端审核通过', 'No approved questions — approve in admin first'],
  loadSectionMissing: ['{sections}板块暂无已通过题', 'No approved questions in: {sections}'],
  loadPaperPartial: ['已通过题不足，{detail}', 'Not enough approved questions: {detail}'],
  loadFailed: ['试卷加载失败', 'Failed to load test'],
  bankShort: ['题库不足，仅 {n}/40 题', 'Only {n}/40 questions available'],

  toastMatchedLevel: ['已匹配推荐等级', 'Matched suggested level'],
  toastAgeFromProfile: ['年龄已根据档案自动确定', 'Age set from profile'],
  toastPickAge: ['请先选择年龄', 'Select age first'],
  toastPickLevel: ['请先选择等级', 'Select level first'],
  toastPickProfile: ['请选择档案', 'Select a profile'],
  toastProfileCreated: ['档案已创建', 'Profile created'],
  toastIdFilled: ['身份信息已填入', 'ID info applied'],

  ocrFail: ['识别失败', 'Recognition failed'],
  ocrLoading: ['识别中…', 'Recognizing…'],
  saveFail: ['保存失败', 'Save failed'],
  createFail: ['创建失败', 'Create failed'],
  guidePlayFail: ['语音播放失败，请检查网络', 'Playback failed — check network'],

  recordSilent: ['检测到长时间静音', 'Long silence detected'],
  pronPass: ['发音不错！', 'Nice pronunciation!'],
  pronRetry: ['再练练会更好', 'Keep practicing!'],
  audioFail: ['语音播放失败，请点左侧按钮重试', 'Playback failed — tap left to retry'],
  listenMax: ['本题已播放 2 次啦', 'Already played twice'],

  completeSectionFirst: ['请按顺序先完成「{section}」', 'Finish “{section}” first'],
  sectionEmpty: ['该板块暂无题目', 'No questions in this section'],
  allDoneSubmit: ['已全部完成，可交卷', 'All done — you can submit'],
  speakScoreFirst: ['请先完成口语录音打分', 'Complete speaking score first'],
  enterWord: ['请先输入单词', 'Enter the word first'],
  pickAnswer: ['先选一个答案吧～', 'Pick an answer first'],
  finishAllBeforeSubmit: ['请按顺序完成全部题目后再交卷', 'Finish all questions before submitting'],
  remainingUnanswered: ['还有 {n} 题没做完哦～', '{n} question(s) still unanswered'],
  prevSection: ['上一板块', 'previous section'],

  myProfiles: ['我的档案', 'My Profiles'],
  signInFirst: ['请先登录', 'Please sign in first'],
  moreActions: ['更多操作', 'More actions'],
  age: ['{age}岁 · ', 'Age {age} · '],
  scoringFailed: ['评测失败', 'Scoring failed'],
  scoringFailedWithCode: ['评测失败（{code}），请重录', 'Scoring failed ({code}). Record again'],
  micDenied: ['未获得麦克风权限，请在系统设置中开启', 'No access to the microphone. Allow it in the system settings'],
  recordingTooShort: ['录音太短，请按住按钮至少 0.8 秒', 'Too short — hold at least 0.8s'],
  recordingSilent: ['未检测到有效声音，请靠近麦克风再试', 'No voice was heard. Move closer to the microphone'],
  wordMissing: ['题目缺少单词，请刷新后重试', 'The question has no word. Start the test again'],
  formatNotSupported: ['录音格式不兼容，请更新应用后重试', 'This recording format is not supported. Update the app'],
  speakingNotSetUp: ['口语评测服务未配置，请联系管理员', 'Speaking tests are not set up. Contact the administrator'],
  speakingKeysMismatch: [
    '讯飞 AppID 与 APIKey 不匹配，请核对控制台三项密钥',
    'The AppID and APIKey of the speaking service do not match',
  ],
  speakingUnavailable: ['口语评测服务暂不可用，请稍后重试', 'Speaking tests are not available now. Try later'],
  scoringUnreachable: [
    '评测连接失败，请检查网络或小程序 socket 合法域名',
    'The scoring service cannot be reached. Check your network',
  ],
  scoringNetworkError: ['网络异常，请检查网络后重录', 'Network error. Check it and record again'],
  scoringUnavailable: ['评测服务暂时不可用，请稍后重录', 'Scoring is not available now. Record again later'],
  playbackFailed: ['语音播放失败，请检查网络', 'Playback failed. Check your network'],
  speakingNotActivated: [
    '当前应用未开通对应讯飞口语评测服务，请确认已添加「语音评测suntone」',
    'The speaking service is not activated: “语音评测suntone” is missing',
  ],
} satisfies MessageFamily
