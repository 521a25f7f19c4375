/*
 * Serves the security check: its page, a new puzzle, and the exchange of a solved puzzle for the
 * `captchaVerifyParam`. The ticket handed in with the position ties the two steps together. No
 * route here needs a signed-in user.
 */
import { openSecurityCheck } from '@/model/sign-in/calls'
import { openToAnyone } from '../core/access'
import { on } from '../core/calls'
import { readInput, text, wholeNumber } from '../core/input'
import { readPage } from '../core/web/pages'
import type { Routes } from '../core/services'
import { newPuzzle, solvePuzzle } from './captcha'

const routes: Routes = (app, { db }) => {
  on(app, openSecurityCheck, openToAnyone, async (_request, reply) =>
    reply
      .type('text/html')
      .header('cache-control', 'no-cache')
      .send(await readPage('sign-in/captcha.html')),
  )

  app.post('/captcha/puzzle', openToAnyone, async () => newPuzzle(db))

  // `position` ends at 100, like the `place` by which drawBay sets the berth.
  app.post('/captcha/solve', openToAnyone, async ({ body }) => {
    const { ticket, position } = readInput(body, {
      ticket: text({ min: 1, max: 1000 }),
      position: wholeNumber({ max: 100 }),
    })
    return { captchaVerifyParam: solvePuzzle(db, ticket, position) }
  })
}

export default routes
