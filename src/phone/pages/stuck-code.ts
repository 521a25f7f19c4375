/** Pages whose code once failed to come. */
const missed = new Set<string>()

/**
 * Firefox never asks again for code that once failed to come, so another try fails at once. Only loading the app anew
 * helps then, which comes back to the same page. True when that would get the code now.
 */
export async function isCodeStuck(path: string, error: unknown): Promise<boolean> {
  const address = /https?:\S+/.exec(String(error))?.[0]
  const isSecondTry = missed.has(path)
  missed.add(path)
  if (!isSecondTry || !address) return false
  return fetch(address).then(
    // After an update, the files of the version that is running are gone. Only another start has the new ones.
    answer => answer.ok || answer.status === 404,
    () => false,
  )
}
