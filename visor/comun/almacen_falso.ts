// A stand-in for the browser's local storage, for tests in Node: `vi.stubGlobal('localStorage', almacenFalso(m))`.

/** Keeps everything in the map; while `llena` answers true it refuses to write, as a full one does. */
export const almacenFalso = (m: Map<string, string> = new Map(), llena = () => false) => ({
  getItem: (k: string): string | null => m.get(k) ?? null,
  setItem(k: string, v: string): void {
    if (llena()) throw new DOMException('full', 'QuotaExceededError')
    m.set(k, v)
  },
  removeItem: (k: string): void => void m.delete(k),
})
