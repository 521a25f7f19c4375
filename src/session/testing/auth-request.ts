/** Requests for unit tests: `vi.mock('@/session/auth-request', () => import('@/session/testing/auth-request'))`. */
import { vi } from 'vitest'
import { requestOf } from '@/api/calls'
import type { ApiRequest } from '@/api/request'

/** Gets what the app sends either way. A test says what it answers. */
const answer = vi.fn<(request: ApiRequest) => Promise<unknown>>()

export { answer as authApiRequest }
export const send = (...call: Parameters<typeof requestOf>) => answer(requestOf(...call))
