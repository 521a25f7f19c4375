/*
 * Turns the hub plans into stored hub items, then adds the cases that staff must handle and one
 * item with old field names. The plans come as tables by kind and id, and itemOf lays each one
 * over a blank item of its kind. The later steps copy or change items 515, 522 and 526, so they
 * must follow the loop.
 */
import { applySwimItemCover, createBlankHubItem, type HubItem } from '@/model/hub/hub-items'
import { HUB_SUB_MODULES, SPORTS_CLASS, type HubSub } from '@/model/hub/hub-tables'
import type { DemoContent } from '../core/services'
import { HubItems } from '../hub/records'
import { englishAndStay } from './hub/english-and-stay'
import type { HubPlan } from './hub/plan'
import { sport } from './hub/sport'
import { travelAndLife } from './hub/travel-and-life'
import { scene } from './schools/pictures'

/**
 * A plan without pictures gets an empty cover. The sports class keeps all pictures in its images;
 * other kinds leave out the one used as cover.
 */
function itemOf(sub: HubSub, id: number, { title, pictures, content, ...plan }: HubPlan): HubItem & { id: number } {
  const blank = createBlankHubItem(HUB_SUB_MODULES[sub]!.module, sub)
  const [cover = '', ...images] = pictures.map(scene)
  const item: HubItem = {
    ...blank,
    title: title[0],
    title_en: title[1],
    subtitle: plan.subtitle ?? '',
    cover_image: cover,
    images: sub === SPORTS_CLASS ? pictures.map(scene) : images,
    content: { ...blank.content, ...content },
    price_text: plan.price ?? '',
    region: plan.region,
    tags: [...(plan.tags ?? [])],
    is_recommended: plan.isRecommended === true,
    // The order in which they are told.
    sort_order: id - 500,
    status: 'online',
  }
  return { ...(sub === SPORTS_CLASS ? applySwimItemCover(item) : item), id }
}

const fill: DemoContent = ({ db }) => {
  const items = db.collection(HubItems)
  // Object keys arrive as strings, hence Number(id). A kind found in two tables would be taken
  // whole from the later one.
  for (const [sub, plans] of Object.entries({ ...englishAndStay, ...sport, ...travelAndLife })) {
    for (const [id, plan] of Object.entries(plans)) items.insert(itemOf(sub as HubSub, Number(id), plan))
  }

  // What staff have to settle: a new item, a change to one that is online, and one that was taken down.
  const room = items.get(515)!
  items.insert({ ...room, id: 591, title: '古晋猫屋旁单间', title_en: 'A room beside the cats', status: 'pending' })
  // The online fields stay as they are; the proposed values wait in pending_content.
  items.update(522, item => {
    item.has_pending = true
    item.pending_content = { price_text: 'RM 3,950/月', subtitle: '房东让价，立即可住' }
  })
  items.insert({ ...room, id: 592, title: '雨季停租的海边小屋', title_en: 'A hut by the sea', status: 'offline' })

  // From before the fields had their present names.
  items.update(526, item => {
    // The old names must be filled before the next line clears the present ones, or they would
    // copy undefined.
    Object.assign(item, { coverImage: item.cover_image, priceText: item.price_text, isRecommended: false })
    Object.assign(item, { cover_image: undefined, price_text: undefined, is_recommended: undefined })
  })
}

export default fill
