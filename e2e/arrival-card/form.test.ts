import { expect, test } from 'vitest'
import type { AssistListAnswer, ShareTokenAnswer } from '@/model/arrival-card/answers'
import { agreeToConsent } from '../support/arrival-card'
import { anyServer, apiAs, frontPage, leaveFor, openPhone, startOwnServer, switchAccount } from '../support/harness'
import {
  box,
  button,
  closeLayerBy,
  expectInput,
  FORM,
  input,
  pickCountry,
  pickExpiry,
  pickFirst,
  scan,
  scanPassport,
  travelersOn,
} from './form-steps'

const FAMILY = ['CHEN JIANGUO E00000023', 'CHEN SIQI EA0000022', 'LIN XIAOWEN E00000021']

test.each(anyServer)(
  'a card is typed, fills the official form, and a second traveler follows (%s)',
  async (_name, options) => {
    const server = await startOwnServer(options)
    const page = await openPhone({ as: 'promoter', server, path: FORM })
    await agreeToConsent(page)
    await button(page, '入境信息校验').tap()
    await page.getByText('请填写姓名（与护照一致）').waitFor()

    await input(page, 'email').fill('zhang.san')
    await button(page, '点选补全').tap()
    await input(page, 'name').fill('张三')
    await expectInput(page, 'name', 'ZHANG SAN')
    await input(page, 'passportNo').pressSequentially('g 1234-56789')
    await expectInput(page, 'passportNo', 'G12345678')
    await pickFirst(page, 'sex', 'dob', 'arrivalDate', 'departureDate')
    await pickExpiry(page)
    await input(page, 'flightNo').fill('mh389')
    await button(page, '选择酒店').tap()
    await closeLayerBy(page, /确定|完成/)
    await frontPage(page).getByText('100%').waitFor()
    // Who is faster than the look-up doesn't take the old place along.
    await input(page, 'address1').fill('5 JALAN BURMAH, GEORGETOWN')
    await button(page, '提交并跳转官网').tap()
    await page.getByText('正在按新地址更新').waitFor()
    await expectInput(page, 'postcode', '10000')
    await button(page, '提交并跳转官网').tap()
    await agreeToConsent(page)
    await page.getByText('预填完成').waitFor()
    const site = frontPage(page).frameLocator('iframe')
    const filled = {
      name: 'ZHANG SAN',
      passNo: 'G12345678',
      confirmEmail: 'zhang.san@qq.com',
      vesselNm: 'MH389',
      accommodationCity: '0708',
      accommodationPostcode: '10000',
    }
    for (const [id, value] of Object.entries(filled)) expect(await site.locator(`#${id}`).inputValue()).toBe(value)
    await site.locator('#vesselNm').fill('MH361')
    // Longer than the pause between two attempts to fill it.
    await page.waitForTimeout(3200)
    expect(await site.locator('#vesselNm').inputValue()).toBe('MH361')

    await button(page, '返回').tap()
    await button(page, '新增').tap()
    await expectInput(page, 'name', '')
    await expectInput(page, 'postcode', '10000')
    await input(page, 'name').fill('李四')
    await input(page, 'passportNo').fill('E87654321')
    await button(page, '张三').tap()
    await expectInput(page, 'passportNo', 'G12345678')
    await button(page, '李四').tap()
    await expectInput(page, 'passportNo', 'E87654321')
    await expect.poll(travelersOn(server, 'promoter')).toEqual(['LI SI E87654321', 'ZHANG SAN G12345678'])
  },
)

