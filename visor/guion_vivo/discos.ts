// Whether the pack holds a game of one disc only: asked for once, when the page starts.

export const discos = { unDisco: false }

async function leer(): Promise<void> {
  const r = await fetch('assets/discos.json', { cache: 'no-cache' })
  const d: unknown = r.ok ? await r.json() : null
  discos.unDisco = typeof d === 'object' && d !== null && 'disco2' in d && d.disco2 === false
}

if (typeof document !== 'undefined') leer().catch(() => null)
