import { expect, test } from 'vitest'
import { frontPage, openPhone, switchAccount } from '../support/harness'

const path = '/#/subPkg/institution-detail/institution-detail?id=101'

test('a family looks around on the page of a school and shares it', async () => {
  const page = await openPhone({ path })
  const school = frontPage(page)

  await school.getByText('休息中').or(school.getByText('营业中')).click()
  const hours = school.getByText('周一至周五 08:30-18:00')
  await hours.waitFor()
  await school.getByRole('button', { name: '机构简介' }).click()
  await hours.waitFor({ state: 'hidden' })
  const intro = school.getByText('双棕在双子塔公园旁的写字楼里')
  expect(await intro.isVisible(), 'the tap that closes a bubble does nothing else').toBe(false)
  await school.getByRole('button', { name: '机构简介' }).click()
  await intro.waitFor()

  await school.getByRole('button', { name: '中/英' }).click()
  await school.getByText('Twin Palms fills the twelfth floor').waitFor()
  await school.getByText('MOE Malaysia Certified').waitFor()
  await page.mouse.wheel(0, 300)
  await school.getByText('Twin Palms fills').waitFor({ state: 'hidden' })

  await school.getByRole('button', { name: 'About the school 2' }).click()
  await page.getByText('2 / 3').waitFor()
  await page.goBack()
  await school.getByRole('button', { name: 'Share', exact: true }).click()
  await page
    .getByRole('button', { name: /WeChat|friend/i })
    .first()
    .click()
  await page.getByText('Twin Palms Language Centre · Class upstairs, coffee downstairs').waitFor()
})

test('a school is saved by whoever is signed in', async () => {
  const page = await openPhone({ path })
  const favorite = frontPage(page).getByRole('button', { name: '收藏' })
  await favorite.click()
  await page.getByText('请先登录后收藏').waitFor()
  await frontPage(page).getByRole('button', { name: '注册账号密码登录' }).waitFor()

  await switchAccount(page, 'parent', path)
  await favorite.click()
  await page.getByText('已收藏').waitFor()
  expect(await favorite.getAttribute('aria-pressed')).toBe('true')
  await favorite.click()
  await page.getByText('已取消收藏').waitFor()
  expect(await favorite.getAttribute('aria-pressed')).toBe('false')
})
