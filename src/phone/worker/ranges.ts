/** Answers as a file server would: the whole, or the part that a player asks for when it seeks. */
export function answerWith(data: Blob, range: string | null): Response {
  const headers = { 'Content-Type': data.type, 'Accept-Ranges': 'bytes' }
  const part = range && partOf(range, data.size)
  if (!part) return new Response(data, { headers: { ...headers, 'Content-Length': String(data.size) } })
  const [start, end] = part
  if (start >= end) return new Response(null, { status: 416, headers: { 'Content-Range': `bytes */${data.size}` } })
  return new Response(data.slice(start, end, data.type), {
    status: 206,
    headers: {
      ...headers,
      'Content-Length': String(end - start),
      'Content-Range': `bytes ${start}-${end - 1}/${data.size}`,
    },
  })
}

/** First byte and the one after the last. Nothing for a range that we don't read; the whole file answers it as well. */
function partOf(range: string, size: number): readonly [number, number] | undefined {
  const [, first = '', last = ''] = /^bytes=(\d*)-(\d*)$/.exec(range.trim()) ?? []
  if (first) return [Number(first), last ? Math.min(Number(last) + 1, size) : size]
  return last ? [Math.max(0, size - Number(last)), size] : undefined
}
