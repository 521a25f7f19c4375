import { goBack, switchTab } from '@/phone/pages'

/** A page that was opened by a link has none to go back to. */
export function backOrToMineTab(): void {
  void goBack({ atFirstPage: () => switchTab('/pages/mine/mine') })
}
