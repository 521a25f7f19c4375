import { readPage } from '../pages'
import type { Routes } from '../services'

/** What people agree to when they sign in. */
const routes: Routes = app => {
  for (const name of ['terms', 'privacy']) {
    app.get(`/${name}`, async (_request, reply) => reply.type('text/html').send(await readPage(`${name}.html`)))
  }
}

export default routes
