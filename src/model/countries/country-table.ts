/** Nationalities and travel documents, by the codes of machine-readable passports. */

export interface CountryEntry {
  /** "MYS": ISO 3166-1 alpha-3, and codes for documents, statuses and former states beside it. */
  code: string
  /** In capitals, as arrival cards and passports write it. */
  nameEn: string
  nameZh: string
  /** As an English sentence writes it. */
  shortNameEn: string
}

/** Code, English name, Chinese name and, where people call it otherwise, the short English name. */
const ROWS = `
AFG|Afghanistan|阿富汗
ALB|Albania|阿尔巴尼亚
DZA|Algeria|阿尔及利亚
ASM|American Samoa|美属萨摩亚
AND|Andorra|安道尔
AGO|Angola|安哥拉
AIA|Anguilla|安圭拉
ATA|Antarctica|南极洲
ATG|Antigua and Barbuda|安提瓜和巴布达
ARG|Argentina|阿根廷
ARM|Armenia|亚美尼亚
ABW|Aruba|阿鲁巴
AUS|Australia|澳大利亚
AUT|Austria|奥地利
AZE|Azerbaijan|阿塞拜疆
BHS|Bahamas|巴哈马
BHR|Bahrain|巴林
BGD|Bangladesh|孟加拉国
BRB|Barbados|巴巴多斯
BLR|Belarus|白俄罗斯
BEL|Belgium|比利时
BLZ|Belize|伯利兹
BEN|Benin|贝宁
BMU|Bermuda|百慕大
BTN|Bhutan|不丹
BOL|Bolivia|玻利维亚
BIH|Bosnia and Herzegovina|波斯尼亚和黑塞哥维那
BWA|Botswana|博茨瓦纳
BVT|Bouvet Island|布韦岛
BRA|Brazil|巴西
IOT|British Indian Ocean Territory|英属印度洋领地
GBN|British National Overseas|英国国民（海外）|British National (Overseas)
GBO|British Overseas Citizens|英国海外公民|British Overseas Citizen
GBP|British Protected Person|英国受保护人士
GBS|British Subject|英国臣民
BRN|Brunei|文莱
BGR|Bulgaria|保加利亚
BFA|Burkina Faso|布基纳法索
BDI|Burundi|布隆迪
KHM|Cambodia|柬埔寨
CMR|Cameroon|喀麦隆
CAN|Canada|加拿大
CPV|Cape Verde|佛得角
CYM|Cayman Islands|开曼群岛
CAF|Central African Republic|中非共和国
TCD|Chad|乍得
CHL|Chile|智利
CHN|China|中国
CXR|Christmas Island|圣诞岛
CCK|Cocos (Keeling) Islands|科科斯（基林）群岛
COL|Colombia|哥伦比亚
COM|Comoros|科摩罗
COG|Congo|刚果（布）
COK|Cook Islands|库克群岛
CRI|Costa Rica|哥斯达黎加
CIV|Cote d'Ivoire|科特迪瓦|Côte d'Ivoire
HRV|Croatia|克罗地亚
CUB|Cuba|古巴
CYP|Cyprus|塞浦路斯
CZE|Czech Republic|捷克
PRK|Democratic People's Republic of Korea|朝鲜|North Korea
DPR|Democratic Peoples Republic of Korea|朝鲜|North Korea
COD|Democratic Republic of the Congo|刚果（金）|DR Congo
DNK|Denmark|丹麦
DJI|Djibouti|吉布提
DMA|Dominica|多米尼克
DOM|Dominican Republic|多米尼加
ECU|Ecuador|厄瓜多尔
EGY|Egypt|埃及
SLV|El Salvador|萨尔瓦多
GNQ|Equatorial Guinea|赤道几内亚
ERI|Eritrea|厄立特里亚
EST|Estonia|爱沙尼亚
ETH|Ethiopia|埃塞俄比亚
EUE|European Union Laisser Passer|欧盟通行证
FLK|Falkland Islands (Malvinas)|福克兰群岛（马尔维纳斯）
FRO|Faroe Islands|法罗群岛
FJI|Fiji|斐济
FIN|Finland|芬兰
FXX|Finland, Metropolitan|芬兰本土
FRA|France|法国
GUF|French Guiana|法属圭亚那
PYF|French Polynesia|法属波利尼西亚
ATF|French Southern Territories|法属南部领地
GAB|Gabon|加蓬
GMB|Gambia|冈比亚
GEO|Georgia|格鲁吉亚
DGR|Germany|德国
DEU|Germany|德国
GHA|Ghana|加纳
GIB|Gibraltar|直布罗陀
GRC|Greece|希腊
GRL|Greenland|格陵兰
GRD|Grenada|格林纳达
GLP|Guadeloupe|瓜德罗普
GUM|Guam|关岛
GTM|Guatemala|危地马拉
GNB|Guinea-Bissau|几内亚比绍
GIN|Guinea|几内亚
GUY|Guyana|圭亚那
HTI|Haiti|海地
HMD|Heard Island and McDonald Islands|赫德岛和麦克唐纳群岛
VAT|Holy See (Vatican City State)|梵蒂冈
HND|Honduras|洪都拉斯
HKG|Hong Kong|香港
HUN|Hungary|匈牙利
ISL|Iceland|冰岛
IND|India|印度
IDN|Indonesia|印尼
IRN|Iran|伊朗
IRQ|Iraq|伊拉克
IRL|Ireland|爱尔兰
ISR|Israel|以色列
ITA|Italy|意大利
JAM|Jamaica|牙买加
JPN|Japan|日本
JOR|Jordan|约旦
KAZ|Kazakhstan|哈萨克斯坦
KEN|Kenya|肯尼亚
KIR|Kiribati|基里巴斯
KWT|Kuwait|科威特
KGZ|Kyrgyzstan|吉尔吉斯斯坦
LAO|Laos|老挝
LVA|Latvia|拉脱维亚
LBN|Lebanon|黎巴嫩
LSO|Lesotho|莱索托
LBR|Liberia|利比里亚
LBY|Libya|利比亚
LIE|Liechtenstein|列支敦士登
LTU|Lithuania|立陶宛
LUX|Luxembourg|卢森堡
MAC|Macau|澳门|Macao
MDG|Madagascar|马达加斯加
MWI|Malawi|马拉维
MYS|Malaysia|马来西亚
MDV|Maldives|马尔代夫
MLI|Mali|马里
MLT|Malta|马耳他
MHL|Marshall Islands|马绍尔群岛
MTQ|Martinique|马提尼克
MRT|Mauritania|毛里塔尼亚
MUS|Mauritius|毛里求斯
MYT|Mayotte|马约特
MEX|Mexico|墨西哥
FSM|Micronesia,Federated States of|密克罗尼西亚联邦|Micronesia
MCO|Monaco|摩纳哥
MNG|Mongolia|蒙古
MNE|Montenegro|黑山
MSR|Montserrat|蒙特塞拉特
MAR|Morocco|摩洛哥
MOZ|Mozambique|莫桑比克
MMR|Myanmar|缅甸
NAM|Namibia|纳米比亚
NRU|Nauru|瑙鲁
NNS|Negara-negara Sumber|来源国
NPL|Nepal|尼泊尔
NLD|Netherlands|荷兰
ANT|Netherlands Antilles|荷属安的列斯
NTZ|Neutral Zone|中立区
NCL|New Caledonia|新喀里多尼亚
NZL|New Zealand|新西兰
NIC|Nicaragua|尼加拉瓜
NER|Niger|尼日尔
NGA|Nigeria|尼日利亚
ZZD|Nil|无
NIU|Niue|纽埃
NFK|Norfolk Island|诺福克岛
MNP|Northern Mariana Islands|北马里亚纳群岛
NOR|Norway|挪威
OMN|Oman|阿曼
PAK|Pakistan|巴基斯坦
PLW|Palau|帕劳
PAL|Palestine|巴勒斯坦
PSE|Palestine|巴勒斯坦
PAN|Panama|巴拿马
PNG|Papua New Guinea|巴布亚新几内亚
PRY|Paraguay|巴拉圭
PER|Peru|秘鲁
PHL|Philippines|菲律宾
PCN|Pitcairn|皮特凯恩群岛
POL|Poland|波兰
PRT|Portugal|葡萄牙
PRI|Puerto Rico|波多黎各
QAT|Qatar|卡塔尔
XXC|Refugee|难民
XXB|Refugee Article 1/1951|难民（1951）
MDA|Rep of Moldova|摩尔多瓦|Moldova
RKS|Rep. Kosovo|科索沃|Kosovo
KOR|Republic of Korea|韩国|South Korea
KOS|Republic of Kosovo|科索沃|Kosovo
MKD|Republic of Macedonia|北马其顿|North Macedonia
SSD|Republic of South Sudan|南苏丹
REU|Reunion|留尼汪
ROM|Romania|罗马尼亚
ROU|Romania|罗马尼亚
RUS|Russia|俄罗斯
RWA|Rwanda|卢旺达
SHN|Saint Helena|圣赫勒拿
KNA|Saint Kitts and Nevis|圣基茨和尼维斯
LCA|Saint Lucia|圣卢西亚
SPM|Saint Pierre and Miquelon|圣皮埃尔和密克隆
VCT|Saint Vincent and the Grenadines|圣文森特和格林纳丁斯
WSM|Samoa|萨摩亚
SMR|San Marino|圣马力诺
STP|Sao Tome and Principe|圣多美和普林西比
SAU|Saudi Arabia|沙特阿拉伯
SEN|Senegal|塞内加尔
SER|Serbia|塞尔维亚
SRB|Serbia|塞尔维亚
SCG|Serbia and Montenegro|塞尔维亚和黑山
SYC|Seychelles|塞舌尔
SLE|Sierra Leone|塞拉利昂
SGP|Singapore|新加坡
SVK|Slovakia|斯洛伐克
SVN|Slovenia|斯洛文尼亚
SLB|Solomon Islands|所罗门群岛
SOM|Somalia|索马里
ZAF|South Africa|南非
SGS|South Georgia and the South Sandwich Islands|南乔治亚和南桑威奇群岛
ESP|Spain|西班牙
LKA|Sri Lanka|斯里兰卡
ZZA|Stateless|无国籍
XXA|Stateless Person Article 1/1954|无国籍人士（1954）|Stateless
SDN|Sudan|苏丹
SUR|Suriname|苏里南
SJM|Svalbard and Jan Mayen|斯瓦尔巴和扬马延
SWZ|Swaziland|斯威士兰
SWE|Sweden|瑞典
CHE|Switzerland|瑞士
SYR|Syria|叙利亚
TWN|Taiwan|中国台湾省
TJK|Tajikistan|塔吉克斯坦
TZA|Tanzania|坦桑尼亚
THA|Thailand|泰国
FYR|The Former Yugoslav Rep. of Macedonia|北马其顿|North Macedonia
ZZB|Tidak Dinyatakan oleh KLN|未注明
TLS|Timor Leste|东帝汶
TMP|Timor Leste|东帝汶
TGO|Togo|多哥
TKL|Tokelau|托克劳
TON|Tonga|汤加
TTO|Trinidad and Tobago|特立尼达和多巴哥
TUN|Tunisia|突尼斯
TUR|Turkiye|土耳其
TKM|Turkmenistan|土库曼斯坦
TCA|Turks and Caicos Islands|特克斯和凯科斯群岛
TUV|Tuvalu|图瓦卢
UGA|Uganda|乌干达
GBD|UK-Dependent|英国属地人士|British Overseas Territories Citizen
UKR|Ukraine|乌克兰
UNA|UN Specialized Agency|联合国专门机构
UNH|UNHCR|联合国难民署
ARE|United Arab Emirates|阿联酋
GBR|United Kingdom|英国|UK
UNO|United Nations Organization|联合国
UMI|United States Minor Outlying Islands|美国本土外小岛屿
ZZZ|Unknown|未知
ESH|Unknown / Unspecified Nationality|阿拉伯撒哈拉民主共和国
XXX|Unspecified Nationality|国籍不明|Unknown
URY|Uruguay|乌拉圭
USA|USA|美国|United States
UZB|Uzbekistan|乌兹别克斯坦
VUT|Vanuatu|瓦努阿图
VEN|Venezuela|委内瑞拉
VNM|Vietnam|越南
VGB|Virgin Islands, British|英属维尔京群岛
VIR|Virgin Islands, US|美属维尔京群岛
WLF|Wallis and Futuna|瓦利斯和富图纳
YEM|Yemen|也门
YUG|Yugoslavia|南斯拉夫
ZAR|Zaire|扎伊尔
ZMB|Zambia|赞比亚
ZWE|Zimbabwe|津巴布韦
ZIM|Zimbabwe|津巴布韦
`

export const COUNTRY_TABLE: readonly CountryEntry[] = ROWS.trim()
  .split('\n')
  .map(row => {
    const [code = '', name = '', nameZh = '', shortNameEn = name] = row.split('|')
    return { code, nameEn: name.toUpperCase(), nameZh, shortNameEn }
  })
