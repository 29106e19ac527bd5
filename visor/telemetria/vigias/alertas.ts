// Alerts: who has seen the player, how long it went on, and how it ended.
import { type Guardia, type Juego, MARCA } from '../../juego'
import { callado, dos, enCasco, hex, type Mirador, posDe, segundos, unaVez } from '../vista'

interface Visto {
  t: number
  quien: string
  dist?: number | undefined
}

interface Abierta {
  ini: number
  esc: string | undefined
  quien: string
  dist: number | undefined
  pos: number[] | undefined
  evasion: number | null
  /** ms of evasion so far, and how often the alert came back out of it. */
  evAcum: number
  vueltas: number
  vr: true | undefined
}

/** ms */
const SIN_VISTO = 3000
const RECIENTE = 4000
const LARGO = 120

/** The second place of a call stack, without the page's own address: who called the function that took it. */
function quienLlamo(pila = ''): string {
  const lugares = pila
    .split('\n')
    .map(l => l.trim().replace(/^at /, ''))
    .filter(l => l && l !== 'Error')
  return lugares[1]?.replaceAll(location.origin, '').slice(0, LARGO) ?? 'otro'
}

export class Alertas {
  private visto: Visto | null = null
  private abierta: Abierta | null = null
  private readonly nueva = unaVez()

  constructor(private readonly m: Mirador) {}

  envolver(J: Juego): void {
    if (!this.nueva(J)) return
    const marcar = J.ponerMarca.bind(J)
    J.ponerMarca = (g, que) => {
      if (que === MARCA.DESCUBRE) callado(() => this.ver(g))
      marcar(g, que)
    }
    const modo = J.ponerModo.bind(J)
    J.ponerModo = nuevo => {
      if (nuevo === 1 && J.com.modo === 0) {
        // Taken here: no name tells the probe's own functions in a built site.
        const { stack } = new Error()
        callado(() => {
          const t = this.m.ahora()
          if (!this.visto || t - this.visto.t >= SIN_VISTO) this.visto = { t, quien: quienLlamo(stack) }
        })
      }
      modo(nuevo)
    }
  }

  private ver(g: Guardia): void {
    const yo = this.m.pagina()?.rig.position
    const actor: unknown = g.o.userData.actor
    const nombre = typeof actor === 'object' && actor && 'nombre' in actor ? ` ${hex(actor.nombre)}` : ''
    this.visto = {
      t: this.m.ahora(),
      quien: `guardia ${g.num ?? '?'}${nombre}`,
      dist: yo && dos(yo.distanceTo(g.o.position)),
    }
  }

  mirar(J: Juego | null): void {
    const { m } = this
    const ahora = m.ahora()
    const modo = J?.modo ?? 0
    if (!this.abierta) {
      if (modo === 0) return
      const visto = this.visto && ahora - this.visto.t < RECIENTE ? this.visto : null
      this.abierta = {
        ini: ahora,
        esc: m.esc(),
        quien: visto?.quien ?? '?',
        dist: this.visto?.dist,
        pos: posDe(m),
        evasion: null,
        evAcum: 0,
        vueltas: 0,
        vr: enCasco(m),
      }
    }
    const a = this.abierta
    if (modo === 2) a.evasion ??= ahora
    else if (modo === 0) this.cerrar('terminó')
    else if (a.evasion !== null) {
      a.vueltas++
      a.evAcum += ahora - a.evasion
      a.evasion = null
    }
  }

  cerrar(fin: string): void {
    const a = this.abierta
    if (!a) return
    this.abierta = null
    const ahora = this.m.ahora()
    this.m.poner({
      tipo: 'alerta',
      esc: a.esc,
      quien: a.quien,
      dist: a.dist,
      pos: a.pos,
      total_s: segundos(ahora - a.ini),
      evasion_s: segundos(a.evAcum + (a.evasion === null ? 0 : ahora - a.evasion)),
      vueltas: a.vueltas || undefined,
      fin,
      vr: a.vr,
    })
  }
}
