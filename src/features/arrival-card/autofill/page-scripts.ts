/**
 * What runs inside the official page. Each function travels there as its own source text, so it may use nothing of
 * this file or of the app. None of them touches the captcha or submits the form.
 */
import type { MdacAutofillPayload } from './payload'

interface PageLibrary {
  fn?: Record<string, unknown>
  get?: (url: string, done: (html: string) => void, type: 'html') => { fail(handle: () => void): void }
}

type OfficialPage = typeof globalThis & {
  jQuery?: PageLibrary
  $?: PageLibrary
  DataTable?: unknown
  __mdacAutofillDone?: boolean
  /** Set while a run is under way. */
  __mdacAutofillBeganAt?: number
}

/** The page's own scripts fail in a web view for want of two plug-ins. */
function addMissingPlugins(page: OfficialPage): void {
  const plugins = (page.jQuery ?? page.$)?.fn
  if (!plugins) return
  if (typeof plugins.cubeportfolio !== 'function') {
    plugins.cubeportfolio = function (this: unknown) {
      return this
    }
  }
  if (typeof plugins.dataTable !== 'function') {
    const table: Record<string, unknown> = { rows: () => ({ count: () => 0 }) }
    for (const method of ['destroy', 'columns', 'draw', 'clear']) table[method] = () => table
    plugins.dataTable = plugins.DataTable = page.DataTable = Object.assign(() => table, { ext: {} })
  }
  const dataTable = plugins.dataTable as { defaults?: object }
  dataTable.defaults ??= {}
  page.DataTable ??= dataTable
}

/** "" while the form isn't filled; "rest" when the city is left to the person. */
function howFilled(page: OfficialPage): string {
  const city = page.document.getElementById('accommodationCity') as HTMLSelectElement | null
  return !page.__mdacAutofillDone ? '' : city && !city.value.trim() ? 'rest' : 'all'
}

/** Sending the form hides it, or leads to another page. */
function isFormShown(page: OfficialPage): boolean {
  const input = page.document.getElementById('name') ?? page.document.getElementById('passNo')
  return input !== null && input.getClientRects().length > 0
}

async function fillForm(page: OfficialPage, origin: string, card: MdacAutofillPayload): Promise<void> {
  type Id = keyof MdacAutofillPayload
  // What stands there by then may be a person's correction.
  const isRepeated = page.__mdacAutofillBeganAt !== undefined
  const find = (id: Id) => page.document.getElementById(id) as HTMLSelectElement | null
  const wait = (ms: number) => new Promise(resolve => page.setTimeout(resolve, ms))
  const announce = (element: Element, type: string) => element.dispatchEvent(new page.Event(type, { bubbles: true }))
  const textOf = (option: HTMLOptionElement) => option.text.trim().toUpperCase()
  const overlap = (text: string, wanted: string) => text !== '' && (text.includes(wanted) || wanted.includes(text))

  function setInputs(...ids: Id[]): void {
    for (const id of ids) {
      const input = find(id)
      if (!input || (isRepeated && input.value)) continue
      input.value = card[id]
      announce(input, 'input')
      announce(input, 'change')
    }
  }

  function choose(id: Id, fits: (option: HTMLOptionElement) => boolean): boolean {
    const list = find(id)
    const index = list ? Array.from(list.options).findIndex(fits) : -1
    if (!list || index < 0) return false
    if (isRepeated && list.value.trim()) return true
    list.selectedIndex = index
    announce(list, 'change')
    return true
  }

  function setSelect(id: Id, value = card[id]): boolean {
    const wanted = value.toUpperCase()
    const isSimilar = (option: HTMLOptionElement) =>
      option.value.toUpperCase() === wanted || overlap(textOf(option), wanted)
    return choose(id, option => option.value === value) || (value !== '' && choose(id, isSimilar))
  }

  /** Several countries share a dial code. */
  function setRegionSelect(): void {
    const name = card.regionNameEn
    const isCountry = (option: HTMLOptionElement) =>
      option.value === card.region &&
      (textOf(option).includes(name) ||
        name.includes(
          textOf(option)
            .replace(/[^A-Z ]/g, '')
            .trim(),
        ))
    if (!(card.region && name && choose('region', isCountry))) setSelect('region')
  }

  async function loadOptions(id: Id, query: string, code: string): Promise<boolean> {
    const list = find(id)
    if (!list || !code || (isRepeated && list.value.trim())) return false
    const url = `/mdac/register?${query}=${encodeURIComponent(code)}`
    const html = await new Promise<string>((resolve, reject) => {
      if (page.jQuery?.get) page.jQuery.get(url, resolve, 'html').fail(reject)
      else page.fetch(url, { credentials: 'include' }).then(answer => resolve(answer.text()), reject)
    }).catch(() => '')
    const isLoaded = html.includes('<option')
    if (isLoaded) list.innerHTML = html
    return isLoaded
  }

  /** A city that the official list lacks, and all cities of another state, are for the person to choose. */
  async function fillCity(): Promise<void> {
    const names = [card.accommodationCityCode, card.accommodationCity].filter(Boolean)
    const state = find('accommodationState')?.value
    for (let attempt = 0; attempt < 10; attempt++) {
      const isLoaded = await loadOptions('accommodationCity', 'retrieveRefCity&state', card.accommodationState)
      await wait(attempt === 0 ? 300 : 450)
      if (find('accommodationState')?.value !== state) return
      if (names.some(name => setSelect('accommodationCity', name)) || find('accommodationCity')?.value.trim()) return
      if (isLoaded) return
      setSelect('accommodationState')
      await wait(350)
    }
  }

  // A second run beside the first would overwrite what the person corrects by hand.
  const isUnderWay = Date.now() - (page.__mdacAutofillBeganAt ?? 0) < 20_000
  const isThere = page.document.readyState !== 'loading' && (find('name') ?? find('passNo')) !== null
  if (page.location.origin !== origin || isUnderWay || !isThere) return
  page.__mdacAutofillBeganAt = Date.now()
  try {
    setInputs('name', 'passNo')
    setSelect('nationality')
    await wait(300)
    await loadOptions('region', 'retrieveCountryPhoneCode&ctryCd', card.nationality)
    await wait(400)
    setRegionSelect()
    setInputs('dob')
    setSelect('pob')
    setSelect('sex')
    setInputs('passExpDte', 'email', 'confirmEmail', 'mobile', 'arrDt', 'depDt', 'vesselNm')
    setSelect('trvlMode')
    setSelect('embark')
    setSelect('accommodationStay')
    setInputs('accommodationAddress1', 'accommodationAddress2')
    setSelect('accommodationState')
    await wait(350)
    await fillCity()
    if (!find('accommodationPostcode')?.value) setInputs('accommodationPostcode')
    page.__mdacAutofillDone = true
  } catch {
    // The next run tries again.
  } finally {
    page.__mdacAutofillBeganAt = 0
  }
}

export const COMPAT_SCRIPT = `try { (${addMissingPlugins})(window) } catch {}`

export const DONE_PROBE = `(${howFilled})(window)`

export const FORM_PROBE = `(${isFormShown})(window)`

/** Starts a run and doesn't wait for it. It does nothing in a page of another origin, or in one that is filled. */
export function buildFillScript(origin: string, card: MdacAutofillPayload): string {
  return `void (${DONE_PROBE} || (${fillForm})(window, ${JSON.stringify(origin)}, ${JSON.stringify(card)}))`
}
