/** The browser's own database, as plain tables: one a database, its rows found by their key. */
export interface Row {
  key: string
}

export interface Table<R extends Row> {
  get(key: string): Promise<R | undefined>
  /** The rows whose keys begin with `prefix`, in the order of their keys. */
  all(prefix?: string): Promise<R[]>
  /**
   * Writes and removes rows, all or nothing. The browser has the change in hand when this returns;
   * the promise says that it is kept.
   */
  change(rows: readonly R[], removed?: readonly string[]): Promise<void>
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

  return {
    get: async key => answerOf<R | undefined>(rows().get(key)),
    all: async (prefix = '') => answerOf<R[]>(rows().getAll(IDBKeyRange.bound(prefix, `${prefix}\uffff`))),
    async change(changed, removed = []) {
      const transaction = database.transaction(STORE, 'readwrite')
      const done = new Promise<void>((resolve, reject) => {
        transaction.oncomplete = () => resolve()
        transaction.onabort = () => reject(transaction.error)
      })
      const store = transaction.objectStore(STORE)
      for (const row of changed) store.put(row)
      for (const key of removed) store.delete(key)
      transaction.commit()
      await done
    },
  }
}

function answerOf<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
}
