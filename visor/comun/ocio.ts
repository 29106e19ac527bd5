/** Runs something when the browser has nothing better to do. */
export function alOcio(fn: () => void, limite?: number): void {
  // Some browsers can't tell.
  if (typeof requestIdleCallback === 'function') requestIdleCallback(fn, limite ? { timeout: limite } : {})
  else setTimeout(fn, 1)
}
