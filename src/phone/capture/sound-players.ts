/**
 * Safari lets a player start by itself only after a touch has once reached it. So each touch finds one here, and a
 * player that has done its work waits for the next sound. It runs from the start of the app: the touch that opens a
 * page has to count for what that page then plays.
 */
const idlePlayers: HTMLAudioElement[] = []

export function keepSoundPlayerReady(): void {
  addEventListener(
    'click',
    () => {
      const player = takeSoundPlayer()
      player.load()
      returnSoundPlayer(player)
    },
    true,
  )
}

export function takeSoundPlayer(): HTMLAudioElement {
  return idlePlayers.pop() ?? new Audio()
}

/** It must be silent and without a source. */
export function returnSoundPlayer(player: HTMLAudioElement): void {
  idlePlayers.push(player)
}
