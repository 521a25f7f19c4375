import { expect, test } from 'vitest'
import { readUserAgent } from './user-agent'

const WEBKIT = 'AppleWebKit/537.36 (KHTML, like Gecko)'

test.each([
  [
    'Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.4 Mobile/15E148 Safari/604.1',
    'Safari iPhone ios',
  ],
  [
    'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.4 Safari/605.1.15',
    'Safari iPad ios',
  ],
  [
    `Mozilla/5.0 (Linux; Android 13; SM-S901B) ${WEBKIT} Chrome/112.0.0.0 Mobile Safari/537.36`,
    'Chrome SM-S901B android',
  ],
  [
    `Mozilla/5.0 (Linux; Android 11; M2012K11AC Build/RKQ1.200826.002; wv) ${WEBKIT} Version/4.0 Chrome/99.0 Mobile Safari/537.36`,
    'Chrome M2012K11AC android',
  ],
  [`Mozilla/5.0 (Linux; Android 10; K) ${WEBKIT} Chrome/124.0.0.0 Mobile Safari/537.36 EdgA/124.0`, 'Edge  android'],
  [
    `Mozilla/5.0 (Linux; Android 12; HarmonyOS; ALN-AL00; HMSCore 6.13) ${WEBKIT} Chrome/99.0 HuaweiBrowser/14.0 Mobile Safari/537.36`,
    'Huawei Browser ALN-AL00 harmonyos',
  ],
  [`Mozilla/5.0 (Phone; OpenHarmony 5.0) ${WEBKIT} Chrome/114.0 Safari/537.36 ArkWeb/4.1`, 'Huawei Browser  harmonyos'],
  ['Mozilla/5.0 (Windows NT 10.0; Win64; x64; rv:125.0) Gecko/20100101 Firefox/125.0', 'Firefox  windows'],
])('%s', (userAgent, names) => {
  const { brand, model, platform } = readUserAgent(userAgent, !userAgent.includes('Windows'))
  expect([brand, model, platform].join(' ')).toBe(names)
})
