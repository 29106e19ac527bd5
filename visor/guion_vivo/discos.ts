// Whether the pack holds a game of one disc only: asked for once, when the page starts.

import { registro } from '../comun/leer'

export const discos = { unDisco: false }

async function leer(): Promise<void> {
  const r = await fetch('assets/discos.json', { cache: 'no-cache' })
  discos.unDisco = r.ok && registro(await r.json()).disco2 === false
}

if (typeof document !== 'undefined') leer().catch(() => null)
