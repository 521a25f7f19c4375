import type Database from 'better-sqlite3'

/**
 * One transaction for all reads of a turn of the event loop: locking the file for each costs more than the read. Writes have
 * to `end` it first: each is on disk once it is done.
 */
export class Reads {
  private isOpen = false

  constructor(private readonly database: Database.Database) {}

  begin(): void {
    if (this.isOpen || this.database.inTransaction) return
    this.database.exec('BEGIN')
    this.isOpen = true
    setImmediate(() => this.end())
  }

  end(): void {
    if (!this.isOpen) return
    this.isOpen = false
    if (this.database.inTransaction) this.database.exec('COMMIT')
  }
}
