/** What the cards say by which the arrival card is shared: Chinese in both languages, like the chats they go to. */
interface CardTexts {
  title: string
  desc: string
}

export const MDAC_INVITATION_TITLE = '邀请你填写马来西亚入境卡（MDAC）'

export const MDAC_SHARE_CARDS = {
  invitation: {
    title: '邀请填写入境卡（MDAC）·7日内可连填多人',
    desc: '链接 7 日内有效，可连续填写多位家人；完成后出现在邀请人的入境信息列表',
  },
  helpToSubmit: {
    title: '帮我用 App 提交马来西亚入境卡（MDAC）',
    desc: '资料已在云端；请用 App 打开「入境信息」后提交官网登记',
  },
  travelers: {
    title: '全家入境资料一站管理（马来西亚 MDAC）',
    desc: '入境卡多人管理，新增时可护照识别速填',
  },
  blankForm: {
    title: '马来西亚 MDAC 入境卡 · 在线填写',
    desc: '护照识别速填 · 全家入境资料一站管理',
  },
} as const satisfies Record<string, CardTexts>
