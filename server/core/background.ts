/**
 * A thread for work that takes long: everybody else's answers don't wait for it.
 *
 *     const hashing = new Background<typeof import('./passwords')>(new URL('./passwords.ts', import.meta.url))
 *     await hashing.run(callerOf(request), 'hashPassword', password)
 *
 * One piece of work runs at a time. Those who wait take turns, first the addresses and then the accounts behind each, so
 * that whoever asks for much only makes themselves wait.
 */
import { Worker } from 'node:worker_threads'
import { ApiProblem } from './problem'

/** From the address to the account: whose turn it is. */
export type Caller = readonly string[]

type Functions<Module> = { readonly [Name in keyof Module]: (...input: never[]) => unknown }

interface Job {
  readonly name: PropertyKey
  readonly input: readonly unknown[]
  resolve(output: unknown): void
  reject(error: Error): void
}

/**
 * Real work takes a second, on a busy machine some more. What a caller has made up so that it never ends is ended together
 * with the thread.
 */
const LONGEST_MS = 60_000
/** The phones of one school fit in, and a thousand calls of one account don't. */
const MOST_WAITING = { account: 10, address: 200 }

export class Background<Module extends Functions<Module>> {
  private readonly waiting = new Line<Job>()
  private thread: Worker | undefined
  private running: Job | undefined
  private limit: NodeJS.Timeout | undefined

  constructor(private readonly module: URL) {}

  run<Name extends keyof Module>(
    caller: Caller,
    name: Name,
    ...input: Parameters<Module[Name]>
  ): Promise<Awaited<ReturnType<Module[Name]>>> {
    const [address = ''] = caller
    if (this.waiting.of(caller) >= MOST_WAITING.account || this.waiting.of([address]) >= MOST_WAITING.address) {
      throw tooManyAtOnce
    }
    return new Promise((resolve, reject) => {
      this.waiting.add(caller, { name, input, resolve: resolve as Job['resolve'], reject })
      this.next()
    })
  }

  private next(): void {
    if (this.running) return
    this.running = this.waiting.take()
    if (!this.running) return
    const { name, input } = this.running
    this.thread ??= this.start()
    this.thread.postMessage({ name, input })
    const { thread } = this
    this.limit = setTimeout(() => void this.giveUp(thread), LONGEST_MS).unref()
  }

  /** The next piece of work begins once nothing of this one can go on. */
  private async giveUp(thread: Worker): Promise<void> {
    this.thread = undefined
    await thread.terminate()
    this.end(job => job.reject(tookTooLong))
  }

  private start(): Worker {
    const thread = new Worker(new URL('./background-thread.mjs', import.meta.url), {
      workerData: this.module.href,
      execArgv: [],
    })
    thread.on('message', ({ output, fault, code }: { output?: unknown; fault?: string; code?: string }) => {
      if (this.thread !== thread) return
      this.end(job =>
        fault === undefined ? job.resolve(output) : job.reject(Object.assign(new Error(fault), { code })),
      )
    })
    thread.on('error', error => {
      if (this.thread !== thread) return
      this.thread = undefined
      this.end(job => job.reject(error))
    })
    // A server that has closed doesn't wait for it.
    thread.unref()
    return thread
  }

  private end(tell: (job: Job) => void): void {
    clearTimeout(this.limit)
    const job = this.running
    this.running = undefined
    if (job) tell(job)
    this.next()
  }
}

/** Things that wait under names, whose names take turns. */
class Line<T> {
  private readonly own: T[] = []
  private readonly behind = new Map<string, Line<T>>()
  private length = 0

  of([name, ...rest]: Caller): number {
    return name === undefined ? this.length : (this.behind.get(name)?.of(rest) ?? 0)
  }

  add([name, ...rest]: Caller, item: T): void {
    this.length++
    if (name === undefined) return void this.own.push(item)
    const line = this.behind.get(name) ?? new Line<T>()
    this.behind.set(name, line)
    line.add(rest, item)
  }

  take(): T | undefined {
    if (this.length === 0) return undefined
    this.length--
    const [first] = this.behind
    if (!first) return this.own.shift()
    const [name, line] = first
    const item = line.take()
    // Its next turn comes after everybody else's.
    this.behind.delete(name)
    if (line.length > 0) this.behind.set(name, line)
    return item
  }
}

export const tooManyAtOnce = new ApiProblem(429, 'TOO_MANY_REQUESTS', [
  '请求过于频繁，请稍后再试',
  'Too many requests. Please try again later',
])

const tookTooLong = new ApiProblem(400, 'TOOK_TOO_LONG', [
  '无法处理这个内容，请换一个再试',
  "This can't be processed. Please try with another one",
])
