import { onBeforeUnmount, onMounted, shallowRef, watch, type ShallowRef } from 'vue'
import { appEventBus } from '@/base/event-bus'
import {
  isLocalOrStaticPath,
  isPhoneFile,
  isPrivateApiMediaPath,
  isSignedUrl,
  isWebUrl,
  mediaWorkKey,
  parseMediaRef,
  parseMediaRefOrKey,
  type MediaRef,
  type MediaValue,
  type MediaVariant,
} from '@/base/media-ref'
import { currentMediaDiskEntry, evictMediaFromDiskCache } from '@/media/cache/disk-cache'
import { findDisplaySource, resolveMediaDisplayUrl } from '@/media/cache/display'
import { forgetSignedMediaUrl, rememberDisplaySource } from '@/media/cache/display-memo'
import { queueMediaDownload } from '@/media/cache/downloads'
import { noteFirstPicture } from '@/media/cache/first-pictures'
import { isSignedUrlFresh, resolveMediaUrlSync } from '@/media/signing/media-urls'
import { isMediaSignCoolingDown } from '@/media/signing/sign-requests'
import { forgetRememberedSignedUrl } from '@/media/signing/signed-urls'
import { staticPathToMediaRef } from '@/media/signing/static-pictures'
import { onNetworkChange } from '@/phone/network/network'
import { whenNear, whenSeen } from './view-watch'

const RETRIES = 6
const COOL_DOWN_RETRY_MS = 2_500

/** Each picture that waits for a source. It looks for one again when addresses come in, and when the network is back. */
const waiting = new Set<() => void>()
const lookAgain = () => [...waiting].forEach(look => look())
appEventBus.on('MEDIA_SRC_CACHE_SEEDED', lookAgain)
onNetworkChange(type => type !== 'none' && lookAgain())

interface CachedImageProps {
  src?: MediaValue | null
  variant?: MediaVariant
  lazyLoad?: boolean
}

/** What an image shows, and what follows when it has loaded or failed. */
export function useCachedImage(
  props: Readonly<CachedImageProps>,
  box: Readonly<ShallowRef<Element | null>>,
  giveUp: (reason: Event | { ref: MediaRef }) => void,
) {
  const source = shallowRef('')
  /** Left to itself, the browser loads a picture only when it is in view. */
  const loading = shallowRef<'lazy' | 'eager'>(props.lazyLoad ? 'lazy' : 'eager')
  let ref: MediaRef | null
  let variant: MediaVariant
  /** `source` is the wanted size and version. Until then another one may stand in. */
  let isExact: boolean
  /** The object on screen: while the next one is looked for, it stays. */
  let shownKey: string | undefined
  let failures: number
  let retries: number
  /** The picture's address has failed, so only a downloaded file will do. After a failed file it is false again. */
  let hasAddressFailed: boolean
  /** Ends the search that is under way, or the wait for the next one. */
  let stop = () => {}

  function start(): void {
    ref = referenceIn(props.src)
    variant = props.variant ?? 'full'
    failures = retries = 0
    hasAddressFailed = false
    findSource()
  }

  function findSource(): void {
    if (!ref) return show(plainSourceIn(props.src))
    const known = findDisplaySource(ref, variant)
    const given = known.isExact || failures > 0 ? '' : signedUrlIn(props.src)
    show(given || known.source || source.value, known.isExact || given !== '')
  }

  function show(next: string, exact = true): void {
    stop()
    if (next !== source.value) shownKey = ref?.key
    source.value = next
    isExact = exact
    waiting.delete(findSource)
    searchWhenNear()
  }

  function searchWhenNear(): void {
    if (!box.value) return
    if (loading.value === 'lazy') whenNear(box.value, onNear)
    else if (ref && !isExact) void search()
  }

  function onNear(): void {
    loading.value = 'eager'
    searchWhenNear()
  }

  async function search(): Promise<void> {
    let isCurrent = true
    waiting.add(findSource)
    stop = () => (isCurrent = false)
    const options = { variant, requireLocal: hasAddressFailed, deferDiskCache: true }
    const found = await resolveMediaDisplayUrl(ref, options).catch(() => '')
    if (!isCurrent) return
    if (found) return show(found)
    if (shownKey !== ref?.key) source.value = ''
    if (!source.value) giveUp({ ref: ref! })
    searchLater()
  }

  function searchLater(): void {
    const isCoolingDown = isMediaSignCoolingDown()
    if (!isCoolingDown && ++retries > RETRIES) return
    const wait = isCoolingDown ? COOL_DOWN_RETRY_MS : Math.min(1_500 + 2_000 * retries, 9_000)
    const timer = setTimeout(search, wait)
    stop = () => clearTimeout(timer)
  }

  function keepCopy(): void {
    if (ref && !currentMediaDiskEntry(ref, variant)) queueMediaDownload(ref, source.value, variant)
  }

  function onLoad(): void {
    if (!ref || !isExact) return
    rememberDisplaySource(ref, variant, source.value)
    noteFirstPicture(ref, variant)
    if (box.value && isWebUrl(source.value)) whenSeen(box.value, keepCopy)
  }

  /** Forgets the source that has failed and takes the next best one, at last the picture in full size. */
  function onError(event: Event): void {
    const failed = source.value
    source.value = ''
    if (!ref || ++failures > 2) return giveUp(event)
    hasAddressFailed = !isPhoneFile(failed)
    if (!hasAddressFailed) evictMediaFromDiskCache(ref.key)
    forgetSignedMediaUrl(ref)
    forgetRememberedSignedUrl(ref.key, variant)
    if (failures > 1) variant = 'full'
    findSource()
  }

  watch(() => nameOf(props), start)
  start()
  onMounted(searchWhenNear)
  onBeforeUnmount(() => {
    stop()
    waiting.delete(findSource)
  })

  return { source, loading, onLoad, onError }
}

/** The same reference in a new object is the same picture. */
function nameOf({ src, variant }: CachedImageProps): string {
  return typeof src === 'object' && src ? mediaWorkKey(src, variant) : `${src} ${variant}`
}

function referenceIn(src: CachedImageProps['src']): MediaRef | null {
  if (typeof src !== 'string' || !isLocalOrStaticPath(src)) return parseMediaRefOrKey(src)
  return staticPathToMediaRef(src) ?? parseMediaRef(src)
}

function plainSourceIn(src: CachedImageProps['src']): string {
  return typeof src === 'string' && !isPrivateApiMediaPath(src) ? resolveMediaUrlSync(src) : ''
}

function signedUrlIn(src: CachedImageProps['src']): string {
  return typeof src === 'string' && isSignedUrl(src) && isSignedUrlFresh(src) ? resolveMediaUrlSync(src) : ''
}
