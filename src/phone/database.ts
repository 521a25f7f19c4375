/** The browser's own database, as plain tables: one a database, its rows found by their key. */
export interface Row {
  key: string
}

export interface Table<R extends Row> {
  keys(): Promise<string[]>
  get(key: string): Promise<R | undefined>
  /** The rows whose keys begin with `prefix`, in the order of their keys. */
  all(prefix?: string): Promise<R[]>
  /**
   * Writes and removes rows, all or nothing. The browser has the change in hand when this returns;
   * the promise says that it is kept.
   */
  change(rows: readonly R[], removed?: readonly string[]): Promise<void>
  /** Puts what `next` makes of a row in its place, if it makes anything of it. */
  update(key: string, next: (row: R) => R | undefined): Promise<void>
}

const STORE = 'rows'

export async function openTable<R extends Row>(name: string): Promise<Table<R>> {
  let database = await connect()

  function connect(): Promise<IDBDatabase> {
    const request = indexedDB.open(name, 1)
    request.onupgradeneeded = () => request.result.createObjectStore(STORE, { keyPath: 'key' })
    return answerOf(request).then(opened => {
      // The browser closes it when site data are cleared or the phone reclaims memory.
      opened.onclose = () => void connect().then(next => (database = next))
      return opened
    })
  }

  const rows = () => database.transaction(STORE).objectStore(STORE)

  function write(work: (store: IDBObjectStore) => void): Promise<void> {
    const transaction = database.transaction(STORE, 'readwrite')
    work(transaction.objectStore(STORE))
    return new Promise((resolve, reject) => {
      transaction.oncomplete = () => resolve()
      transaction.onabort = () => reject(transaction.error)
    })
  }

  return {
    keys: async () => answerOf(rows().getAllKeys() as IDBRequest<string[]>),
    get: async key => answerOf<R | undefined>(rows().get(key)),
    all: async (prefix = '') => answerOf<R[]>(rows().getAll(IDBKeyRange.bound(prefix, `${prefix}\uffff`))),
    change: async (changed, removed = []) =>
      write(store => {
        for (const row of changed) store.put(row)
        for (const key of removed) store.delete(key)
        store.transaction.commit()
      }),
    update: async (key, next) =>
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
