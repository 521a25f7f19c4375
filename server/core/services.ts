import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import type { FastifyInstance } from 'fastify'
import { AccountDeletion } from '../account/account-deletion'
import { MediaStore } from '../media/media'
import { Notices } from '../notices/notices'
import { Outbox } from '../notices/outbox'
import { SessionKeeper } from '../sign-in/sessions'
import type { Development } from './web/development'
import { databaseFile } from './data-care'
import { Documents } from './documents'
import { Expiry } from './expiry'
import { SocketHub } from './web/sockets'

/** What every route can use. */
export interface Services {
  readonly db: Documents
  readonly sessions: SessionKeeper
  readonly deletion: AccountDeletion
  readonly expiry: Expiry
  readonly media: MediaStore
  readonly sockets: SocketHub
  readonly outbox: Outbox
  readonly notices: Notices
  /** Ask `isDevelopmentCall` whether it holds for a caller. */
  readonly development: Development
  /** Their word counts for who calls and whether by https: addresses, or networks such as "10.0.0.0/8". */
  readonly trustedProxies: readonly string[]
  /** Where the exchange rate comes from; "" for the stand-in. */
  readonly rateSource: string
}

/** The default export of a "routes.ts" or "…-routes.ts". */
export type Routes = (app: FastifyInstance, services: Services) => void

/** The default export of a file in "demo/": fills its part of a database, once. */
export type DemoContent = (services: Services) => void

export interface ServiceOptions {
  /** The folder of the database and the media, made when it is missing. */
  readonly dataDir: string
  readonly development: Development
  /** Prints text messages and pushes; by default true. */
  readonly log?: boolean
  /** How long an access token lasts; by default two hours. */
  readonly accessMinutes?: number
  /** Whether people hear of sign-ins on other phones; by default true. Journeys that share accounts do without. */
  readonly signInAlerts?: boolean
  /** Proxies on other machines. One on this machine is always trusted. */
  readonly trustedProxies?: readonly string[]
  /** An address that answers as `travel/exchange-rate.ts` reads it. */
  readonly rateSource?: string
}

export function openServices({
  dataDir,
  development,
  log = true,
  accessMinutes = 120,
  signInAlerts = true,
  trustedProxies = [],
  rateSource = '',
}: ServiceOptions): Services {
  // Passports and chats lie there: not for other users of this machine.
  mkdirSync(dataDir, { recursive: true, mode: 0o700 })
  const db = new Documents(databaseFile(dataDir))
  const sockets = new SocketHub()
  const sessions = new SessionKeeper(db, sockets, accessMinutes * 60_000)
  const outbox = new Outbox(sockets, line => log && console.log(line), Boolean(development))
  const media = new MediaStore(join(dataDir, 'media'), db)
  return {
    db,
    sockets,
    sessions,
    deletion: new AccountDeletion(db, sessions, media),
    expiry: new Expiry(),
    media,
    outbox,
    notices: new Notices(db, sessions, outbox, signInAlerts),
    development,
    trustedProxies: ['loopback', ...trustedProxies],
    rateSource,
  }
}
