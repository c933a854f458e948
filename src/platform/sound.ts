export interface Sound {
  /** Plays an address once; each call has a player of its own. */
  play(url: string, ended?: () => void, failed?: (error: unknown) => void): void
}

export const browserSound: Sound = {
  play(url, ended, failed) {
    const player = new Audio(url)
    // a sound that can't be loaded fails in both ways, one that breaks off or isn't allowed in one of them
    const fail = (error: unknown) => {
      failed?.(error)
      failed = undefined
    }
    player.onended = () => ended?.()
    player.onerror = () => fail(player.error)
    player.play().catch(fail)
  },
}
