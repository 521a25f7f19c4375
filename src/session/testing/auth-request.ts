/** Requests for unit tests: `vi.mock('@/session/auth-request', () => import('@/session/testing/auth-request'))`. */
import { vi } from 'vitest'
import { requestOf } from '@/api/calls'
import type { ApiRequest } from '@/api/request'

/** Gets what the app sends either way. A test says what it answers. */
export const authApiRequest = vi.fn<(request: ApiRequest) => Promise<unknown>>()

export const send = (...call: Parameters<typeof requestOf>) => authApiRequest(requestOf(...call))
