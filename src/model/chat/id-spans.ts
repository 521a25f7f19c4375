/** Which messages of a conversation a phone has without a hole. Between two spans lies a gap that is still to be fetched. */

/** Every message with an id from `from` to `to` is known. `from` is 0 when that reaches back to the very first one. */
export interface IdSpan {
  readonly from: number
  readonly to: number
}

/** Oldest first; spans that touch become one. */
export function addSpan(spans: readonly IdSpan[], added: IdSpan): readonly IdSpan[] {
  if (added.to < added.from) return spans
  const touches = ({ from, to }: IdSpan) => from <= added.to + 1 && added.from <= to + 1
  const joined = [added, ...spans.filter(touches)]
  const span = { from: Math.min(...joined.map(({ from }) => from)), to: Math.max(...joined.map(({ to }) => to)) }
  return [...spans.filter(each => !touches(each)), span].sort((a, b) => a.from - b.from)
}

/** The span that holds this id, else the newest one. That has no end, since new messages join it. */
export function spanAround(spans: readonly IdSpan[], id: number): IdSpan {
  const older = spans.slice(0, -1).find(({ from, to }) => from <= id && id <= to)
  return older ?? { from: spans.at(-1)?.from ?? 0, to: Infinity }
}

/** What is still known once the messages before `oldestId` are dropped. */
export function cutSpans(spans: readonly IdSpan[], oldestId: number): readonly IdSpan[] {
  return spans.filter(({ to }) => to >= oldestId).map(({ from, to }) => ({ from: Math.max(from, oldestId), to }))
}
