// A player who can't move for long though nothing is the matter; and options that he changes.
import { enCasco, type Mirador, posDe, segundos, trabasActivas } from '../vista'

const LARGA = 8000 // ms

export class Trabas {
  private actual: { k: string; ini: number; avisada: boolean } | null = null

  constructor(private readonly m: Mirador) {}

  /** `libre`: nothing else explains it. */
  mirar(libre: boolean): void {
    const { m } = this
    const motivos = libre ? trabasActivas(m) : []
    if (!motivos.length) {
      this.actual = null
      return
    }
    const k = motivos.join()
    const ahora = m.ahora()
    if (this.actual?.k !== k) this.actual = { k, ini: ahora, avisada: false }
    const a = this.actual
    if (a.avisada || ahora - a.ini <= LARGA) return
    a.avisada = true
    m.poner({
      tipo: 'traba',
      esc: m.esc(),
      motivos,
      s: segundos(ahora - a.ini),
      pos: posDe(m),
      vr: enCasco(m),
      ultimoError: m.ultimoError(),
    })
    m.marcar('traba', { motivos })
  }
}

const LARGO = 80

export class Opciones {
  private antes: Map<string, string> | null = null

  constructor(private readonly m: Mirador) {}

  mirar(): void {
    const ahora = new Map<string, string>()
    for (let i = 0; i < localStorage.length; i++) {
      const k = localStorage.key(i)
      // The game-over screen keeps something of its own under such a name.
      const v = k?.startsWith('hw_') && !k.startsWith('hw_go_') ? localStorage.getItem(k) : null
      if (k && v !== null && v.length <= LARGO) ahora.set(k, v)
    }
    const { antes, m } = this
    this.antes = ahora
    if (!antes) {
      m.poner({ tipo: 'opcion', todas: Object.fromEntries(ahora) })
      return
    }
    for (const k of new Set([...ahora.keys(), ...antes.keys()])) {
      const [v = null, era = null] = [ahora.get(k), antes.get(k)]
      if (v !== era) m.poner({ tipo: 'opcion', k, v, antes: era })
    }
  }
}
