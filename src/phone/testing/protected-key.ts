/** The secret of a phone that every test knows: `vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))`. */
export const protectedKey = () => new Uint8Array(32).fill(7)
