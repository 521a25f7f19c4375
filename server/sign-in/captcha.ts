/** Tells people from programs, before a text message is sent: somebody has to move a piece to its place. */
import { randomInt, randomUUID } from 'node:crypto'
import type { Documents } from '../core/documents'
import { readJwt, signJwt } from '../core/jwt'
import { isFirstUse } from '../core/limits'
import { ApiProblem } from '../core/problem'
import { secretFor } from '../core/secrets'

const PUZZLE_MS = 30 * 60_000
const PASS_MS = 5 * 60_000
/** How far off the piece may be, in the 100 steps of its way. */
const TOLERANCE = 4

interface Puzzle {
  /** Comes back with the answer. */
  readonly ticket: string
  /** Where the piece belongs, from 0 to 100. */
  readonly place: number
  readonly tolerance: number
}

export function newPuzzle(db: Documents): Puzzle {
  const place = randomInt(45, 96)
  return { ticket: sign(db, 'puzzle', PUZZLE_MS, { place }), place, tolerance: TOLERANCE }
}

/** The pass for a right answer, else null. */
export function solvePuzzle(db: Documents, ticket: string, position: number): string | null {
  const puzzle = readTicket(db, 'puzzle', ticket)
  if (!puzzle || Math.abs(Number(puzzle.place) - position) > TOLERANCE) return null
  return isFirstUse(db, String(puzzle.id), PUZZLE_MS) ? newCaptchaPass(db) : null
}

/** What `useCaptchaPass` accepts once. */
export function newCaptchaPass(db: Documents): string {
  return sign(db, 'pass', PASS_MS)
}

export function useCaptchaPass(db: Documents, pass: string): void {
  const claims = readTicket(db, 'pass', pass)
  if (claims && isFirstUse(db, String(claims.id), PASS_MS)) return
  throw new ApiProblem(400, 'CAPTCHA_REQUIRED', ['请先完成安全验证', 'Please complete the security check first'])
}

function sign(db: Documents, kind: 'puzzle' | 'pass', lifeMs: number, claims = {}): string {
  const exp = Math.ceil((Date.now() + lifeMs) / 1000)
  return signJwt({ ...claims, kind, id: randomUUID(), exp }, secretFor('captcha', db))
}

function readTicket(db: Documents, kind: 'puzzle' | 'pass', ticket: string) {
  const claims = readJwt(ticket, secretFor('captcha', db))
  return claims?.kind === kind && Number(claims.exp) * 1000 > Date.now() ? claims : null
}
