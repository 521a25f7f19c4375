/** Flags beside the nationalities of students, and the counts of a class by nationality. */
import { findCountryEntry } from './countries'

const FLAG_SERVICE = 'https://flagcdn.com'

/** Codes of the country table, each with the two letters that name its flag. */
const FLAG_CODES: ReadonlyMap<string, string> = new Map(
  `
  ABW:aw AFG:af AGO:ao AIA:ai ALB:al AND:ad ARE:ae ARG:ar ARM:am ASM:as ATA:aq ATF:tf ATG:ag AUS:au AUT:at AZE:az
  BDI:bi BEL:be BEN:bj BFA:bf BGD:bd BGR:bg BHR:bh BHS:bs BIH:ba BLR:by BLZ:bz BMU:bm BOL:bo BRA:br BRB:bb BRN:bn
  BTN:bt BVT:bv BWA:bw CAF:cf CAN:ca CCK:cc CHE:ch CHL:cl CHN:cn CIV:ci CMR:cm COD:cd COG:cg COK:ck COL:co COM:km
  CPV:cv CRI:cr CUB:cu CXR:cx CYM:ky CYP:cy CZE:cz DEU:de DGR:de DJI:dj DMA:dm DNK:dk DOM:do DPR:kp DZA:dz ECU:ec
  EGY:eg ERI:er ESH:eh ESP:es EST:ee ETH:et EUE:eu FIN:fi FJI:fj FLK:fk FRA:fr FRO:fo FSM:fm FXX:fi FYR:mk GAB:ga
  GBD:gb GBN:gb GBO:gb GBP:gb GBR:gb GBS:gb GEO:ge GHA:gh GIB:gi GIN:gn GLP:gp GMB:gm GNB:gw GNQ:gq GRC:gr GRD:gd
  GRL:gl GTM:gt GUF:gf GUM:gu GUY:gy HKG:hk HMD:hm HND:hn HRV:hr HTI:ht HUN:hu IDN:id IND:in IOT:io IRL:ie IRN:ir
  IRQ:iq ISL:is ISR:il ITA:it JAM:jm JOR:jo JPN:jp KAZ:kz KEN:ke KGZ:kg KHM:kh KIR:ki KNA:kn KOR:kr KOS:xk KWT:kw
  LAO:la LBN:lb LBR:lr LBY:ly LCA:lc LIE:li LKA:lk LSO:ls LTU:lt LUX:lu LVA:lv MAC:mo MAR:ma MCO:mc MDA:md MDG:mg
  MDV:mv MEX:mx MHL:mh MKD:mk MLI:ml MLT:mt MMR:mm MNE:me MNG:mn MNP:mp MOZ:mz MRT:mr MSR:ms MTQ:mq MUS:mu MWI:mw
  MYS:my MYT:yt NAM:na NCL:nc NER:ne NFK:nf NGA:ng NIC:ni NIU:nu NLD:nl NOR:no NPL:np NRU:nr NZL:nz OMN:om PAK:pk
  PAL:ps PAN:pa PCN:pn PER:pe PHL:ph PLW:pw PNG:pg POL:pl PRI:pr PRK:kp PRT:pt PRY:py PSE:ps PYF:pf QAT:qa REU:re
  RKS:xk ROM:ro ROU:ro RUS:ru RWA:rw SAU:sa SDN:sd SEN:sn SER:rs SGP:sg SGS:gs SHN:sh SJM:sj SLB:sb SLE:sl SLV:sv
  SMR:sm SOM:so SPM:pm SRB:rs SSD:ss STP:st SUR:sr SVK:sk SVN:si SWE:se SWZ:sz SYC:sc SYR:sy TCA:tc TCD:td TGO:tg
  THA:th TJK:tj TKL:tk TKM:tm TLS:tl TMP:tl TON:to TTO:tt TUN:tn TUR:tr TUV:tv TWN:tw TZA:tz UGA:ug UKR:ua UMI:um
  UNO:un URY:uy USA:us UZB:uz VAT:va VCT:vc VEN:ve VGB:vg VIR:vi VNM:vn VUT:vu WLF:wf WSM:ws YEM:ye ZAF:za ZAR:cd
  ZIM:zw ZMB:zm ZWE:zw
`
    .trim()
    .split(/\s+/)
    .map(pair => [pair.slice(0, 3), pair.slice(4)]),
)

/** Names in use that the country table doesn't have. */
const OTHER_NAMES: Readonly<Record<string, string>> = {
  中国大陆: 'CHN',
  大韩民国: 'KOR',
  沙特: 'SAU',
  中国澳门: 'MAC',
  阿拉伯联合酋长国: 'ARE',
}

export interface NationalityCount {
  nationality: string
  count: number
  flagImgUrl: string
}

/** The flag of a country given by code or name. What is unknown gets the flag of most students. */
export function nationalityFlagImageUrl(nationality: string): string {
  const name = nationality.trim()
  const code = findCountryEntry(name)?.code ?? OTHER_NAMES[name] ?? ''
  const flag = /^[a-z]{2}$/i.test(name) ? name.toLowerCase() : (FLAG_CODES.get(code) ?? 'cn')
  return `${FLAG_SERVICE}/w80/${flag}.png`
}

/** The flag of such an address as an emoji, which needs no flag service to be within reach. */
export function flagEmojiOf(flagImgUrl: string): string {
  const letters = /([a-z]{2})\.\w+$/.exec(flagImgUrl)?.[1] ?? ''
  return String.fromCodePoint(...[...letters].map(letter => 0x1f1e6 + letter.charCodeAt(0) - 'a'.charCodeAt(0)))
}

/** The taken seats by nationality, the most frequent one first. */
export function buildNationalityStats(seats: readonly { nationality: string }[]): NationalityCount[] {
  const counts = new Map<string, number>()
  for (const { nationality } of seats) {
    if (nationality) counts.set(nationality, (counts.get(nationality) ?? 0) + 1)
  }
  return [...counts]
    .sort(([, a], [, b]) => b - a)
    .map(([nationality, count]) => ({ nationality, count, flagImgUrl: nationalityFlagImageUrl(nationality) }))
}
