import { createHash, randomBytes } from 'node:crypto'
import type { LooseRecord } from '@/base/fields'
import { defineCollection, type Collection, type Documents, type Stored } from '../core/documents'
import { readJwt, signJwt } from '../core/jwt'
import { ApiProblem, type Texts } from '../core/problem'
import { secretFor } from '../core/secrets'
import { sessionTopic, type SocketHub } from '../core/web/sockets'

export interface Device {
  readonly id: string
  readonly label: string
}

/** One account on one device, from its sign-in to its end. */
export interface Session {
  uid: number
  deviceId: string
  deviceLabel: string
  createdAt: number
  lastUsedAt: number
  /** Null while it lasts. An ended one is kept, so that its device learns why it is signed out. */
  endedAt: number | null
}

export const Sessions = defineCollection<Session>('sessions', ['uid', 'lastUsedAt'])

/**
 * The answer to a refresh may get lost, so a token stays good for its device until a newer one has been used, and a
 * moment longer: two windows of one browser that wake up together each use their own. Outdated ones are kept until they
 * expire, since a copy that turns up then is a theft.
 */
interface RefreshToken {
  sessionId: number
  hash: string
  expiresAt: number
  usedAt: number | null
  isOutdated: boolean
  outdatedAt?: number
}

const RefreshTokens = defineCollection<RefreshToken>('refresh-tokens', ['hash', 'sessionId', 'expiresAt'])

export interface AuthTokens {
  readonly token: string
  readonly refreshToken: string
  readonly refreshExpiresAt: number
}

/** A device that stays away for longer has to sign in again. */
export const REFRESH_LIFE_MS = 60 * 24 * 3_600_000
const MINUTE_MS = 60_000

const signInAgain: Texts = ['登录已过期，请重新登录', 'Your sign-in has expired. Please sign in again']
const signedOutHere: Texts = ['该设备已退出登录', 'This device has been signed out']
export const signedOut = () => new ApiProblem(401, 'SESSION_REVOKED', signedOutHere)

export class SessionKeeper {
  private readonly sessions: Collection<Session>
  private readonly refreshTokens: Collection<RefreshToken>
  private readonly secret: string

  constructor(
    db: Documents,
    private readonly sockets: SocketHub,
    private readonly accessLifeMs: number,
  ) {
    this.sessions = db.collection(Sessions)
    this.refreshTokens = db.collection(RefreshTokens)
    this.secret = secretFor('access-tokens', db)
  }

  /** Signs the account in on this device, in place of an earlier sign-in of the same two. */
  begin(uid: number, device: Device): AuthTokens {
    if (device.id) {
      for (const { id } of this.sessions.find({ uid, deviceId: device.id })) {
        this.end(id)
        this.sessions.delete({ id })
      }
    }
    const now = Date.now()
    this.sessions.delete({ lastUsedAt: { lte: now - REFRESH_LIFE_MS } })
    const session = { uid, deviceId: device.id, deviceLabel: device.label, createdAt: now, lastUsedAt: now }
    return this.issueTokens(this.sessions.insert({ ...session, endedAt: null }))
  }

  refresh(refreshToken: string, device: Device): AuthTokens & { uid: number } {
    const now = Date.now()
    this.refreshTokens.delete({ expiresAt: { lte: now } })
    const known = this.refreshTokens.first({ hash: hashOf(refreshToken) })
    const session = known && this.sessions.get(known.sessionId)
    if (!session) throw new ApiProblem(401, 'REFRESH_TOKEN_INVALID', signInAgain)
    this.checkDevice(session, device)
    const isOld = known.isOutdated && now - (known.outdatedAt ?? 0) > MINUTE_MS
    if (isOld || (known.usedAt !== null && device.id !== session.deviceId)) {
      this.end(session.id)
      throw new ApiProblem(401, 'REFRESH_TOKEN_REUSED', signInAgain)
    }
    if (session.deviceId && !device.id) throw new ApiProblem(401, 'DEVICE_MISMATCH', signedOutHere)
    if (known.usedAt === null && !known.isOutdated) {
      for (const { id } of this.refreshTokens.find({ sessionId: session.id, isOutdated: false })) {
        this.refreshTokens.update(id, token =>
          Object.assign(token, id === known.id ? { usedAt: now } : { isOutdated: true, outdatedAt: now }),
        )
      }
    }
    this.sessions.update(session.id, each => (each.lastUsedAt = now))
    return { uid: session.uid, ...this.issueTokens(session) }
  }

