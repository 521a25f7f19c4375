/*
 * Keeps three favorites on one phone, deletes one, and checks that a second phone of the same
 * account gets the remaining two from the server. The first phone then clears the browse history
 * that its visits to the detail pages have left.
 */
import { expect, test } from 'vitest'
import { followLink, frontPage, openPhone, startOwnServer } from '../support/harness'

const FAVORITES = '/subPkg/my-favorites/my-favorites'

test('what a family keeps and deletes on one phone holds on its other one', async () => {
  // Both phones must be opened on this one server, or the second would not see the changes of the
  // first.
  const server = await startOwnServer()
  const page = await openPhone({ as: 'parent', server })
  const front = frontPage(page)
  const confirm = () => page.locator('.dialog').getByRole('button', { name: '确定' }).click()
  for (const path of [
    'institution-detail/institution-detail?id=101',
    'institution-detail/institution-detail?id=102',
    'hub-detail/hub-detail?id=521',
  ]) {
    await followLink(page, `/subPkg/${path}`)
    await front.getByRole('button', { name: '收藏', pressed: false }).click()
    await front.getByRole('button', { name: '收藏', pressed: true }).waitFor()
  }

  // Called before the action that sends the request, and awaited after it, so that a quick answer
  // is not missed. The bracket and brace in the patterns demand a list with at least one entry.
  const synced = (sent: RegExp) => page.waitForResponse(answer => sent.test(answer.request().postData() ?? ''))
  const stored = synced(/"favorites":\[\{/)
  await followLink(page, FAVORITES)
  await stored
  await front.getByRole('checkbox', { name: '全选' }).click()
  await front.getByText('已选 3 条').waitFor()
  // Of three ticked lines two are in 英语. Unticking 双棕 leaves 启明 to be deleted, and one line in
  // this tab.
  await front.getByRole('tab', { name: '英语' }).click()
  await front.getByText('已选 2 条').waitFor()
  await front.getByRole('checkbox', { name: '双棕' }).click()
  await front.getByRole('button', { name: '删除' }).click()
  const removed = synced(/"removedFavorites":\[\{/)
  await confirm()
  await front.getByText('共 1 条').waitFor()
  await removed

  const otherPage = await openPhone({ as: 'parent', server })
  const other = frontPage(otherPage)
  // Set up before the page opens, so that its first load fails and the retry has something to
  // mend.
  await otherPage.route('**/user/content-records/sync', route => route.abort())
  await followLink(otherPage, FAVORITES)
  await other.getByText('加载失败').waitFor()
  await otherPage.unrouteAll()
  await other.getByRole('button', { name: '再试一次' }).click()
  await other.getByText('共 2 条').waitFor()
  // The flat was kept last and stands first.
  expect(await other.getByRole('heading', { level: 3 }).allTextContents()).toEqual([
    '双塔景观三房，拎包入住',
    expect.stringContaining('双棕'),
  ])

  await followLink(page, '/subPkg/browse-history/browse-history')
  await front.getByRole('heading', { name: '双塔景观三房' }).waitFor()
  await front.getByRole('button', { name: '清空' }).click()
  await confirm()
  await front.getByText('暂无浏览记录').waitFor()
})
