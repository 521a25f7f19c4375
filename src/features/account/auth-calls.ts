import { requestOf } from '@/api/calls'
import { apiRequest } from '@/api/request'
import type { Call } from '@/base/calls'
import { lookUpAccount, type PhoneNumber } from '@/model/sign-in/calls'

/** For people who are not signed in, or who must show once more who they are: the calls of `model/sign-in`. */
export function sendForSignIn<Fields, Answer>(
  call: Call<Fields, Answer>,
  fields: NoInfer<Fields>,
  timeout = 30_000,
): Promise<Answer> {
  return apiRequest(requestOf<Fields, Answer>(call, fields, { timeout }))
}

/** Whether the number has an account, and how that is entered. */
export function lookUpNumber(number: PhoneNumber) {
  return sendForSignIn(lookUpAccount, number, 12_000)
}
