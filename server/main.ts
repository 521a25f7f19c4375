/**
 * Starts the server with the settings of the environment; README.md lists them.
 * With "--dev" it delivers the app from its sources.
 */
import { makeFirstAdmin } from './account/first-admin'
import { accountPhoneOf } from './account/phone-numbers'
import { Users } from './account/records'
import { demoAccounts, demoPassword } from './demo/accounts'
import { checkData, DataFault, describeClosedData, keepBackup } from './core/data-care'
import { DataInUse } from './core/documents'
import { ApiProblem } from './core/problem'
import { startServer, type RunningServer } from './start'

const {
  HOST,
  TARNWELL_DATA,
  TARNWELL_APP,
  TARNWELL_DEVELOPMENT,
  TARNWELL_ADMIN,
  TARNWELL_ACCESS_MINUTES,
  TARNWELL_PROXIES,
  TARNWELL_RATE_SOURCE,
} = process.env
const port = Number(process.env.PORT || 5173)
const dataDir = TARNWELL_DATA || 'data'
const report = (fault: string) => console.error(`[server] ${fault}`)

try {
  const adminPhone = TARNWELL_ADMIN && accountPhoneOf({ phone: TARNWELL_ADMIN.trim() })
  await checkData(dataDir, report)
  const server = await startServer({
    port,
    host: HOST || undefined,
    dataDir,
    appDir: TARNWELL_APP || 'dist',
    dev: process.argv.includes('--dev'),
    development: TARNWELL_DEVELOPMENT ? TARNWELL_DEVELOPMENT === 'on' : undefined,
    isForFamilies: TARNWELL_DEVELOPMENT === 'off',
    accessMinutes: Number(TARNWELL_ACCESS_MINUTES) || undefined,
    rateSource: TARNWELL_RATE_SOURCE,
    trustedProxies: TARNWELL_PROXIES?.split(',').map(proxy => proxy.trim()),
  })
  keepBackup(dataDir, report)
  server.services.media.forgetStoredPlaces().catch(error => report(`Stored photos still name places: ${error}`))
  console.log(greeting(server))
  if (adminPhone) {
    const password = makeFirstAdmin(server.services, adminPhone)
    const outcome = password
      ? `administers it. First password: ${password}`
      : 'has or had an account already, and nothing is changed about it.'
    console.log(`  ${adminPhone} ${outcome}\n`)
  }
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void server.close())
} catch (error) {
  console.error(wordsFor(error))
  process.exit(1)
}

/** The error itself when its message alone would not do. */
function wordsFor(error: unknown): unknown {
  const { code = '', message } = error as NodeJS.ErrnoException
  if (code === 'EADDRINUSE') return `Port ${port} is in use. Choose another one: PORT=${port + 1} npm start`
  if (error instanceof ApiProblem) return `TARNWELL_ADMIN: ${message}, such as 13912345678 or +60123456789`
  if (code.startsWith('SQLITE_')) return describeClosedData(dataDir, `${code}: ${message}`)
  return error instanceof DataFault || error instanceof DataInUse ? message : error
}

function greeting({ url, development, services }: RunningServer): string {
  const address = `\n  Tarnwell is at ${url}\n`
  if (!development) {
    return `${address}
  Other machines may reach it, so "/dev/" and the demo accounts are closed.
  TARNWELL_DEVELOPMENT=on opens them.
`
  }
  const users = services.db.collection(Users)
  const accounts = Object.entries(demoAccounts)
    .filter(([, { phone }]) => users.first({ phone }))
    .map(([kind, { phone }]) => `    ${kind.padEnd(16)} ${phone}`)
  return `${address}
  Codes and pushes: ${url}/dev/outbox

  Demo accounts, all with the password ${demoPassword}
${accounts.join('\n') || '    none, since these data are for families'}

  To run it for others, see server/README.md: all this has to be closed.
`
}
