import { errorCodeOf } from '@/api/api-error'

interface Revised {
  revision?: number
}

/**
 * Each save of a record names the revision that was read, so that it never goes over what others have saved since. When
 * somebody was faster, `takeNewer` gets the record as it is now, and the refusal tells whose change it is. What it throws
 * itself stands for that refusal.
 *
 *     const seen = createSeenRevision(fetchPreset, preset => edits.takeNewer(toForm(preset)))
 *     seen.read(preset) // with each load
 *     const saved = await seen.send(revision => putPreset({ ...data, revision }))
 */
export function createSeenRevision<Answer extends Revised>(
  fetchNewest: () => Promise<Answer>,
  takeNewer: (newest: Answer, refusal: unknown) => void | Promise<void>,
) {
  let revision: number | undefined

  return {
    read: (answer: Revised) => void (revision = answer.revision),

    async send<Saved extends Revised | undefined>(save: (revision?: number) => Promise<Saved>): Promise<Saved> {
      try {
        const saved = await save(revision)
        revision = saved?.revision ?? revision
        return saved
      } catch (error) {
        if (errorCodeOf(error) === 'NEWER_VERSION') {
          const newest = await fetchNewest()
          revision = newest.revision
          await takeNewer(newest, error)
        }
        throw error
      }
    },
  }
}
