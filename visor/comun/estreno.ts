// Phones let a media element sound only once a touch has started it. So the elements that the page shares are started
// in silence by the player's first touch, long before they are needed.

/** A WAV file with one sample: without any, some browsers refuse it. */
export const SILENCIO =
  'data:audio/wav;base64,UklGRiYAAABXQVZFZm10IBAAAAABAAEARKwAAIhYAQACABAAZGF0YQIAAAAAAA=='

/** Tells of every touch and key, before anybody else hears of it. */
export function alGesto(f: () => void): void {
  if (typeof document === 'undefined') return
  for (const tipo of ['pointerdown', 'keydown', 'touchend'])
    addEventListener(tipo, f, { capture: true, passive: true })
}

/**
 * From within a touch: the element may sound by itself from now on. `libre`: nobody has put anything on it; `sigue`:
 * whoever has it wants it to go on. Answers false when the browser refused.
 */
export async function estrenar(
  a: HTMLMediaElement,
  libre: boolean,
  sigue: () => boolean = () => false,
): Promise<boolean> {
  if (libre) a.src = SILENCIO
  try {
    await a.play()
  } catch {
    return false
  }
  if (!sigue()) a.pause()
  return true
}
