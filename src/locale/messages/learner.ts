import type { MessageFamily } from '../family'

/** Learner profiles of the level test. */
export const learner = {
  loading: ['加载中…', 'Loading…'],
  current: ['当前', 'Active'],
  assessmentHistory: ['评测记录', 'Assessment History'],
  assessmentHistoryLine1: ['评测', 'Assessment'],
  assessmentHistoryLine2: ['记录', 'History'],
  edit: ['修改', 'Edit'],
  unbind: ['解除绑定', 'Unbind'],
  recommended: ['推荐', 'Recommended'],

  createProfileHead: ['创建学习档案', 'Create Learner Profile'],
  benefit1: ['✓ 评测结果云端永久保存，换设备也不丢失', '✓ Cloud-saved results across devices'],
  benefit2: ['✓ 多轮历史记录随时回看，进步一目了然', '✓ Full history & progress at a glance'],
  benefit3: ['✓ 成长曲线与能力雷达，跟踪长期变化', '✓ Growth charts & skill radar'],
  benefit4: ['✓ 支持多个孩子档案，全家学习都能管', '✓ Multiple child profiles for the family'],
  createAdult: ['创建本人档案', 'My Profile'],
  createChild: ['创建孩子档案', 'Child'],

  editProfile: ['编辑档案', 'Edit Profile'],
  newProfilePre: ['新建', 'New'],
  adult: ['本人', 'Self'],
  child: ['孩子', 'Child'],
  profileSuffix: ['档案', ' Profile'],
  editProfileSub: ['修改后将更新档案信息', 'Updates will save to this profile'],
  newProfileSub: ['填写基本信息，保存后即可使用', 'Fill in basics to get started'],

  smartScan: ['智能识别', 'Smart Scan'],
  smartFill: ['智能填写', 'Smart Fill'],
  scanSub: ['拍照 / 从相册选择', 'Camera / Photo Library'],
  quickCreateBadge: ['3秒建档', '3s setup'],

  birthDate: ['出生日期', 'Date of Birth'],
  relation: ['与孩子关系', 'Relation to Child'],
  nationality: ['国籍', 'Nationality'],
  nationalityTitle: ['选择国籍 / Nationality', 'Nationality'],
  nationalityPlaceholder: ['请选择国籍 / Please choose', 'Please choose'],
  nationalitySearchPh: ['输入字母或中文搜索国家 · Search country', 'Search country'],
  nationalitySearchHint: ['切换「常用国家」或「全部国家」；也可输入搜索', 'Switch common/all countries or search'],
  region: ['所在地区', 'Region'],
  regionPlaceholder: ['请选择省、市、区县', 'Province, city, district'],

  spouseProfile: ['配偶档案', 'Spouse'],
  adultProfile: ['本人档案', 'My Profile'],
  childProfile: ['孩子档案', 'Child'],
  spouseViewOnly: ['配偶档案仅可查看', 'Spouse profile is view-only'],
  createProfileFirst: ['请先创建档案', 'Create a profile first'],
  familyMember: ['家庭成员', 'Family member'],

  unbindTitle: ['解除绑定', 'Unbind'],
  unbindContent: [
    '已绑定家庭成员 {name} 解除后将无法实时查看对方账号下的孩子档案，确定继续？',
    'Unbind {name}? You will no longer see their child profiles in real time.',
  ],

  idFilled: ['身份信息已填入', 'ID info filled in'],
  selectBirthDate: ['请选择出生日期', 'Select date of birth'],
  selectRelation: ['请选择与孩子关系', 'Select relation'],
  selectGender: ['请选择性别', 'Select gender'],
  selectNationality: ['请选择国籍', 'Select nationality'],
  saved: ['已保存', 'Saved'],

  idConflictTitle: ['身份证已被添加', 'ID Already Added'],
  idConflictContent: [
    '该身份证对应的孩子「{child}」已被账号「{owner}」添加。可发送配偶共同查看请求，或提交申诉。',
    'Child 「{child}」 is linked to 「{owner}」. Send a spouse view request or appeal.',
  ],
  sendRequest: ['发送请求', 'Send Request'],
  appeal: ['申诉', 'Appeal'],
  requestSent: ['已发送共同查看请求', 'Request sent'],
  otherParty: ['对方', 'Other user'],
} satisfies MessageFamily
