/*
 * Puts three system messages into the database, two for the demo parent and one for the demo
 * merchant. Each goes through `tell`, which turns an age in days into a date, so the messages keep
 * their age whenever the demo is filled.
 */
import { DAY_MS } from '../core/limits'
import type { Texts } from '../core/problem'
import type { DemoContent } from '../core/services'
import { SystemMessages } from '../notices/records'
import { demoAccounts } from './accounts'

const fill: DemoContent = ({ db }) => {
  // The age also decides whether a message counts as read: more than seven days does, exactly
  // seven does not. So the welcome of 16 days ago is read, and those of 1 and 2 days ago are still
  // unread.
  const tell = (uid: number, daysAgo: number, type: string, title: Texts, body: Texts) =>
    db.collection(SystemMessages).insert({
      uid,
      title,
      body,
      payload: { type },
      isRead: daysAgo > 7,
      createdAt: Date.now() - daysAgo * DAY_MS,
    })

  tell(
    demoAccounts.parent.id,
    16,
    'system',
    ['欢迎来到 Tarnwell', 'Welcome to Tarnwell'],
    [
      '先看看吉隆坡的语言机构，把喜欢的加入清单，再慢慢比较。有任何问题，平台客服每天都在。',
      'Have a look at the language schools in Kuala Lumpur, put those you like on your wishlist, and compare them in your own time. Our support is there every day.',
    ],
  )
  tell(
    demoAccounts.parent.id,
    1,
    'system',
    ['出行前别忘了入境卡', 'Your arrival card before you fly'],
    [
      '马来西亚电子入境卡（MDAC）可在抵达前三天内填写，每位同行的孩子也需要一张。',
      'You can fill in the Malaysian arrival card (MDAC) from three days before you land. Each child needs one too.',
    ],
  )
  // The one message with a type other than 'system', and the one that goes to the merchant's
  // account.
  tell(
    demoAccounts.merchant.id,
    2,
    'institution_audit',
    ['机构资料已通过审核', 'Your school page is approved'],
    ['新的校园照片和秋季学费已经上线。', 'The new campus photos and the autumn fees are online.'],
  )
}

export default fill