test('a guest follows an invitation, scans the documents, and the traveler joins the inviter’s list', async () => {
  const server = await startOwnServer()
  const { token } = await apiAs('promoter', server).post<ShareTokenAnswer>('/user/mdac/invite', {})
  const page = await openPhone({ server, path: `/app/mdac/${token}` })
  await agreeToConsent(page)
  await scan(page, '护照')
  await page.getByText('护照识别完成').waitFor()
  const traveler = `${await input(page, 'name').inputValue()} ${await input(page, 'passportNo').inputValue()}`
  await input(page, 'mobile').pressSequentially('+6581234567')
  await button(page, '+65').waitFor()
  await input(page, 'email').fill('guest@example.com')
  await scan(page, '机票')
  await page.getByText('机票识别完成').waitFor()
  // Phones close the app while their camera is open.
  await page.reload()
  await expectInput(page, 'email', 'guest@example.com')
  await scan(page, '地址')
  await page.getByText('地址识别完成').waitFor()
  await expectInput(page, 'postcode', '50480')

  await button(page, /^保存$/).tap()
  await page.getByRole('button', { name: '继续添加' }).tap()
  await expect.poll(travelersOn(server, 'promoter')).toEqual([traveler])
  await frontPage(page).getByText('已保存 1/10 人').waitFor()
  await page.reload()
  await expectInput(page, 'postcode', '50480')
  await expectInput(page, 'passportNo', '')
  await input(page, 'name').fill('john tan')
  await input(page, 'passportNo').fill('K7654321A')
  await pickFirst(page, 'sex', 'dob')
  await pickExpiry(page)
  await pickCountry(page, 'SGP', 'nationality', 'placeOfBirth')
  await button(page, /^保存$/).tap()
  await page.getByRole('button', { name: '完成', exact: true }).tap()
  await page.getByText('保存 2 位出行人').waitFor()
  expect(await travelersOn(server, 'promoter')()).toEqual(['JOHN TAN K7654321A', traveler])

  // After a restart the next one may follow with the same trip, and everybody is there who needs a correction.
  await page.reload()
  await expectInput(page, 'postcode', '50480')
  await expectInput(page, 'name', '')
  await button(page, 'JOHN TAN').tap()
  await input(page, 'passportNo').fill('K7654321B')
  await button(page, /^保存$/).tap()
  await expect.poll(travelersOn(server, 'promoter')).toEqual(['JOHN TAN K7654321B', traveler])
})

test('a mistyped number, a late scan and an empty new traveler never touch another person', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'parent', server, path: `${FORM}?profileId=cloud_grandfather` })
  await agreeToConsent(page)
  await expectInput(page, 'name', 'CHEN JIANGUO')
  await button(page, '新增').tap()
  await expectInput(page, 'name', '')
  await leaveFor(page)
  await expectInput(page, 'name', '')
  await button(page, '陈思齐').tap()

  await input(page, 'passportNo').fill('E00000021')
  await input(page, 'passportNo').blur()
  await page.getByText('该护照号码已属于「林晓雯」').waitFor()

  let answer = () => {}
  const held = new Promise<void>(resolve => (answer = resolve))
  await page.context().route('**/mdac/passport-ocr', route => held.then(() => route.continue()))
  await scan(page, '护照')
  await button(page, '识别中…').waitFor()
  await button(page, '林晓雯').tap()
  answer()
  await button(page, '识别护照').waitFor()
  await expectInput(page, 'name', 'LIN XIAOWEN')

  await button(page, '管理').tap()
  await expect.poll(() => frontPage(page).locator('article').count()).toBe(3)
  expect(await travelersOn(server, 'parent')()).toEqual(FAMILY)
})

test('a place that was set by hand outlasts slips in its address, and the card says when that seems to lie elsewhere', async () => {
  const page = await openPhone({ as: 'parent', server: await startOwnServer(), path: `${FORM}?new=1` })
  await agreeToConsent(page)
  const shown = (field: string) => expect.poll(() => box(page, field).textContent())
  const pickCity = async (name: string) => {
    await box(page, 'city').tap()
    await page.getByRole('dialog').getByRole('button', { name }).dispatchEvent('click')
    await closeLayerBy(page, /完成/)
    await shown('city').toContain(name)
  }
  await input(page, 'postcode').fill('51200')
  await pickCity('KUALA LUMPUR')
  const answered = page.waitForResponse(/SETNUL/)
  await input(page, 'address1').fill('SETNUL')
  await answered
  await input(page, 'address1').fill('SENTUL POINT, 12 JALAN IPOH')
  await page.getByText('该地址似乎在 IPOH, PERAK，请核对州属、城市和邮编').waitFor()
  await expectInput(page, 'postcode', '51200')
  await shown('state').toContain('WP KUALA LUMPUR')

  // What is chosen while another address is looked up belongs to that one.
  let answer = () => {}
  const held = new Promise<void>(resolve => (answer = resolve))
  await page.route('**/mdac/postcode-lookup?*', route => held.then(() => route.continue()))
  const asked = page.waitForRequest(/11900/)
  await input(page, 'address1').fill('1 SOLOK BAYAN INDAH, 11900 BAYAN LEPAS')
  await asked
  await pickCity('GEORGETOWN')
  answer()
  await shown('state').toContain('PULAU PINANG')
  await shown('city').toContain('GEORGETOWN')
  await expectInput(page, 'postcode', '11900')

  await input(page, 'address1').fill('8 JALAN AMPANG')
  await button(page, '新增').tap()
  await page.getByText('正在按新地址更新').waitFor()
  await expectInput(page, 'postcode', '50450')
})

