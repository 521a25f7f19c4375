/**
 * What a phone service rejects with. Callers match the text of `errMsg` ("timeout", "cancel", "auth denied"),
 * so these texts stay as they are.
 */
export class PhoneFailure extends Error {
  readonly errMsg: string
  readonly code: string | number | undefined

  constructor(errMsg: string, code?: string | number) {
    super(errMsg)
    this.name = 'PhoneFailure'
    this.errMsg = errMsg
    this.code = code
  }
}

/** What a navigation rejects with when the code of its page can't be loaded. */
export class PageNotLoaded extends PhoneFailure {}

/** Hears of every rejection that nobody has caught. `handle` returns true when it has dealt with it. */
export function onUnhandledFailure(handle: (error: unknown) => boolean): void {
  window.addEventListener('unhandledrejection', event => {
    if (handle(event.reason)) event.preventDefault()
  })
}
