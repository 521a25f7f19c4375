/** What an order's product costs at this moment, from its own record. A phone says what was chosen, never the price. */
import { firstText, type LooseRecord } from '@/base/fields'
import { coerceMediaValueOrEmpty, type MediaValue } from '@/base/media-ref'
import { classOffer, NO_LONGER_ONLINE, serviceOffer, type Offer } from '@/model/enrollment/offers'
import { resolveInstitutionCover } from '@/model/gallery/cover'
import { readHubItem } from '@/model/hub/read-hub-item'
import { readInstitution } from '@/model/institution/read-institution'
import type { Documents } from '../core/documents'
import type { Locale, Texts } from '../core/problem'
import { HubItems } from '../hub/records'
import { readContent } from '../institutions/institution-contents'
import { InstitutionContents, Institutions } from '../institutions/records'
import type { Order } from './records'

type Chosen = Pick<Order, 'type' | 'productId'> & { line: LooseRecord }

/** The fields of an order and of its line that the product decides. */
export interface OfferedFields {
  title: string
  name: string
  category: string
  sub: string
  subtitle: string
  priceText: string
  /** Staff see it too: their phones load no address of a stranger's choosing. */
  cover: MediaValue
  feesText?: string
  /** Of the class that was chosen. Its order is read in either language. */
  classNames?: Texts
}

const unavailable = { ok: false, reason: NO_LONGER_ONLINE } as const

export function currentOffer(db: Documents, chosen: Chosen, locale: Locale): Offer<{ fields: OfferedFields }> {
  const id = /^\d+$/.test(chosen.productId) ? Number(chosen.productId) : 0
  return chosen.type === 'institution' ? schoolOffer(db, id, chosen.line, locale) : hubOffer(db, id)
}

/** Kept, since a sync may ask for many of its classes. */
function schoolOnline(db: Documents, id: number) {
  const isOnline = db.collection(Institutions).count({ id, status: 'approved' }) > 0
  const published = isOnline && readContent(db, id, 'published')
  return published ? readInstitution({ ...published, id }) : null
}

function schoolOffer(db: Documents, id: number, line: LooseRecord, locale: Locale): Offer<{ fields: OfferedFields }> {
  const school = db.keepUntilChange([Institutions, InstitutionContents], schoolOnline, id)
  if (!school) return unavailable
  const choice = {
    classKey: firstText(line, 'classKey'),
    tuitionPeriod: firstText(line, 'tuitionPeriod'),
    classTerm: firstText(line, 'classTerm'),
  }
  const offer = classOffer(school, choice, locale)
  if (!offer.ok) return offer
  const names = { title: firstText(school, 'nameZh', 'name'), name: firstText(school, 'name') }
  const { coverRef, rawImg } = resolveInstitutionCover(school)
  const { selection, classNames } = offer
  const fields = {
    ...selection,
    classNames,
    ...names,
    cover: coverRef ?? rawImg,
    category: 'english',
    sub: 'institution',
  }
  return { ok: true, fields }
}

function hubOffer(db: Documents, id: number): Offer<{ fields: OfferedFields }> {
  const item = db.collection(HubItems).first({ id, status: 'online' })
  if (!item) return unavailable
  const offer = serviceOffer(readHubItem(item))
  if (!offer.ok) return offer
  const { title, title_en: name, module, sub_category } = item
  const names = { title, name, subtitle: firstText(item, 'subtitle', 'region') }
  const cover = coerceMediaValueOrEmpty(item.cover_image)
  return {
    ok: true,
    fields: {
      ...names,
      cover,
      category: module,
      sub: sub_category,
      priceText: offer.priceText,
      feesText: offer.feesText,
    },
  }
}
