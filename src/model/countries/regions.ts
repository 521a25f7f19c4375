/**
 * Provinces, cities and districts of mainland China, and the places beside it. A region is stored as its names with blanks between them:
 * "浙江省 杭州市 西湖区", "北京市 朝阳区". The table is large, so load this file with `import()` where it is first needed.
 */
import { toText } from '@/base/fields'
import { REGION_ROWS } from './region-table'

export interface Region {
  province: string
  city: string
  district: string
}

const chinaRegionTree = new Map<string, Map<string, string[]>>()
for (const row of REGION_ROWS.trim().split('\n')) {
  const [province = '', city = '', ...districts] = row.split(' ')
  chinaRegionTree.set(province, (chinaRegionTree.get(province) ?? new Map()).set(city, districts))
}

/** Families live here too. Their cities aren't asked for. */
for (const place of ['香港特别行政区', '澳门特别行政区', '台湾省', '海外']) chinaRegionTree.set(place, new Map())

export const regionProvinces: readonly string[] = [...chinaRegionTree.keys()]

function regionCities(province: string): string[] {
  return [...(chinaRegionTree.get(province)?.keys() ?? [])]
}

function regionDistricts(province: string, city: string): readonly string[] {
  return chinaRegionTree.get(province)?.get(city) ?? []
}

/** What a municipality has in place of cities. Stored texts leave it out. */
const isPlaceholderCity = (city: string) => city === '市辖区' || city === '县'

export function formatRegionText({ province, city = '', district = '' }: Partial<Region>): string {
  return province ? [province, isPlaceholderCity(city) ? '' : city, district].filter(Boolean).join(' ') : ''
}

/** Also reads names with slashes between them. */
export function parseRegionText(text: unknown): Region {
  const [province = '', ...rest] = toText(text).split(/[\s/]+/)
  const cities = regionCities(province)
  if (!cities.length) return { province, city: rest[0] ?? '', district: rest[1] ?? '' }
  const [city = ''] = rest
  if (cities.includes(city)) return { province, city, district: rest.slice(1).join(' ') }
  const district = rest.join(' ')
  // 重庆市 has both placeholders.
  const placeholders = cities.filter(isPlaceholderCity)
  const holder = placeholders.find(
    each => placeholders.length === 1 || regionDistricts(province, each).includes(district),
  )
  return { province, city: holder ?? '', district }
}

/** The first row for each name that isn't known. */
export function regionPickerIndexes({ province, city, district }: Region): number[] {
  const indexes: number[] = []
  for (const [column, name] of [province, city, district].entries()) {
    indexes.push(Math.max(0, regionPickerColumns(indexes)[column]!.indexOf(name)))
  }
  return indexes
}

export function regionFromPickerIndexes(indexes: readonly number[] = []): Region {
  const chosen = (names: readonly string[], column: number) => names[indexes[column] ?? 0] ?? names[0] ?? ''
  const province = chosen(regionProvinces, 0)
  const city = chosen(regionCities(province), 1)
  return { province, city, district: chosen(regionDistricts(province, city), 2) }
}

export function regionPickerColumns(indexes: readonly number[] = []): (readonly string[])[] {
  const { province, city } = regionFromPickerIndexes(indexes)
  return [regionProvinces, regionCities(province), regionDistricts(province, city)]
}
