/** Tells people from programs, before a text message is sent: somebody has to move a boat to its place in a picture. */
import { randomInt, randomUUID } from 'node:crypto'
import { defineCollection, type Documents } from '../core/documents'
import { readJwt, signJwt } from '../core/jwt'
import { isFirstUse } from '../core/limits'
import { ApiProblem } from '../core/problem'
import { secretFor } from '../core/secrets'
import { drawBay } from './captcha-picture'

const PUZZLE_MS = 30 * 60_000
const PASS_MS = 5 * 60_000
/** How far off the boat may be, in the 100 steps of its way. */
const TOLERANCE = 3
const WRONG_TRIES = 3

interface Puzzle {
  /** By which the page names the puzzle. */
  ticket: string
  /** Where the boat belongs, from 0 to 100. It never leaves the server but in the picture. */
  place: number
  wrongTries: number
  expiresAt: number
}

export const Puzzles = defineCollection<Puzzle>('captcha-puzzles', ['ticket', 'expiresAt'])

export async function newPuzzle(db: Documents): Promise<{ ticket: string; picture: string }> {
  const place = randomInt(20, 96)
  const picture = await drawBay(place)
  const puzzles = db.collection(Puzzles)
  puzzles.delete({ expiresAt: { lte: Date.now() } })
  const { ticket } = puzzles.insert({
    ticket: randomUUID(),
    place,
    wrongTries: 0,
    expiresAt: Date.now() + PUZZLE_MS,
  })
  return { ticket, picture }
}

/** The pass for a right answer. After a few wrong ones the puzzle is over. */
export function solvePuzzle(db: Documents, ticket: string, position: number): string {
  const puzzles = db.collection(Puzzles)
  const puzzle = puzzles.first({ ticket, expiresAt: { gt: Date.now() } })
  if (!puzzle) throw puzzleIsOver
  if (Math.abs(puzzle.place - position) <= TOLERANCE) {
    puzzles.delete({ id: puzzle.id })
    return newCaptchaPass(db)
  }
  puzzles.update(puzzle.id, each => each.wrongTries++)
  if (puzzle.wrongTries + 1 < WRONG_TRIES) {
    throw new ApiProblem(400, 'NOT_SOLVED', ['验证未通过', 'The check did not pass'])
  }
  puzzles.delete({ id: puzzle.id })
  throw puzzleIsOver
}

const puzzleIsOver = new ApiProblem(410, 'PUZZLE_OVER', ['请重新验证', 'Please start the check again'])

/** What `spendCaptchaPass` accepts once. */
export function newCaptchaPass(db: Documents): string {
  const exp = Math.ceil((Date.now() + PASS_MS) / 1000)
  return signJwt({ kind: 'pass', id: randomUUID(), exp }, secretFor('captcha', db))
}

export function spendCaptchaPass(db: Documents, pass: string): void {
  const claims = readJwt(pass, secretFor('captcha', db))
  const isLive = claims?.kind === 'pass' && Number(claims.exp) * 1000 > Date.now()
  if (isLive && isFirstUse(db, String(claims.id), PASS_MS)) return
  throw new ApiProblem(400, 'CAPTCHA_REQUIRED', ['请先完成安全验证', 'Please complete the security check first'])
}
