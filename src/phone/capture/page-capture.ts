/** A picture of what a page shows: a copy of it, with everything that it needs inside, drawn by the browser itself. */
import { PhoneFailure } from '../failure'
import { canvasToFile } from './canvas'

interface CaptureOptions {
  /** Where the picture begins, in pixels of the screen. */
  top: number
  /** Pixels of the file. The page's width fills it, so both decide how far down the picture reaches. */
  width: number
  height: number
}

/** Gives the path of a temporary JPEG of the front page. Layers over the page are not in it. */
export async function capturePage({ top, width, height }: CaptureOptions): Promise<string> {
  const page = document.querySelector<HTMLElement>('.page:not([class*="covered-"]):not([class*="leave-"])')
  const column = page?.querySelector('.app')?.getBoundingClientRect()
  if (!page || !column) throw new PhoneFailure('capture:fail no page')
  const picture = await loadSvg(await drawingOf(page, column.width))
  const canvas = document.createElement('canvas')
  Object.assign(canvas, { width, height })
  const context = canvas.getContext('2d')!
  context.scale(width / column.width, width / column.width)
  context.drawImage(picture, -column.left, -top, innerWidth, innerHeight)
  return canvasToFile(canvas)
}

async function loadSvg(text: string): Promise<HTMLImageElement> {
  const picture = new Image()
  // As an object URL it would count as foreign, and the canvas could not be read.
  picture.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(text)}`
  await picture.decode()
  return picture
}

async function drawingOf(page: HTMLElement, appWidth: number): Promise<string> {
  const copy = page.cloneNode(true) as HTMLElement
  copy.style.cssText += `;position:absolute;width:${innerWidth}px;height:${innerHeight}px`
  const originals = page.querySelectorAll<HTMLElement>('*')
  const copies = copy.querySelectorAll<HTMLElement>('*')
  await Promise.all([...originals].map((original, index) => bringAlong(original, copies[index]!)))

  const styles = document.createElement('style')
  // In Firefox 100vw is not the width of the drawing, but that of the canvas.
  styles.textContent = `${await allStyles()}
    :root, .app { --app-width: ${appWidth}px }
    *, ::before, ::after { animation: none !important; transition: none !important; caret-color: transparent; scrollbar-width: none }`
  const body = document.createElement('div')
  body.append(styles, ...symbolsOf(page), copy)
  const content = new XMLSerializer().serializeToString(body)
  const size = `width="${innerWidth}" height="${innerHeight}"`
  return `<svg xmlns="http://www.w3.org/2000/svg" ${size}><foreignObject ${size}>${content}</foreignObject></svg>`
}

/** As they were written: rules that a browser spells out lose shorthands that hold variables. */
async function allStyles(): Promise<string> {
  const texts = [...document.styleSheets].map(async ({ ownerNode, href }) =>
    href ? (await fetch(href)).text() : (ownerNode?.textContent ?? ''),
  )
  return (await Promise.all(texts)).join('\n')
}

/** The sprites that the page's icons stand in. */
function symbolsOf(page: HTMLElement): Node[] {
  const ids = [...page.querySelectorAll('use')].map(use => use.getAttribute('href')?.slice(1) ?? '')
  const sprites = new Set(ids.map(id => document.getElementById(id)?.closest('svg')))
  return [...sprites].flatMap(sprite => (sprite && !page.contains(sprite) ? [sprite.cloneNode(true)] : []))
}

/** What a plain copy of an element lacks: pictures, what was drawn or typed, how far it was scrolled. */
async function bringAlong(original: HTMLElement, copy: HTMLElement): Promise<void> {
  if (original.scrollTop || original.scrollLeft) moveContent(original, copy.firstElementChild as HTMLElement)
  if (original instanceof HTMLInputElement) copy.setAttribute('value', original.value)
  if (original instanceof HTMLTextAreaElement) copy.textContent = original.value
  if (!isOnScreen(original)) return
  if (original instanceof HTMLImageElement) copy.setAttribute('src', await asData(original.currentSrc))
  if (original instanceof HTMLCanvasElement) standIn(copy, original.toDataURL())
  if (original instanceof HTMLVideoElement) standIn(copy, await asData(original.poster))
  const background = /url\("((?!data:).+?)"\)/.exec(getComputedStyle(original).backgroundImage)?.[1]
  if (background) copy.style.backgroundImage = `url("${await asData(background)}")`
}

function moveContent({ scrollTop, scrollLeft, firstElementChild }: HTMLElement, first: HTMLElement): void {
  const { marginTop, marginLeft } = getComputedStyle(firstElementChild!)
  first.style.marginTop = `${parseFloat(marginTop) - scrollTop}px`
  first.style.marginLeft = `${parseFloat(marginLeft) - scrollLeft}px`
}

function isOnScreen(element: Element): boolean {
  const { top, bottom } = element.getBoundingClientRect()
  return bottom > 0 && top < innerHeight
}

function standIn(copy: HTMLElement, picture: string): void {
  const image = document.createElement('img')
  for (const { name, value } of copy.attributes) image.setAttribute(name, value)
  image.src = picture
  copy.replaceWith(image)
}

const NOTHING = 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA='

async function asData(address: string): Promise<string> {
  if (!address) return NOTHING
  try {
    const file = await (await fetch(address)).blob()
    return await new Promise((resolve, reject) => {
      const reader = new FileReader()
      reader.onload = () => resolve(reader.result as string)
      reader.onerror = reject
      reader.readAsDataURL(file)
    })
  } catch {
    return NOTHING
  }
}
