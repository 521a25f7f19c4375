import { expect, test } from 'vitest'
import type { UserAnswer } from '@/model/account/account-answers'
import { apiAs, frontPage, openPhone, reopenApp, setOnline, startOwnServer } from '../support/harness'
import { mainColourOf, pickPhoto } from '../support/photos'

const FAMILY = { phone: '13800020005' }

test('a parent crops an avatar, changes the nickname until the quota stops it, and completes an e-mail address', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: FAMILY, server, path: '/#/subPkg/personal-info/personal-info' })
  const row = (name: string) => frontPage(page).getByRole('button', { name })

  // Going back from the crop page changes nothing.
  await pickPhoto(page, row('头像'), 'red')
  await row('恢复默认').waitFor()
  await page.goBack()
  await row('昵称').waitFor()
  await expect.poll(() => mainColourOf(frontPage(page).locator('.avatar'))).toBe('neither')

  // A restart ends the wait for the picture.
  await pickPhoto(page, row('头像'), 'red')
  await row('恢复默认').waitFor()
  await page.reload()
  await row('完成').tap()
  await page.getByText('请重新选择图片').waitFor()

  // The second picture gets the key of the first.
  for (const colour of ['red', 'blue']) {
    await pickPhoto(page, row('头像'), colour)
    await row('放大').tap()
    await row('完成').tap()
    await page.getByText('头像已更新').waitFor()
    await expect.poll(() => mainColourOf(frontPage(page).locator('.avatar'))).toBe(colour)
  }

  for (const nickName of ['一', '二', '三', '四']) await apiAs(FAMILY, server).patch('/user/profile', { nickName })
  await row('昵称').tap()
  const input = page.getByRole('textbox', { name: '昵称' })
  await input.fill('树'.repeat(17))
  await row('保存').tap()
  await page.getByText('昵称最多16个汉字或32个字符').waitFor()
  await input.fill(' 江南两棵树 ')
  await row('保存').tap()
  await row('昵称 江南两棵树').tap()
  await page.getByText('30 天内最多修改 5 次昵称，已达上限').waitFor()

  await row('邮箱').tap()
  await page.getByRole('textbox', { name: '邮箱' }).fill('tree')
  await row('确定').tap()
  await row('邮箱 tree@qq.com').waitFor()
})

test('student information needs a region, outlives an upload and a failed save, and is there on return', async () => {
  const path = '/#/subPkg/enrollment-info/enrollment-info'
  const server = await startOwnServer()
  const page = await openPhone({ as: FAMILY, server, path })
  const button = (name: string) => page.getByRole('button', { name })
  const name = page.getByRole('textbox', { name: '中文名' })

  await name.fill('小树')
  await button('国籍').tap()
  await page.getByRole('searchbox').fill('singa')
  await button('SINGAPORE').tap()
  await page.getByRole('radio', { name: '否' }).tap()
  await button('保存全部资料').tap()
  await page.getByRole('status').getByText('请选择省、市、区县').waitFor()

  await button('所在地区').tap()
  for (const place of ['河北省', '唐山市', '路北区']) await page.getByRole('dialog').getByText(place).tap()
  await page.getByRole('dialog').getByRole('button').last().tap()
  await pickPhoto(page, button('点击上传护照照片'), 'blue')
  await page.getByText('护照已上传').waitFor()

  await setOnline(page, false)
  await button('保存全部资料').tap()
  await page.getByRole('status').getByText(/网络/).waitFor()
  await setOnline(page, true)
  // On the family's other phone.
  await apiAs(FAMILY, server).patch('/user/profile', { guardianName: '林大树' })
  await button('保存全部资料').tap()
  await page.getByText('资料已保存').waitFor()

  await reopenApp(page, path)
  expect(await name.inputValue()).toBe('小树')
  expect((await apiAs(FAMILY, server).get<UserAnswer>('/user/me')).user).toMatchObject({ guardianName: '林大树' })
  await page.getByText('SGP · SINGAPORE 新加坡').waitFor()
  await page.getByText('河北省 唐山市 路北区').waitFor()
  await page.getByRole('radio', { name: '否', checked: true }).waitFor()
  await expect.poll(() => mainColourOf(page.getByRole('img', { name: '监护人护照' }))).toBe('blue')
})
