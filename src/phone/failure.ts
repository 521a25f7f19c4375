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
