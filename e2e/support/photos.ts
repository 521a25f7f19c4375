import type { Locator, Page } from 'playwright-core'
import sharp from 'sharp'

/** Taps the opener and takes a photo of one colour from the album. */
export async function pickPhoto(page: Page, opener: Locator, background: string): Promise<void> {
  const buffer = await sharp({ create: { width: 900, height: 600, channels: 3, background } })
    .png()
    .toBuffer()
  await opener.tap()
  const chooser = page.waitForEvent('filechooser')
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /相册|album/i })
    .tap()
  await (await chooser).setFiles({ name: 'photo.png', mimeType: 'image/png', buffer })
}

export async function mainColourOf(picture: Locator): Promise<string> {
  const { r, b } = (await sharp(await picture.screenshot()).stats()).dominant
  return r > b + 100 ? 'red' : b > r + 100 ? 'blue' : 'neither'
}
