/** The units of a pasted table of contents: "unit 03 My day" as "Unit 3 My day". Other lines are skipped. */
export function parseUnitLines(text: string): string[] {
  return text.split(/\r?\n/).flatMap(line => {
    const [, number, title = ''] = /^unit\s+0*(\d+)(?:\s+(.+))?$/i.exec(line.trim()) ?? []
    return number ? `Unit ${number} ${title}`.trim() : []
  })
}

/** After as many units as there are, the first number that none of them has. */
export function nextUnitTitle(titles: readonly string[]): string {
  const taken = titles.map(title => Number(/^unit\s*(\d+)/i.exec(title.trim())?.[1]))
  let number = titles.length + 1
  while (taken.includes(number)) number++
  return `Unit ${number}`
}
