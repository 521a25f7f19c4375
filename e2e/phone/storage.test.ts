/*
 * Checks that what a phone stores survives reloads, restarts, a full or picky database, lost
 * network and a new build of the app. Several tests replace IndexedDB's put inside the page to
 * force a failure, and others compare the page cache with what the server delivers. The sound
 * tests go through the file chooser, keep a generated WAV file, open it and read the player's
 * duration and position back. Before the network is cut or the build is exchanged, appIsKept has
 * to have finished, since the next start lives from that cache.
 */
import { cp, readdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, inject, test } from 'vitest'
import { build } from '../../tools/build.mjs'
import { frontPage, openPhone, restartPhone, setOnline, startOwnServer } from '../support/harness'
import { readStored } from '../support/sessions'

const path = '/#/dev/files'

test('30 MB that are stored right before a reload are there after it', async () => {
  const page = await openPhone({ path, keepsApp: true })
  await page.getByText('Write and reload').tap()
  await page.getByText('30 / 30 MB').waitFor({ timeout: 30_000 })
  // Seeing the 30 MB on the screen is not enough. The restart waits until at least one row has
  // been packed, so that reading such rows back is tested too.
  await expect.poll(() => page.evaluate(countPacked), { interval: 500, timeout: 20_000 }).toBeGreaterThan(0)
  const next = await restartPhone(page, path)
  await next.getByText('30 / 30 MB').waitFor()
})

test('a page that the browser had put aside goes on storing', async () => {
  const page = await openPhone({ path: '/#/dev/stand-ins' })
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  // The clicks and both events run in one go inside the page. A missing label makes the lookup
  // undefined, and the click then fails the test.
  await page.evaluate(async () => {
    const choose = async (sensor: string) => {
      const choices = [
        ...document.querySelectorAll<HTMLElement>(
          '.page:not([class*=covered]) button, .page:not([class*=covered]) label',
        ),
      ]
      choices.find(({ textContent }) => textContent?.trim() === sensor)!.click()
      // Gives the page a turn to handle the click before the next step looks for its buttons.
      await new Promise(resolve => setTimeout(resolve))
    }
    await choose('面容')
    dispatchEvent(new Event('pagehide'))
    dispatchEvent(new Event('pageshow'))
    await choose('没有')
  })
  await expect.poll(() => readStored(page, 'simulated_phone')).toMatchObject({ biometric: 'none' })
  const next = await restartPhone(page, '/#/dev/stand-ins')
  await next.getByRole('button', { name: '验证', exact: true }).tap()
  await next.locator('output', { hasText: 'UNSUPPORTED' }).waitFor()
})

test('the person is told when the store is full', async () => {
  const page = await openPhone()
  // In one step, since a write of the app's own would bring the dialog up over the button.
  await frontPage(page)
    .getByRole('button', { name: '英文' })
    .evaluate((language: HTMLElement) => {
      // Replaced on the prototype, so every object store of this page fails from here on,
      // whichever one the language is written to.
      IDBObjectStore.prototype.put = () => {
        throw new DOMException('full', 'QuotaExceededError')
      }
      language.click()
    })
  await page.getByText(/Storage is full|本机存储已满/).waitFor()
})

test('a browser that refuses Blobs in its database still keeps files', async () => {
  const page = await openPhone({ path })
  await page.evaluate(() => {
    // Rows without a Blob still reach the real put, called with the store it was meant for. The
    // app can therefore keep the file only by writing its data in another form.
    IDBObjectStore.prototype.put = new Proxy(IDBObjectStore.prototype.put, {
      apply(put, store, [row]) {
        if (row.data instanceof Blob) throw new DOMException('no Blobs', 'UnknownError')
        return put.call(store, row)
      },
    })
  })
  await keepAndOpenSound(page)
  expect(await seek(page, 15)).toEqual([20, 15])
})

