import { openToAnyone } from '../core/access'
import { readPage } from '../core/web/pages'
import type { Routes } from '../core/services'

/** What people agree to when they sign in. */
const routes: Routes = app => {
  for (const name of ['terms', 'privacy']) {
    app.get(`/${name}`, openToAnyone, async (_request, reply) =>
      reply.type('text/html').send(await readPage(`app/${name}.html`)),
    )
  }
}

export default routes