test('a half-filled new form outlasts another page and a restart, and stays with its account', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'parent', server, path: `${FORM}?new=1` })
  await agreeToConsent(page)
  await button(page, '林晓雯').waitFor()
  await input(page, 'name').fill('王五')
  await button(page, '管理').tap()
  await frontPage(page).locator('article').first().waitFor()
  await button(page, '返回').tap()
  await expectInput(page, 'name', 'WANG WU')
  expect(await travelersOn(server, 'parent')()).toEqual(FAMILY)

  await switchAccount(page, 'promoter', FORM)
  await expectInput(page, 'name', '')
  await switchAccount(page, 'parent', `${FORM}?new=1`)
  await button(page, '王五').waitFor()
  await expect.poll(travelersOn(server, 'parent')).toEqual([...FAMILY, 'WANG WU'])
  expect(await travelersOn(server, 'promoter')()).toEqual([])
})

test('each passport is entered as it spells its owner, and a scan leaves the trip alone', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'promoter', server, path: FORM })
  await agreeToConsent(page)
  await input(page, 'mobile').fill('')
  await box(page, 'travelMode').tap()
  await page.getByRole('dialog').getByText('LAND').tap()
  await closeLayerBy(page, /完成/)
  await pickCountry(page, 'SGP', 'lastPort')
  await button(page, '+86').tap()
  await page.getByRole('dialog').getByRole('searchbox').fill('60')
  await closeLayerBy(page, /60.*MALAYSIA/)
  await input(page, 'mobile').pressSequentially('123456789')

  await scan(page, '护照')
  await page.getByText('护照识别完成').waitFor()
  await button(page, '+60').waitFor()
  await expectInput(page, 'mobile', '123456789')
  expect(await box(page, 'travelMode').textContent()).toContain('LAND')
  expect(await box(page, 'lastPort').textContent()).toContain('SGP')

  await pickCountry(page, 'GBR', 'nationality')
  await input(page, 'passportNo').fill('123456789')
  await input(page, 'name').fill('陈玥')
  await input(page, 'passportNo').tap()
  await input(page, 'passportNo').blur()
  await expectInput(page, 'passportNo', '123456789')
  await expectInput(page, 'name', 'CHEN YUE')
  // A slip that is taken back leaves the Chinese name.
  await input(page, 'name').press('End')
  for (const key of ['X', 'Backspace']) await input(page, 'name').press(key)
  await button(page, '陈玥').waitFor()
  await expect.poll(travelersOn(server, 'promoter')).toEqual(['CHEN YUE 123456789'])
})

test('a family photographs its passports one after another on the open card, one of them twice', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'parent', server, path: `${FORM}?profileId=cloud_mother` })
  await agreeToConsent(page)
  await expectInput(page, 'name', 'LIN XIAOWEN')
  const family = { 'LI MING': 'E10000001', 'LI LEI': 'E10000002', 'CHEN SIQI': 'EA0000022' }
  for (const name of ['LI MING', 'LI LEI', 'LI MING', 'CHEN SIQI'] as const) {
    await scanPassport(page, { name, passportNo: family[name] })
  }
  await expect.poll(travelersOn(server, 'parent')).toEqual([...FAMILY, 'LI LEI E10000002', 'LI MING E10000001'].sort())
})

test('a guest goes on with the card after signing in, and hands it to the team', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ server, path: FORM })
  await agreeToConsent(page)
  await scan(page, '护照')
  await page.getByText('护照识别完成').waitFor()
  const name = await input(page, 'name').inputValue()
  await input(page, 'mobile').fill('13800138000')
  await input(page, 'email').fill('guest@example.com')
  await scan(page, '机票')
  await page.getByText('机票识别完成').waitFor()
  await scan(page, '地址')
  await page.getByText('地址识别完成').waitFor()

  await switchAccount(page, 'promoter', FORM)
  await closeLayerBy(page, '加入')
  await expectInput(page, 'name', name)
  await button(page, '请平台协助填写').tap()
  await agreeToConsent(page)
  await page.getByText('已提交协助填写').waitFor()
  await closeLayerBy(page, '知道了')
  const { items = [] } = await apiAs('admin', server).get<AssistListAnswer>('/admin/mdac/submits')
  expect(items[0]).toMatchObject({ status: 'pending', form: { name, flightNo: 'MH389' } })

  await switchAccount(page, null, FORM)
  await expectInput(page, 'name', '')
})
