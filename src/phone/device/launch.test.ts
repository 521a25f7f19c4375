import { expect, test } from 'vitest'
import { linkIn } from './launch'

test.each([
  ['/app/ref/AB12CD?from=card', '/app/ref/AB12CD?from=card'],
  ['/#/app/hub/sport/42', '/app/hub/sport/42'],
  ['/?launch=tarnwell%3A%2F%2Fapp%2Finst%2F5#/pages/index/index', 'tarnwell://app/inst/5'],
  ['/', ''],
  ['/apps', ''],
  ['/#/subPkg/login/login?redirect=%2Fapp%2Finst%2F5', ''],
])('the link in %s', (address, link) => {
  expect(linkIn(`https://tarnwell.test${address}`)).toBe(link)
})
