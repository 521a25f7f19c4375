/**
 * Latest request wins: a loader that drops an answer when something newer has taken its place.
 *
 *     const latest = latestOnly()
 *     async function load() {
 *       const isCurrent = latest.begin()
 *       const answer = await fetchReviews(sort.value)
 *       if (isCurrent()) list.value = answer.list
 *     }
 *
 * `cancel()` drops whatever is still under way: the page has turned to another record, the session has ended.
 */
export function latestOnly() {
  let current = 0
  return {
    begin(): () => boolean {
      const mine = ++current
      return () => mine === current
    },
    cancel(): void {
      current++
    },
  }
}
