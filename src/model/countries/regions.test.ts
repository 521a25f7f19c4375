import { expect, test } from 'vitest'
import { formatRegionText, parseRegionText, regionFromPickerIndexes, regionPickerIndexes } from './regions'

test.for([
  ['浙江省 杭州市 西湖区', '浙江省 杭州市 西湖区'],
  ['浙江省/杭州市/西湖区', '浙江省 杭州市 西湖区'],
  ['上海市/静安区', '上海市 静安区'],
  ['重庆市 奉节县', '重庆市 奉节县'],
  ['浙江省', '浙江省 杭州市 上城区'],
  ['海外', '海外'],
  ['Selangor Subang', '北京市 东城区'],
  ['', '北京市 东城区'],
])('the picker opened on "%s" gives "%s"', ([stored, confirmed]) => {
  const indexes = regionPickerIndexes(parseRegionText(stored))
  expect(formatRegionText(regionFromPickerIndexes(indexes))).toBe(confirmed)
})
