/*
 * Pins how an address splits into route path and query, and that `parseQuery` undoes `pageUrl`
 * except for empty values.
 */
import { expect, test } from 'vitest'
import { pageUrl, parseQuery, routePathOf } from './urls'

test('a URL names its route and its query, decoded once', () => {
  expect(routePathOf('/subPkg/login/login?a=1?b')).toBe('subPkg/login/login')
  expect(routePathOf('subPkg/login/login')).toBe('subPkg/login/login')
  expect(parseQuery('/a')).toEqual({})
  // `%2525` must stop at `%25`, since a second decoding would leave a bare percent sign; the empty
  // parts after `bare` add no entry.
  expect(parseQuery('/a?name=%E5%BC%A0%26%3D&url=https%3A%2F%2Fx.my%2F%3Fq%3D%2525&sum=1+2=3&bare&&')).toEqual({
    name: '张&=',
    url: 'https://x.my/?q=%25',
    sum: '1+2=3',
    bare: '',
  })
  expect(parseQuery('/a?rate=98%')).toEqual({ rate: '98%' })
})

test('an address is built of a known page, and its query arrives as it was given', () => {
  const url = pageUrl('/subPkg/login/login', { redirect: '/a?b=1&c=张', count: 0, phone: '' })
  // Zero is kept and comes back as text, while the empty `phone` never enters the address.
  expect(parseQuery(url)).toEqual({ redirect: '/a?b=1&c=张', count: '0' })
  // @ts-expect-error The page table has no such path.
  expect(pageUrl('/subPkg/login/logon', {})).toBe('/subPkg/login/logon')
})
