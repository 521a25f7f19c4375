import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { TravelersAnswer } from '@/model/arrival-card/answers'
import { agreeToConsent } from '../support/arrival-card'
import { apiAs, frontPage, openPhone, startOwnServer } from '../support/harness'

const REQUESTS = '/#/subPkgAdmin/admin-mdac-submit/admin-mdac-submit'

const requestOf = (page: Page, name: string) => frontPage(page).locator('article', { hasText: name })

async function startFilling(page: Page) {
  await requestOf(page, '吴悠').first().getByRole('button', { name: '开始提交' }).tap()
  await agreeToConsent(page)
  return frontPage(page).frameLocator('iframe')
}

test('an administrator fills the official form for a user and marks the request done', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'admin', server, path: REQUESTS })
  await page.route('**/mdac/register?retrieveRefCity*', route => route.abort(), { times: 2 })
  const official = await startFilling(page)

  // The lists are still being retried, so the app injects again meanwhile.
  await expect.poll(() => official.locator('#vesselNm').inputValue()).toBe('MH389')
  await official.locator('#vesselNm').fill('AK115')
  await page.getByText('预填完成').waitFor()
  await official.getByLabel('Captcha').fill('7')
  await official.getByRole('button', { name: 'SUBMIT' }).click()
  const date = expect.stringMatching(/^\d\d\/\d\d\/20\d\d$/)
  expect(await official.locator('dd').allTextContents()).toEqual([
    ...['WU YOU', 'EA0000026', '27/02/1990', 'CHN', 'CHN', '2', date],
    ...['wu.you@example.com', 'wu.you@example.com', '86', '13800010007', date, date, 'AK115', '1', 'CHN'],
    ...['01', '9 JALAN PINANG KUALA LUMPUR', '', '14', '1401', '50450', '7'],
  ])

  await frontPage(page).locator('.topbar .back').tap()
  await requestOf(page, '吴悠').getByRole('button', { name: '标记完成' }).tap()
  await page.getByRole('dialog').getByRole('textbox').fill(' P4X7 ')
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /确定|确认/ })
    .tap()
  await page.getByText('待处理 1 · 已完成 2').waitFor()
  await page.getByRole('tab', { name: '已完成' }).tap()
  await requestOf(page, '吴悠').getByText('PIN P4X7').waitFor()
  expect(JSON.stringify(await apiAs('promoter', server).get('/user/notifications/system-messages'))).toContain('P4X7')
})

test('a city that the official list lacks is left to the person, and so is what they correct meanwhile', async () => {
  const server = await startOwnServer()
  const { travelers = [] } = await apiAs('parent', server).get<TravelersAnswer>('/user/mdac/travelers')
  const form = { ...travelers[0]!.form, state: 'KEDAH', city: 'LANGKAWI', postcode: '07000' }
  await apiAs('merchant', server).post('/user/mdac/admin-submit', { form, label: '吴悠' })
  const page = await openPhone({ as: 'admin', server, path: REQUESTS })
  const official = await startFilling(page)
  await expect.poll(() => official.locator('#vesselNm').inputValue()).toBe('MH389')
  await official.locator('#name').fill('LIN XIAO WEN')
  await page.getByText('请手动核对并填写剩余项').waitFor()
  await official.locator('#accommodationCity').selectOption('OTHERS')
  // Longer than the pause between two attempts to fill it.
  await page.waitForTimeout(3200)
  expect(await official.locator('#name').inputValue()).toBe('LIN XIAO WEN')
  expect(await official.locator('#accommodationCity').inputValue()).toBe('0299')
})

test.each([
  ['an error page', '<h1>Down for maintenance</h1>', '已尝试预填'],
  ['a page of another site', '<script>location = "http://elsewhere.test/"</script>', '请手动核对并填写剩余项'],
])('%s gets no passport and does not count as filled', async (_, body, tip) => {
  const page = await openPhone({ as: 'admin', path: REQUESTS })
  await page.route('**/mdac/main?registerMain', route => route.fulfill({ contentType: 'text/html', body }))
  await page.route('http://elsewhere.test/', route =>
    route.fulfill({ contentType: 'text/html', body: '<input id="name">' }),
  )
  const official = await startFilling(page)
  await page.getByText(tip).waitFor({ timeout: 35_000 })
  for (const input of await official.locator('input').all()) expect(await input.inputValue()).toBe('')
})
