import type { FileChooser, Locator, Page } from 'playwright-core'
import sharp from 'sharp'

/** Taps what asks for files, and chooses these from the album. */
export async function pickFiles(page: Page, opener: Locator, files: Parameters<FileChooser['setFiles']>[0]) {
  await opener.tap()
  const chooser = page.waitForEvent('filechooser')
  await page
    .getByRole('button', { name: /^(从相册选择|Choose from album)$/ })
    .last()
    .tap()
  await (await chooser).setFiles(files)
}

/** One plain picture in each of these colours. */
export async function pickPictures(page: Page, opener: Locator, colors: readonly string[]): Promise<void> {
  const files = colors.map(async background => ({
    name: `${background}.png`,
    mimeType: 'image/png',
    buffer: await sharp({ create: { width: 900, height: 600, channels: 3, background } })
      .png()
      .toBuffer(),
  }))
  await pickFiles(page, opener, await Promise.all(files))
}
