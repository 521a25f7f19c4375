/**
 * What phones ask a server for. Each subject lists its calls in `src/model/<subject>/calls.ts`, which phone and server share:
 * a field that only one of them renames doesn't compile.
 *
 *     export const setRole = call<{ uid: number; role: Role }, UserRowAnswer>('PATCH', '/admin/users/:uid/role')
 *
 * A phone sends it by `send(setRole, { uid, role })`, the server answers by `on(app, setRole, async request => …)`.
 */
export interface Call<Fields, Answer> {
  readonly method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  /** Fields that it names, as in "/users/:uid", are sent in it, the others in the query of a GET, else in the body. */
  readonly path: string
  /** Only for the compiler. */
  readonly types?: (fields: Fields) => Answer
}

export type NoFields = Readonly<Record<never, never>>

export function call<Fields extends object = NoFields, Answer = unknown>(
  method: Call<Fields, Answer>['method'],
  path: string,
): Call<Fields, Answer> {
  return { method, path }
}

declare const fields: unique symbol

/** What came with a call that sends these fields. Nobody vouches for it, so that it has to be read by `readInput`. */
export interface Sent<Fields> {
  readonly [fields]: Fields
}