  /** The session of an access token that is good. Any other is refused. */
  identify(accessToken: string, device: Device): Stored<Session> {
    const claims = readJwt(accessToken, this.secret)
    if (!claims) throw new ApiProblem(401, 'TOKEN_INVALID', signInAgain)
    const session = this.sessionOf(claims)
    if (session && session.endedAt !== null) throw signedOut()
    if (!session || Number(claims.exp) * 1000 <= Date.now()) throw new ApiProblem(401, 'TOKEN_EXPIRED', signInAgain)
    this.checkDevice(session, device)
    if (Date.now() - session.lastUsedAt > MINUTE_MS) this.noteUse(session)
    return session
  }

  /** Once an older copy of the database is put back, its numbers are given a second time. */
  private sessionOf({ sid, since }: LooseRecord): Stored<Session> | undefined {
    const session = this.sessions.get(Number(sid))
    return session?.createdAt === since ? session : undefined
  }

  private noteUse({ id }: Stored<Session>): void {
    try {
      this.sessions.update(id, each => (each.lastUsedAt = Date.now()))
    } catch {
      // On a full disk nothing can be noted, and people go on reading.
    }
  }

  /** The device's id when this account has been signed in on it before, else "". Nobody else knows that id. */
  knownDevice(uid: number, { id: deviceId }: Device): string {
    return deviceId && this.sessions.count({ uid, deviceId }) ? deviceId : ''
  }

  /** The session that one of these belongs to. For signing out, an access token that has expired is good enough. */
  idOf({ accessToken, refreshToken }: { accessToken: string; refreshToken: string }): number | undefined {
    const claims = readJwt(accessToken, this.secret)
    const session = claims && this.sessionOf(claims)
    return session?.id ?? this.refreshTokens.first({ hash: hashOf(refreshToken) })?.sessionId
  }

  /** Signs the device out: its tokens are refused from now on and its sockets close. */
  end(sessionId: number): void {
    this.sessions.update(sessionId, session => (session.endedAt ??= Date.now()))
    this.refreshTokens.delete({ sessionId })
    this.sockets.closeAll(sessionTopic(sessionId))
  }

  /** Closes the account's sockets; none opens again as long as its state forbids that. */
  disconnect(uid: number): void {
    for (const { id } of this.sessions.find({ uid })) this.sockets.closeAll(sessionTopic(id))
  }

  /** Requests that can't name their device (an image, a socket) leave it out. */
  private checkDevice(session: Session, device: Device): void {
    if (device.id && session.deviceId && device.id !== session.deviceId) {
      throw new ApiProblem(401, 'DEVICE_MISMATCH', signedOutHere)
    }
  }

  private issueTokens({ id, uid, createdAt }: Stored<Session>): AuthTokens {
    const now = Date.now()
    const refreshToken = randomBytes(32).toString('base64url')
    const refreshExpiresAt = now + REFRESH_LIFE_MS
    this.refreshTokens.insert({
      sessionId: id,
      hash: hashOf(refreshToken),
      expiresAt: refreshExpiresAt,
      usedAt: null,
      isOutdated: false,
    })
    const exp = Math.floor((now + this.accessLifeMs) / 1000)
    return { token: signJwt({ sub: uid, sid: id, since: createdAt, exp }, this.secret), refreshToken, refreshExpiresAt }
  }
}

function hashOf(token: string): string {
  return createHash('sha256').update(token).digest('base64url')
}
