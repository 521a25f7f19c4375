/*
 * Answers with the signed-in user, in the form that sessionUserOf builds.
 */
import { requireUser } from '../access'
import { sessionUserOf } from '../records/users'
import type { Routes } from '../services'

const routes: Routes = (app, { db }) => {
  app.get('/user/me', async request => ({ user: sessionUserOf(db, requireUser(request)) }))
}

export default routes
