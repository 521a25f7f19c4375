/**
 * Starts the server with the settings of the environment; README.md lists them.
 * With "--dev" it delivers the app from its sources.
 */
import { demoAccounts, demoPassword } from './demo/accounts'
import { startServer } from './start'

const { PORT, HOST, TARNWELL_DATA, TARNWELL_APP, TARNWELL_DEVELOPMENT, TARNWELL_ACCESS_MINUTES } = process.env

try {
  const { url, close, development } = await startServer({
    port: Number(PORT || 5173),
    host: HOST || undefined,
    dataDir: TARNWELL_DATA || 'data',
    appDir: TARNWELL_APP || 'dist',
    dev: process.argv.includes('--dev'),
    development: TARNWELL_DEVELOPMENT ? TARNWELL_DEVELOPMENT === 'on' : undefined,
    accessMinutes: Number(TARNWELL_ACCESS_MINUTES) || undefined,
  })
  console.log(`\n  Tarnwell is at ${url}`)
  if (development) console.log(`\n  Codes and pushes: ${url}/dev/outbox\n\n${accountLines()}`)
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void close())
} catch (error) {
  const isTaken = (error as NodeJS.ErrnoException).code === 'EADDRINUSE'
  console.error(isTaken ? `Port ${PORT || 5173} is in use. Choose another one: PORT=5174 npm start` : error)
  process.exitCode = 1
}

function accountLines(): string {
  const lines = Object.entries(demoAccounts).map(([kind, { phone }]) => `    ${kind.padEnd(16)} ${phone}`)
  return `  Demo accounts, all with the password ${demoPassword}\n${lines.join('\n')}\n`
}
