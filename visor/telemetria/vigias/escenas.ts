// Scenes, radio calls and practice rooms: when they begin, and how long they last.
import { enCasco, type Mirador, type PaginaVista, type SalasVistas, segundos } from '../vista'

type Abierta = { ini: number; que: unknown } | null

export class Escenas {
  private cine: Abierta = null
  private radio: Abierta = null
  private sala: string | null = null

  constructor(
    private readonly m: Mirador,
    private readonly progreso: () => number | undefined,
  ) {}

  mirar({ demo, vocast, vr }: PaginaVista): void {
    const { m } = this
    // A null value means closed; the returned state must be stored, or the same start would be
    // reported at every look.
    this.cine = this.cambiar('cine', this.cine, demo?.estado === 'reproduciendo' ? demo.sector : null)
    this.radio = this.cambiar('vocast', this.radio, vocast?.abierto ? vocast.freq : null)
    if (vr && vr.estado !== this.sala) {
      // The former state is kept for deSala, which needs both ends of the change.
      const antes = this.sala
      this.sala = vr.estado
      const que = deSala(vr, antes)
      if (que) m.poner({ tipo: 'cend', mision: vr.mision ?? undefined, st: vr.st, modo: vr.modo, ...que })
    }
  }

  /**
   * Reports only the edges between null and a value. If the value changes while open, say to
   * another frequency, the first stays and the end is reported under it.
   */
  private cambiar(tipo: 'cine' | 'vocast', abierta: Abierta, que: unknown): Abierta {
    const { m } = this
    const ahora = m.ahora()
    if (que !== null && !abierta) {
      const esc = m.esc()
      if (tipo === 'cine') {
        m.poner({ tipo, fase: 'inicio', id: que, esc, vr: enCasco(m) })
        m.marcarUnaVez(`cine${que}`, 'cinemática', 3000)
      } else {
        m.poner({ tipo, fase: 'inicio', freq: que, esc })
        // Place, frequency and progress form the key, so the same call at a later point of the
        // story counts as another one.
        m.marcarUnaVez(`vocast${esc}:${que}:${this.progreso()}`, 'vocast', 2500)
      }
      m.vigilar()
      return { ini: ahora, que }
    }
    // Still open, or still closed: the state goes back unchanged.
    if (que !== null || !abierta) return abierta
    m.vigilar()
    const dur = segundos(ahora - abierta.ini)
    if (tipo === 'cine') m.poner({ tipo, fase: 'fin', id: abierta.que, dur })
    else m.poner({ tipo, fase: 'fin', freq: abierta.que, dur })
    return null
  }
}

const jugaba = (antes: string | null) => antes === 'juego' || antes === 'pausa'

/** What a change of the rooms' state tells; null: nothing new. */
function deSala(vr: SalasVistas, antes: string | null): Record<string, unknown> | null {
  // The time is counted in thirtieths of a second: 900 gives 30,000 ms. A missing time becomes 0.
  const tiempo_s = segundos((vr.tiempo || 0) * (1000 / 30))
  const { estado, resultado: r } = vr
  // Coming back from a pause is not a new start.
  if (estado === 'juego') return antes === 'pausa' ? null : { fase: 'inicio' }
  if (estado === 'clear')
    return { fase: 'clear', tiempo_s, resultado: r ? { puesto: r.puesto, final: r.final } : undefined }
  if (estado === 'derrota') return { fase: 'derrota', causa: vr.causa, tiempo_s }
  if (estado === 'fin') return { fase: 'fin', causa: vr.causaFoto }
  // Leaving counts as giving up only straight from play or pause; after a clear, a defeat or an
  // end the result has already been told.
  return (estado === 'menu' || estado === 'off') && jugaba(antes) ? { fase: 'abandona', tiempo_s } : null
}
