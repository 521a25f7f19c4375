import { phoneLanguage } from '../texts'

/** Further out than this, a city's name would mislead. */
const RADIUS_KM = 50
const KM_PER_DEGREE = 111

/** Latitude, longitude, name in Chinese and in English. Singapore has three, so that Johor Bahru ends at the border. */
const CITIES: readonly [number, number, string, string][] = [
  [3.14, 101.69, '吉隆坡', 'Kuala Lumpur'],
  [3.11, 101.61, '八打灵再也', 'Petaling Jaya'],
  [3.04, 101.58, '梳邦再也', 'Subang Jaya'],
  [3.09, 101.53, '莎阿南', 'Shah Alam'],
  [3.04, 101.44, '巴生', 'Klang'],
  [2.93, 101.69, '布城', 'Putrajaya'],
  [2.73, 101.94, '芙蓉', 'Seremban'],
  [2.2, 102.24, '马六甲', 'Malacca'],
  [2.04, 102.57, '麻坡', 'Muar'],
  [1.85, 102.93, '峇株巴辖', 'Batu Pahat'],
  [2.03, 103.32, '居銮', 'Kluang'],
  [1.47, 103.76, '新山', 'Johor Bahru'],
  [1.43, 103.62, '依斯干达公主城', 'Iskandar Puteri'],
  [1.3, 103.85, '新加坡', 'Singapore'],
  [1.43, 103.79, '新加坡', 'Singapore'],
  [1.33, 103.69, '新加坡', 'Singapore'],
  [3.81, 103.33, '关丹', 'Kuantan'],
  [5.33, 103.14, '瓜拉登嘉楼', 'Kuala Terengganu'],
  [6.12, 102.24, '哥打巴鲁', 'Kota Bharu'],
  [4.58, 101.08, '怡保', 'Ipoh'],
  [4.85, 100.73, '太平', 'Taiping'],
  [5.41, 100.33, '乔治市', 'George Town'],
  [5.65, 100.49, '双溪大年', 'Sungai Petani'],
  [6.12, 100.36, '亚罗士打', 'Alor Setar'],
  [6.32, 99.85, '浮罗交怡', 'Langkawi'],
  [5.97, 116.07, '亚庇', 'Kota Kinabalu'],
  [5.84, 118.12, '山打根', 'Sandakan'],
  [4.24, 117.89, '斗湖', 'Tawau'],
  [5.28, 115.24, '纳闽', 'Labuan'],
  [1.55, 110.33, '古晋', 'Kuching'],
  [2.3, 111.82, '诗巫', 'Sibu'],
  [3.17, 113.03, '民都鲁', 'Bintulu'],
  [4.4, 113.99, '美里', 'Miri'],

  [39.91, 116.4, '北京市', 'Beijing'],
  [39.14, 117.18, '天津市', 'Tianjin'],
  [38.04, 114.48, '石家庄市', 'Shijiazhuang'],
  [39.63, 118.18, '唐山市', 'Tangshan'],
  [37.87, 112.56, '太原市', 'Taiyuan'],
  [40.81, 111.65, '呼和浩特市', 'Hohhot'],
  [41.79, 123.43, '沈阳市', 'Shenyang'],
  [38.91, 121.6, '大连市', 'Dalian'],
  [43.88, 125.32, '长春市', 'Changchun'],
  [45.75, 126.65, '哈尔滨市', 'Harbin'],
  [31.22, 121.46, '上海市', 'Shanghai'],
  [32.06, 118.78, '南京市', 'Nanjing'],
  [31.57, 120.29, '无锡市', 'Wuxi'],
  [31.3, 120.6, '苏州市', 'Suzhou'],
  [34.26, 117.19, '徐州市', 'Xuzhou'],
  [30.29, 120.16, '杭州市', 'Hangzhou'],
  [29.88, 121.55, '宁波市', 'Ningbo'],
  [28.0, 120.67, '温州市', 'Wenzhou'],
  [31.86, 117.28, '合肥市', 'Hefei'],
  [26.06, 119.31, '福州市', 'Fuzhou'],
  [24.91, 118.59, '泉州市', 'Quanzhou'],
  [24.48, 118.08, '厦门市', 'Xiamen'],
  [28.68, 115.85, '南昌市', 'Nanchang'],
  [36.67, 117.0, '济南市', 'Jinan'],
  [36.06, 120.38, '青岛市', 'Qingdao'],
  [37.53, 121.4, '烟台市', 'Yantai'],
  [34.76, 113.65, '郑州市', 'Zhengzhou'],
  [34.68, 112.45, '洛阳市', 'Luoyang'],
  [30.58, 114.27, '武汉市', 'Wuhan'],
  [28.2, 112.97, '长沙市', 'Changsha'],
  [23.12, 113.25, '广州市', 'Guangzhou'],
  [22.55, 114.07, '深圳市', 'Shenzhen'],
  [23.02, 113.75, '东莞市', 'Dongguan'],
  [23.03, 113.13, '佛山市', 'Foshan'],
  [22.27, 113.58, '珠海市', 'Zhuhai'],
  [23.37, 116.71, '汕头市', 'Shantou'],
  [22.28, 114.17, '香港', 'Hong Kong'],
  [22.2, 113.55, '澳门', 'Macau'],
  [22.82, 108.32, '南宁市', 'Nanning'],
  [25.28, 110.29, '桂林市', 'Guilin'],
  [20.05, 110.34, '海口市', 'Haikou'],
  [18.25, 109.51, '三亚市', 'Sanya'],
  [29.56, 106.55, '重庆市', 'Chongqing'],
  [30.67, 104.07, '成都市', 'Chengdu'],
  [26.58, 106.72, '贵阳市', 'Guiyang'],
  [25.04, 102.72, '昆明市', 'Kunming'],
  [29.65, 91.1, '拉萨市', 'Lhasa'],
  [34.26, 108.93, '西安市', "Xi'an"],
  [36.06, 103.84, '兰州市', 'Lanzhou'],
  [36.63, 101.76, '西宁市', 'Xining'],
  [38.47, 106.27, '银川市', 'Yinchuan'],
  [43.8, 87.6, '乌鲁木齐市', 'Ürümqi'],
]

/** The nearest known city, in the app's language; "" where none is near. */
export function cityAt(latitude: number, longitude: number): string {
  let name = ''
  let nearest = RADIUS_KM
  for (const [cityLatitude, cityLongitude, zh, en] of CITIES) {
    const east = (longitude - cityLongitude) * Math.cos((latitude * Math.PI) / 180)
    const distance = Math.hypot(latitude - cityLatitude, east) * KM_PER_DEGREE
    if (distance >= nearest) continue
    nearest = distance
    name = phoneLanguage() === 'en' ? en : zh
  }
  return name
}

/** A city that was named in either language. */
export function cityInPhoneLanguage(name: string): string {
  const city = CITIES.find(([, , zh, en]) => zh === name || en === name)
  return city?.[phoneLanguage() === 'en' ? 3 : 2] ?? name
}

/** 深圳市 is 深圳, but of 乔治市, George Town, the ending is part of the name. */
export function shortCityName(name: string): string {
  return name === '乔治市' ? name : name.replace(/市$/, '')
}
