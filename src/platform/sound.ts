export interface Sound {
  /** Plays an address once; each call has a player of its own. */
  play(url: string, ended?: () => void, failed?: (error: unknown) => void): void
}

export const browserSound: Sound = {
  play(url, ended, failed) {
    const player = new Audio(url)
    player.onended = () => ended?.()
    player.play().catch((error) => failed?.(error))
  },
}
