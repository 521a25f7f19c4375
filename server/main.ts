/**
 * Starts the server with the settings of the environment; README.md lists them.
 * With "--dev" it delivers the app from its sources.
 */
import { demoAccounts, demoPassword } from './demo/accounts'
import { startServer, type RunningServer } from './start'

const { HOST, TARNWELL_DATA, TARNWELL_APP, TARNWELL_DEVELOPMENT, TARNWELL_ACCESS_MINUTES } = process.env
const port = Number(process.env.PORT || 5173)

try {
  const server = await startServer({
    port,
    host: HOST || undefined,
    dataDir: TARNWELL_DATA || 'data',
    appDir: TARNWELL_APP || 'dist',
    dev: process.argv.includes('--dev'),
    development: TARNWELL_DEVELOPMENT ? TARNWELL_DEVELOPMENT === 'on' : undefined,
    accessMinutes: Number(TARNWELL_ACCESS_MINUTES) || undefined,
  })
  console.log(greeting(server))
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void server.close())
} catch (error) {
  const isTaken = (error as NodeJS.ErrnoException).code === 'EADDRINUSE'
  console.error(isTaken ? `Port ${port} is in use. Choose another one: PORT=${port + 1} npm start` : error)
  process.exit(1)
}

function greeting({ url, development }: RunningServer): string {
  const address = `\n  Tarnwell is at ${url}\n`
  if (!development) {
    return `${address}
  Other machines may reach it, so "/dev/" and the demo accounts are closed.
  TARNWELL_DEVELOPMENT=on opens them.
`
  }
  const accounts = Object.entries(demoAccounts).map(([kind, { phone }]) => `    ${kind.padEnd(16)} ${phone}`)
  return `${address}
  Codes and pushes: ${url}/dev/outbox

  Demo accounts, all with the password ${demoPassword}
${accounts.join('\n')}
`
}
