import type { SentCard } from '@/model/chat/calls'
import { buildInstitutionCardFromRecord } from '@/model/institution/home/home-card'
import type { ContentRecord } from '@/records/favorites/content-record'
import { contentRecordTypeLabel } from '@/records/favorites/record-categories'

/** The content of a card message for something that a family has looked at. */
export function browseCardContent(record: ContentRecord): string {
  const card = buildInstitutionCardFromRecord(record, 0, { locale: 'zh-Hans' })
  const tuition = card?.tuitionLabel && card.tuitionAmount && `${card.tuitionLabel} ${card.tuitionAmount}`
  const sent: SentCard = {
    cover: card?.cover || record.cover,
    title: card?.nameZh || record.title,
    priceLine: record.priceLine || tuition || record.subtitle || contentRecordTypeLabel(record),
    recordType: record.type,
    recordId: record.id,
    recordSub: record.type === 'hub' ? record.sub : '',
    card,
  }
  return JSON.stringify(sent)
}
