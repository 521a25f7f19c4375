/** The browser's own database, as plain tables: one a database, its rows found by their key. */
export interface Row {
  key: string
}

interface Table<R extends Row> {
  keys(): Promise<string[]>
  get(key: string): Promise<R | undefined>
  /** The rows whose keys begin with `prefix`, in the order of their keys. */
  all(prefix?: string): Promise<R[]>
  /** Writes and removes rows, all or nothing. */
  change(rows: readonly R[], removed?: readonly string[]): Promise<void>
  /** Puts what `next` makes of a row in its place, if it makes anything of it. */
  update(key: string, next: (row: R) => R | undefined): Promise<void>
}

const STORE = 'rows'

/** Opens itself at the first use, and again when the browser has closed it: site data were cleared, memory ran out. */
export function tableNamed<R extends Row>(name: string): Table<R> {
  let connection: Promise<IDBDatabase> | undefined

  async function connect(): Promise<IDBDatabase> {
    const request = indexedDB.open(name, 1)
    request.onupgradeneeded = () => request.result.createObjectStore(STORE, { keyPath: 'key' })
    const database = await answerOf(request)
    database.onclose = () => (connection = undefined)
    return database
  }

  async function begin(mode: IDBTransactionMode): Promise<IDBObjectStore> {
    const open = async () => (await (connection ??= connect())).transaction(STORE, mode).objectStore(STORE)
    try {
      return await open()
    } catch {
      // The browser may have closed the connection without telling us yet.
      connection = undefined
      return open()
    }
  }

  async function read<T>(ask: (store: IDBObjectStore) => IDBRequest<T>): Promise<T> {
    return answerOf(ask(await begin('readonly')))
  }

  async function write(work: (store: IDBObjectStore) => void): Promise<void> {
    const store = await begin('readwrite')
    work(store)
    await new Promise<void>((resolve, reject) => {
      store.transaction.oncomplete = () => resolve()
      // After `commit()` WebKit completes a transaction although one of its requests has failed.
      store.transaction.onerror = ({ target }) => reject((target as IDBRequest).error)
      store.transaction.onabort = () => reject(store.transaction.error)
    })
  }

  const get = (key: string) => read<R | undefined>(store => store.get(key))

  return {
    keys: () => read(store => store.getAllKeys() as IDBRequest<string[]>),
    get,
    async all(prefix = '') {
      const range = IDBKeyRange.bound(prefix, `${prefix}\uffff`)
      try {
        return await read<R[]>(store => store.getAll(range))
      } catch {
        // Browsers lose the file of a large row now and then. That must not cost the others.
        const keys = await read(store => store.getAllKeys(range) as IDBRequest<string[]>)
        const rows = await Promise.all(keys.map(key => get(key).catch(() => undefined)))
        return rows.filter(row => row !== undefined)
      }
    },
    change: (rows, removed = []) =>
      write(store => {
        for (const row of rows) store.put(row)
        for (const key of removed) store.delete(key)
        // Without it a page that closes now loses the change more often.
        store.transaction.commit()
      }),
    update: (key, next) =>
      write(store => {
        const request = store.get(key)
        request.onsuccess = () => {
          const row = request.result && next(request.result)
          if (row) store.put(row)
        }
      }),
  }
}

function answerOf<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
}
