import type { Documents, Stored } from '../core/documents'
import { HOUR_MS } from '../core/limits'
import type { Texts } from '../core/problem'
import type { MediaStore } from '../media/media'
import { Sessions, type SessionKeeper } from '../sign-in/sessions'
import { Credentials, Identities, Users, type User } from './records'

/** Takes an account away, with everything that other families keep of it: their route files tell it what that is. */
export class AccountDeletion {
  private readonly obstacles: ((user: Stored<User>) => Texts | null)[] = []
  private readonly cleanUps: ((uid: number) => void)[] = []
  private readonly ties: ((uid: number) => void)[] = []

  constructor(
    private readonly db: Documents,
    private readonly sessions: SessionKeeper,
    private readonly media: MediaStore,
  ) {}

  /** `obstacle` tells why an account can't be deleted now, by its user or by an administrator, or gives null. */
  blockBy(obstacle: (user: Stored<User>) => Texts | null): void {
    this.obstacles.push(obstacle)
  }

  /** Runs with every deletion. What other people still read (a review) stays, without a name. */
  cleanUpBy(cleanUp: (uid: number) => void): void {
    this.cleanUps.push(cleanUp)
  }

  /** `end` cuts what lets other people see or use something of the account: a couple, a shared link, a promoter. */
  endTiesBy(end: (uid: number) => void): void {
    this.ties.push(end)
  }

  /** Also when the account passes to the owner of its number, from somebody who had only registered it. */
  endTies(uid: number): void {
    this.db.transaction(() => this.ties.forEach(end => end(uid)))
  }

  obstaclesFor(user: Stored<User>): Texts[] {
    return this.obstacles.map(obstacle => obstacle(user)).filter(texts => texts !== null)
  }

  complete(uid: number): void {
    this.db.transaction(() => {
      this.endTies(uid)
      for (const cleanUp of this.cleanUps) cleanUp(uid)
      this.db.collection(Identities).delete({ uid })
      this.db.collection(Credentials).delete({ id: uid })
      this.db.collection(Users).delete({ id: uid })
    })
    // The sessions stay, nameless, until they expire: by them the account's devices learn that it is gone.
    const sessions = this.db.collection(Sessions)
    for (const { id } of sessions.find({ uid })) sessions.update(id, session => (session.deviceLabel = ''))
    this.sessions.disconnect(uid)
    this.media
      .deleteUnusedFilesOf(uid)
      .catch(error => console.error(`[server] files of the deleted account ${uid} are still there`, error))
  }

  /** Completes the deletions whose waiting time is over. */
  completeDue(): void {
    const users = this.db.collection(Users)
    for (const { id } of users.find({ deletionDueAt: { lte: Date.now() } }, { order: 'deletionDueAt' })) {
      try {
        this.complete(id)
      } catch (error) {
        // Every request comes by here, and one account that can't be taken away must not stop them all.
        console.error(`[server] account ${id} could not be deleted; trying again in an hour`, error)
        users.update(id, user => (user.deletionDueAt = Date.now() + HOUR_MS))
      }
    }
  }
}
