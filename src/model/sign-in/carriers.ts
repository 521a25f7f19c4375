/** The phone companies of China. */
interface Carrier {
  /** How it names itself in its slogan. */
  sign: RegExp
  /** The first three digits of its numbers, for a slogan that doesn't tell. */
  numbers: RegExp
  /** What people agree to who let it vouch for their number. */
  agreement: { name: string; url: string }
}

const CARRIERS: readonly Carrier[] = [
  {
    sign: /移动|CMCC|cmpassport/i,
    numbers: /^(13[4-9]|14[78]|15[0-27-9]|17[28]|18[2-478]|19[578])/,
    agreement: {
      name: '中国移动号码认证系列服务协议',
      url: 'https://wap.cmpassport.com/resources/html/contract.html',
    },
  },
  {
    sign: /联通|CUCC|wostore/i,
    numbers: /^(13[0-2]|14[56]|15[56]|16[67]|17[156]|18[56]|196)/,
    agreement: {
      name: '中国联通号码认证系列服务协议',
      url: 'https://opencloud.wostore.cn/authz/resource/html/disclaimer.html?fromsdk=true',
    },
  },
  {
    sign: /电信|天翼|CTCC|189\.cn/i,
    numbers: /^(133|149|153|17[347]|18[019]|19[0139])/,
    agreement: { name: '中国电信号码认证系列服务协议', url: 'https://e.189.cn/sdk/agreement/detail.do?hidetop=true' },
  },
]

export function findCarrier(slogan: string, number: string): Carrier | undefined {
  return CARRIERS.find(({ sign }) => sign.test(slogan)) ?? CARRIERS.find(({ numbers }) => numbers.test(number))
}
