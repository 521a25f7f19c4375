import { firstText } from '@/base/fields'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { Documents } from '../core/documents'
import type { Texts } from '../core/problem'
import { InstitutionContents, type ContentVersion } from './records'

export function readContent(db: Documents, institutionId: number, version: ContentVersion): InstitutionRecord | null {
  return db.collection(InstitutionContents).first({ institutionId, version })?.content ?? null
}

/** Null removes the version. */
export function writeContent(
  db: Documents,
  institutionId: number,
  version: ContentVersion,
  content: InstitutionRecord | null,
): void {
  const contents = db.collection(InstitutionContents)
  const stored = contents.first({ institutionId, version })
  if (!content) contents.delete({ institutionId, version })
  else if (stored) contents.update(stored.id, each => (each.content = content))
  else contents.insert({ institutionId, version, content })
}

/** In Chinese and in English; what has only one name has it in both. */
export function institutionNames(db: Documents, institutionId: number): Texts {
  const content = readContent(db, institutionId, 'published') ?? readContent(db, institutionId, 'draft')
  return [firstText(content, 'nameZh', 'name'), firstText(content, 'name', 'nameZh')]
}
