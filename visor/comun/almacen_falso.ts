// A stand-in for the browser's local storage, for tests in Node: `vi.stubGlobal('localStorage', almacenFalso(m))`.

/** Keeps everything in the map; a text for which `llena` answers true is refused, as by a full one. */
export const almacenFalso = (m: Map<string, string> = new Map(), llena = (_texto: string) => false) => ({
  getItem: (k: string): string | null => m.get(k) ?? null,
  setItem(k: string, v: string): void {
    if (llena(v)) throw new DOMException('full', 'QuotaExceededError')
    m.set(k, v)
  },
  removeItem: (k: string): void => void m.delete(k),
})
