import type { Locator, Page } from 'playwright-core'
import sharp from 'sharp'

/** Taps the opener and takes a photo of each colour from the album. */
export async function pickPhoto(page: Page, opener: Locator, ...colours: string[]): Promise<void> {
  const photos = await Promise.all(
    colours.map(async background => {
      const photo = sharp({ create: { width: 900, height: 600, channels: 3, background } })
      return { name: 'photo.png', mimeType: 'image/png', buffer: await photo.png().toBuffer() }
    }),
  )
  await opener.tap()
  const album = page.getByRole('dialog').getByRole('button', { name: /相册|album/i })
  const chooser = page.waitForEvent('filechooser')
  await album.tap()
  await (await chooser).setFiles(photos)
}

export async function mainColourOf(picture: Locator): Promise<string> {
  const { r, b } = (await sharp(await picture.screenshot()).stats()).dominant
  return r > b + 100 ? 'red' : b > r + 100 ? 'blue' : 'neither'
}
