/*
 * Plays what a parent does with reviews after the first writing: changing a rejected one, adding a
 * follow-up to an approved one, and picking up or deleting drafts. The steps are taps in the page,
 * and the tests wait for its words before they go on. The first two tests start a server of their
 * own; the first also changes a stored review behind the page's back and reads the records to see
 * what arrived. Reopening the app or cutting the network shows what the phone itself has kept.
 */
import { rejectReview } from '../support/arrange'
import { expect, test } from 'vitest'
import { followLink, frontPage, openPhone, reopenApp, setOnline, startOwnServer } from '../support/harness'
import { buttonOn, MY_REVIEWS, parentReviews, WAIT, WRITE_PAGE } from './review-steps'

test('a rejected review is edited, rejected again, hidden and restored; old stars are confirmed', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'parent', server, path: MY_REVIEWS })
  const front = frontPage(page)
  const button = buttonOn(page)
  const confirm = (name: string) => page.getByRole('dialog').getByRole('button', { name }).tap()
  // Looked up anew at each use, so it outlives reopening and the edit: '很喜欢寻宝课' is still part of
  // '很喜欢寻宝课！'. The aria-hidden condition keeps a copy in a hidden panel from being tapped.
  const card = front.locator('[aria-hidden=false] article', { hasText: '很喜欢寻宝课' })

  await front.getByText('有 1 条评价可修改重提').first().waitFor()
  await card.tap()
  await front.getByText('含广告、导流').waitFor()
  await front.getByRole('textbox').fill('很喜欢寻宝课！')
  // Nothing has been submitted yet, and the text isn't filled in again below. The exclamation mark
  // can reach the server only if the app kept the unsent edit.
  await reopenApp(page, MY_REVIEWS)
  await card.tap()
  await button('保存并提交审核').tap()
  await confirm('确定')
  await card.getByText('待审核').waitFor()
  const [edited] = parentReviews(server, { institutionId: 113 })
  expect(edited).toMatchObject({ content: '很喜欢寻宝课！', rating: 4, userResubmitCount: 1 })

  // This changes the record directly, so the open page may still show the old status until it is
  // reopened.
  rejectReview(server, edited!.id)
  await reopenApp(page, MY_REVIEWS)
  await card.getByRole('button', { name: '删除' }).tap()
  await confirm('确定')
  await card.getByText('30 天内可以恢复').waitFor()
  await card.getByRole('button', { name: '恢复' }).tap()
  await card.getByText('可从列表中移除').waitFor()

  await button('补评分').tap()
  await confirm('确认')
  await button('补评分').waitFor({ state: 'detached' })
  // An array matches only with the same length, so there must be exactly one review for 112.
  // Polling is needed because a vanished button doesn't prove what is stored.
  await expect.poll(() => parentReviews(server, { institutionId: 112 })).toMatchObject([{ ratingInAvg: true }])
})

test('from its school’s page an approved review gets a follow-up, whose words wait meanwhile', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'parent', server, path: '/#/subPkg/institution-detail/institution-detail?id=101' })
  const front = frontPage(page)
  const button = buttonOn(page)

  await button(/^追加评价/).tap()
  // Tapped while the follow-up is still empty: it must be refused, and the page must stay open for
  // the words that come next.
  await button('发布追评').tap()
  await page.getByText('请填写追评内容').waitFor()
  await front.getByRole('textbox').fill('回国一个月了，她还在看英文绘本。')
  await button('返回').tap()

  await button(/查看全部/).tap()
  await front.getByText('继续补充你的体验…').tap()
  // The words were left unsent by going back, and have to return by themselves; the longer wait
  // gives them time to be filled in.
  await expect.poll(() => front.getByRole('textbox').inputValue(), WAIT).toContain('英文绘本')
  await button('发布追评').tap()
  await front.getByText('分享你的真实体验…').tap()
  await page.getByText('追评审核中', { exact: true }).last().waitFor()
  await button('返回').tap()
  await button(/^追评审核中/).waitFor()
})

test('who writes before the server has told of an earlier review goes on in its follow-up', async () => {
  const page = await openPhone({ as: 'parent', path: MY_REVIEWS })
  const front = frontPage(page)
  // The promise runs its function at once, so `answer` is already the real resolver when the route
  // is set up. The empty function only gives the variable a first value.
  let answer = () => {}
  const held = new Promise<void>(resolve => (answer = resolve))
  await page.context().route('**/reviews/eligibility', route => held.then(() => route.continue()))
  // slice(2) cuts off the leading '/#', as followLink is given the path alone: '/subPkg/…?id=101'.
  await followLink(page, `${WRITE_PAGE.slice(2)}?id=101`)
  await front.getByRole('textbox').fill('她还在看英文绘本。')
  answer()
  await buttonOn(page)('发布追评').waitFor()
  await expect.poll(() => front.getByRole('textbox').inputValue()).toBe('她还在看英文绘本。')
})

test('of two drafts the ticked one is deleted, and the other is there without network', async () => {
  const page = await openPhone({ as: 'parent', path: `${MY_REVIEWS}?filter=drafts` })
  const front = frontPage(page)
  for (const id of [102, 103]) {
    await followLink(page, `${WRITE_PAGE.slice(2)}?id=${id}`)
    await front.getByRole('textbox').fill(`写到一半 ${id}`)
    await buttonOn(page)('返回').tap()
    await buttonOn(page)('退出评价').tap()
    // Seeing the draft in the list shows that it was kept and that the write page is left, before
    // the next round opens another.
    await front.getByText(`写到一半 ${id}`).waitFor()
  }
  await setOnline(page, false)
  await front.getByRole('checkbox', { name: '启明语言中心' }).tap()
  await buttonOn(page)('删除').tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  // The ticked school's draft is the one for 102, so only '写到一半 103' may remain.
  await expect.poll(() => front.getByText('写到一半').allTextContents()).toEqual(['写到一半 103'])
})
