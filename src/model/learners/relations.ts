/** What the adult of an account is to a child. */

export const RELATION_OPTIONS: readonly string[] = ['爷爷', '奶奶', '父亲', '母亲', '外公', '外婆', '其他']
export const DEFAULT_RELATION = '母亲'

/** All of them while the adult's gender isn't known. */
export function relationOptionsFor(gender: string): string[] {
  const ruledOut = gender === '男' ? ['母亲', '奶奶', '外婆'] : gender === '女' ? ['父亲', '爷爷', '外公'] : []
  return RELATION_OPTIONS.filter(relation => !ruledOut.includes(relation))
}