test('a sound plays from its path and can be sought, also without network', async () => {
  const page = await openPhone({
    path,
    keepsApp: true,
    expectErrors: [/Not allowed to load local/, /ERR_INTERNET_DISCONNECTED/],
  })
  await keepAndOpenSound(page)
  expect(await seek(page, 15)).toEqual([20, 15])
  await page.locator('audio').evaluate((player: HTMLAudioElement) => {
    // getAttribute gives the path as it was written, where player.src would give a full address.
    // The browser refuses the file address, which is why that error is expected above, and the
    // sound has to play all the same.
    player.src = `file://${player.getAttribute('src')}`
  })
  expect(await seek(page, 10)).toEqual([20, 10])

  await appIsKept(page)
  await setOnline(page, false)
  const next = await restartPhone(page, path)
  await next.getByText(/^_doc\/saved\//).tap()
  expect(await seek(next, 5)).toEqual([20, 5])
})

test('a new build is taken at the next start, and the running one can still load its pages', async () => {
  const appDir = join(inject('runDir'), 'updated')
  // A copy is served because this folder gets deleted and rebuilt below, while the run's own app
  // has to stay as it is.
  await cp(join(inject('runDir'), 'app'), appDir, { recursive: true })
  const server = await startOwnServer({ appDir })
  const first = await openPhone({ server, keepsApp: true })
  await appIsKept(first)

  await rm(appDir, { recursive: true })
  await build(appDir, { devPages: false })
  // Makes sure that the new build really lacks these pages. Otherwise the steps below could not
  // tell the two builds apart.
  expect(await readdir(join(appDir, 'assets'))).not.toContainEqual(expect.stringMatching(/^(Files|LookBlocks)-/))

  const old = await restartPhone(first, '/#/dev/index')
  // The old build is running while the new one is put into the cache. Files is opened only after
  // that, when the server no longer has its code, so it must come from what the phone kept.
  await appIsKept(old)
  await old.getByText('Files').tap()
  await old.getByText('Write and reload').waitFor()

  const updated = await restartPhone(old, '/#/dev/files')
  expect(await frontPage(updated).getByText('Write and reload').count()).toBe(0)
})

async function keepAndOpenSound(page: Page): Promise<void> {
  // Awaited only after the tap: the listener has to be in place before the chooser opens, or the
  // event would be missed.
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('Add').tap()
  // The empty type leaves the name, with its upper-case ending, and the bytes themselves to tell
  // that this is a sound.
  await (await chooser).setFiles({ name: 'Voice 1.WAV', mimeType: '', buffer: silence(20) })
  await page.getByText('Keep').tap()
  await page.getByText(/^_doc\/saved\//).tap()
}

/** How many values rest as files. */
function countPacked(): Promise<number> {
  return new Promise(resolve => {
    const opening = indexedDB.open('tarnwell-storage')
    opening.onsuccess = () => {
      const rows = opening.result.transaction('rows').objectStore('rows').getAll()
      rows.onsuccess = () => resolve(rows.result.filter(row => 'packed' in row).length)
    }
  })
}

/** Waits until the phone could start without network what the server delivers now. */
async function appIsKept(page: Page): Promise<void> {
  // Fetched by the test process and not by the page, so the answer comes from the server and not
  // from the page's service worker.
  const delivered = await (await fetch(new URL('/', page.url()))).text()
  const kept = () => page.evaluate(async () => (await (await caches.open('tarnwell-app')).match('/'))?.text())
  // The phone downloads the whole app for that, while other journeys keep the machine busy.
  await expect.poll(kept, { timeout: 90_000 }).toBe(delivered)
}

/** Duration and position of the player after it went to `seconds`. */
function seek(page: Page, seconds: number): Promise<[number, number]> {
  return page.locator('audio').evaluate(async (player: HTMLAudioElement, to) => {
    // Metadata that is already there would not fire the event again, and waiting for it would
    // never end.
    if (player.readyState === 0) await new Promise(resolve => (player.onloadedmetadata = resolve))
    player.currentTime = to
    // Setting the handler after the position is early enough, because the event cannot fire before
    // this script yields.
    await new Promise(resolve => (player.onseeked = resolve))
    return [player.duration, player.currentTime]
  }, seconds)
}

/**
 * Builds a WAV file by hand: a 44-byte head, then one byte per sample, mono, at 8000 samples a
 * second. For 20 seconds that is 160000 bytes of data, a RIFF size of 160036 and 160044 bytes in
 * all.
 */
function silence(seconds: number): Buffer {
  const rate = 8000
  const head = Buffer.alloc(44)
  head.write('RIFF')
  head.writeUInt32LE(36 + seconds * rate, 4)
  head.write('WAVEfmt ', 8)
  head.writeUInt32LE(16, 16)
  head.writeUInt16LE(1, 20)
  head.writeUInt16LE(1, 22)
  head.writeUInt32LE(rate, 24)
  // Bytes per second equal samples per second here, since a sample is one byte on one channel.
  head.writeUInt32LE(rate, 28)
  head.writeUInt16LE(1, 32)
  head.writeUInt16LE(8, 34)
  head.write('data', 36)
  head.writeUInt32LE(seconds * rate, 40)
  // Eight-bit samples are unsigned, so silence lies at the middle value 128 and not at 0.
  return Buffer.concat([head, Buffer.alloc(seconds * rate, 128)])
}
