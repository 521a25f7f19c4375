/** The phone's top bar of the front page. Pages with a bar of their own keep the title for the browser's tab. */
import { topPage } from './stack'

export function setNavTitle(title: string | (() => string)): void {
  const page = topPage()
  if (page) page.look.title = title
}
