import type { MessageFamily } from '../family'

/** What people agree to before passports are handled, and the full notice behind it. */
export const mdacConsent = {
  module: {
    title: ['使用入境卡辅助填写前请确认', 'Before you use the arrival card assistant'],
    notOfficial: [
      '本功能仅辅助填写马来西亚电子入境卡（MDAC），不是马来西亚移民局的服务，也未获其授权。',
      'This tool helps you fill in the Malaysia Digital Arrival Card (MDAC). It is not run or authorised by the Immigration Department.',
    ],
    whereKept: [
      '护照、行程等属于敏感个人信息，将保存在本应用及位于中国大陆的服务器，用于填写、协助填写和停留提醒。',
      'Passport and trip details are sensitive personal data. They are kept in the app and on servers in mainland China, for filling, assisted filling and stay reminders.',
    ],
    photos: [
      '照片可能交由第三方识别服务读取，识别结果请逐项核对。这些资料不会用于广告。',
      'Photos may be read by outside recognition services, so please review every field. Your data is never used for advertising.',
    ],
    responsibility: [
      '出行人须保证资料真实、完整。本功能不构成法律、签证或移民建议。',
      'The traveler is responsible for true and complete details. Nothing here is legal, visa or immigration advice.',
    ],
  },
  platform: {
    title: ['授权平台协助填写', 'Let our staff fill it in'],
    authorise: [
      '您授权平台工作人员将已保存的资料录入官网，登记结果以官网为准。',
      'You authorise our staff to enter your saved details on the official site. The result shown there prevails.',
    ],
    result: [
      '工作人员将在合理时间内完成并通知您结果；如有 PIN，会一并告知。',
      'They finish within a reasonable time and tell you the result, with the PIN where there is one.',
    ],
    access: [
      '您可随时查看或删除出行人。工作人员如何访问资料，详见《隐私政策》。',
      'You can view or delete travelers at any time. The Privacy Policy explains what staff can see.',
    ],
  },
  prefillShare: {
    title: ['分享已填写的资料', 'Share a filled form'],
    validity: [
      '链接 7 日内有效，对方打开后，已填资料（含护照信息）将加入对方的入境信息。',
      "The link is valid for 7 days. It adds the filled details, including the passport, to the recipient's list.",
    ],
    entitled: [
      '请确认您有权分享这些资料，且不要将链接转发给其他人。',
      'Share only what you are entitled to share, and do not forward the link to anybody else.',
    ],
  },
  prefillAccept: {
    title: ['接收好友分享的资料', 'Import shared details'],
    joinsYours: [
      '好友分享的资料将加入您的入境信息，分享的副本将在 7 日后删除。',
      'The shared details join your list. The shared copy is deleted after 7 days.',
    ],
    check: [
      '请确认来源可信，并在使用前核对各项资料。',
      'Accept only from somebody you trust, and check the details before you use them.',
    ],
  },
  inviteSend: {
    title: ['邀请好友填写', 'Invite somebody to fill in'],
    whatFriendsDo: [
      '好友可在 7 日内为您填写，资料将进入您的入境信息；对方不会登录或切换到您的账号。',
      'For 7 days, friends can add travelers to your list. They do not sign in to or switch to your account.',
    ],
    whomToInvite: [
      '请仅邀请有权提供资料的亲友。已登录的好友可能在自己的账号中保留一份副本。',
      'Invite only relatives and friends who may give these details. A friend who is signed in may keep a copy.',
    ],
  },
  inviteFill: {
    title: ['为邀请人填写', 'Fill in for your inviter'],
    whereItGoes: [
      '您填写的资料将保存到邀请人的入境信息，您不会登录对方的账号。',
      "What you enter goes to your inviter's list. You are not signed in to their account.",
    ],
    entitled: [
      '请确认您有权提供且资料准确。如您已登录，自己的账号中可能保留一份副本。',
      'Enter only accurate details that you are entitled to give. If you are signed in, a copy may stay in your own list.',
    ],
  },
  webview: {
    title: ['即将打开 MDAC 官网', 'Opening the official MDAC site'],
    prefillOnly: [
      '即将打开马来西亚移民局官网，本应用仅为您预填登记表。',
      'The official site of the Immigration Department opens next. The app only prefills its form.',
    ],
    whenRegistered: [
      '只有您亲自核对、完成官网验证码并点击 SUBMIT 才算登记；预填不等于有效登记。',
      "The card is registered only when you check it, enter the site's verification code and tap SUBMIT. A prefill is not a registration.",
    ],
  },

  notice: {
    termsLink: ['《服务协议》', 'Terms of Service'],
    privacyLink: ['《隐私政策》', 'Privacy Policy'],
    officialSiteLink: ['MDAC 官网（移民局）', 'Official MDAC site (Immigration)'],
    service: {
      title: ['服务性质', 'What this service is'],
      purpose: [
        '本服务帮助您整理家人的入境资料，并预填马来西亚电子入境卡（MDAC）。',
        "This service keeps your family's arrival details and prefills the Malaysia Digital Arrival Card (MDAC).",
      ],
      notOfficial: [
        '本服务不是马来西亚移民局的官方渠道，也未获其授权。您随时可以直接在官网登记。',
        'It is not a channel of the Immigration Department of Malaysia, nor authorised by it. You can always register on the official site yourself.',
      ],
    },
    yourDetails: {
      title: ['您的责任与资料准确性', 'Your responsibility'],
      trueAndComplete: [
        '请保证所填资料真实、完整，并与护照一致。',
        'Your details must be true and complete, and match the passport.',
      ],
      recognition: [
        '照片识别和地址查询可能出错，提交前请逐项核对。',
        'Photo recognition and address lookup can be wrong. Check every field before you submit.',
      ],
      stayHints: [
        '停留天数和离境提醒仅供参考，以入境时获准的期限及官方规定为准。',
        'Hints on how long you may stay are for reference only. What you were granted on entry and the official rules prevail.',
      ],
    },
    submitting: {
      title: ['预填与正式提交', 'Prefilling is not submitting'],
      byYouAlone: [
        '本应用只预填，不会替您提交。您在官网完成验证码并点击 SUBMIT 后，登记才算完成。',
        'The app prefills the form and never submits it. You are registered once you have entered the verification code on the official site and tapped SUBMIT.',
      ],
      browsers: [
        '微信小程序和浏览器不能操作其他网站的页面，因此无法预填官网；请使用 App，或在官网手动填写。',
        "The WeChat mini program and web browsers cannot act on another site's page, so they cannot prefill it. Use the app, or fill in the official form by hand.",
      ],
    },
    personalData: {
      title: ['个人信息', 'Personal data'],
      whatIsCollected: [
        '我们收集出行人的姓名、护照、出生信息、联系方式、行程和住宿，仅用于填写、协助填写和停留提醒。',
        "We collect each traveler's name, passport, birth details, contact, trip and accommodation, only for filling, assisted filling and stay reminders.",
      ],
      whereKept: [
        '资料保存在您的手机及位于中国大陆的服务器，直至您删除出行人或注销账号；分享的副本到期后删除。',
        'They are kept on your phone and on servers in mainland China until you delete the traveler or your account. Shared copies are deleted when they expire.',
      ],
      photos: [
        '您选择识别的照片可能交由第三方识别服务读取。',
        'Photos that you choose to scan may be read by outside recognition providers.',
      ],
      staff: [
        '您申请协助填写后，管理员可查看该份资料，以便录入官网。',
        'When you ask for assisted filling, administrators can see that form in order to enter it on the official site.',
      ],
    },
    friends: {
      title: ['好友代填与邀请', 'Friends and invitations'],
      invitations: [
        '邀请链接 7 日内有效，好友填写的出行人将进入您的入境信息，对方不会登录您的账号。',
        'An invitation is valid for 7 days. Travelers that friends fill in join your list, and they are never signed in to your account.',
      ],
      filledForms: [
        '分享已填资料的链接同样 7 日内有效，其中包含护照信息，请勿转发给无关人员。',
        'A link to a filled form is valid for 7 days too. It carries passport details, so do not pass it on.',
      ],
      consent: [
        '为他人填写或分享前，请先取得本人同意。',
        'Ask people for their consent before you enter or share their details.',
      ],
    },
    minors: {
      title: ['未成年人', 'Minors'],
      guardians: [
        '未成年人的资料应由父母或其他监护人填写，或经其同意后填写。',
        "A minor's details must be entered by a parent or guardian, or with their consent.",
      ],
    },
    disclaimer: {
      title: ['免责声明', 'Disclaimer'],
      noAdvice: [
        '本服务不构成法律、签证或移民建议，也不保证登记成功或获准入境。',
        'This service is not legal, visa or immigration advice, and guarantees neither a registration nor entry.',
      ],
      liability: [
        '在法律允许的范围内，我们不对资料有误、官网变更或中断造成的损失负责。',
        'As far as the law allows, we are not liable for losses caused by wrong details, or by changes and outages of the official site.',
      ],
    },
  },
} satisfies MessageFamily
