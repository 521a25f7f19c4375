import { spawn } from 'node:child_process'

/**
 * Runs a program to its end and keeps what it prints.
 * @param {string} command
 * @param {readonly string[]} args
 * @param {Record<string, string>} [env] settings on top of the present ones
 * @returns {Promise<{ ok: boolean, output: string }>}
 */
export function run(command, args, env) {
  return new Promise(resolve => {
    // On Windows npm and npx are scripts, which only a shell starts, by one line.
    const shell = process.platform === 'win32' && command !== process.execPath
    const [program, ownArgs] = shell ? [[command, ...args].join(' '), []] : [command, args]
    const child = spawn(program, ownArgs, { env: { ...process.env, ...env }, stdio: ['ignore', 'pipe', 'pipe'], shell })
    let output = ''
    const keep = (/** @type {string} */ text) => void (output += text)
    child.stdout.setEncoding('utf8').on('data', keep)
    child.stderr.setEncoding('utf8').on('data', keep)
    child.on('error', error => resolve({ ok: false, output: error.message }))
    child.on('close', code => resolve({ ok: code === 0, output }))
  })
}

/** A fault that a person can mend: its message says all, so no stack is shown. */
export class PlainError extends Error {}
