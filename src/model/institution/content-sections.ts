/** How staff find their way among schools and services. */
import { HUB_MODULE_TREE, type HubModule, type HubSection, type HubSubMeta } from '../hub/hub-tables'

interface ContentItemNames {
  key: string
  label: string
  labelEn: string
  icon: string
}

/** A list of schools, or of the services of one kind. */
export type AdminContentItem = ContentItemNames &
  ({ kind: 'institution' } | { kind: 'hub'; module: HubModule; sub: string })

interface AdminContentSection {
  key: HubModule
  category: string
  categoryEn: string
  icon: string
  items: readonly AdminContentItem[]
}

const SCHOOLS: AdminContentItem = {
  key: 'institution',
  label: '语言机构',
  labelEn: 'Language schools',
  icon: '📖',
  kind: 'institution',
}

export const ADMIN_CONTENT_SECTIONS: readonly AdminContentSection[] = HUB_MODULE_TREE.map(section => ({
  key: section.key,
  category: section.label,
  categoryEn: section.labelEn,
  icon: section.icon,
  items: [...(section.key === 'english' ? [SCHOOLS] : []), ...section.subs.map(sub => hubItem(section, sub))],
}))

function hubItem({ key: module }: HubSection, { key, label, labelEn, icon }: HubSubMeta): AdminContentItem {
  return { key, label, labelEn, icon, kind: 'hub', module, sub: key }
}

export function getContentCategory(key: unknown): AdminContentSection {
  return ADMIN_CONTENT_SECTIONS.find(section => section.key === key) ?? ADMIN_CONTENT_SECTIONS[0]!
}
