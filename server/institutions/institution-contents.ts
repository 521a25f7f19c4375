/*
 * Stores the texts of an institution by version and gives back either a whole text or something
 * made from it. Writing replaces the text in the record that is there, so a version keeps one
 * record as long as writes go through here. Readers that accept several versions try them in the
 * order given, and names and labels are built on that.
 */
import { firstText } from '@/base/fields'
import { resolveInstitutionCoverRef } from '@/model/gallery/cover'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { Documents, Stored } from '../core/documents'
import type { Texts } from '../core/problem'
import { InstitutionContents, type ContentVersion, type InstitutionContentVersion } from './records'

export function contentVersionOf(db: Documents, institutionId: number, version: ContentVersion) {
  return db.collection(InstitutionContents).first({ institutionId, version })
}

/**
 * Null stands for a missing version, which is also what `writeContent` takes to remove one, so a
 * result can be written back as it is.
 */
export function readContent(db: Documents, institutionId: number, version: ContentVersion): InstitutionRecord | null {
  return contentVersionOf(db, institutionId, version)?.content ?? null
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
  // A second insert would leave two records for one version, and `first` would give just one of
  // them.
  if (!content) contents.delete({ institutionId, version })
  else if (stored) contents.update(stored.id, each => (each.content = content))
  else contents.insert({ institutionId, version, content })
}

/** What `make` gives for the first of the versions that there is. See `Collection.derive`. */
export function deriveFromContent<R>(
  db: Documents,
  institutionId: number,
  versions: readonly ContentVersion[],
  make: (stored: Stored<InstitutionContentVersion>) => R,
): R | undefined {
  const contents = db.collection(InstitutionContents)
  for (const version of versions) {
    // A missing version leads on to the next; when none is there, the loop ends and the result is
    // undefined.
    const [id] = contents.findIds({ institutionId, version })
    if (id) return contents.derive(id, make)
  }
}

/** What lists say of a school that they don't show. */
function labelOf({ content }: InstitutionContentVersion) {
  const { name, nameZh, region } = content
  const names: Texts = [firstText(content, 'nameZh', 'name'), firstText(content, 'name', 'nameZh')]
  return { names, name, nameZh, region, coverRef: resolveInstitutionCoverRef(content) }
}

export function institutionLabel(db: Documents, institutionId: number, ...versions: ContentVersion[]) {
  return deriveFromContent(db, institutionId, versions, labelOf)
}

/** In Chinese and in English; what has only one name has it in both. */
export function institutionNames(db: Documents, institutionId: number): Texts {
  return institutionLabel(db, institutionId, 'published', 'draft')?.names ?? ['', '']
}
