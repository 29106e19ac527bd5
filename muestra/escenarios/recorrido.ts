// For tests: can a player get from one place to another, and can he do it without being seen? Guards walk their
// rounds by the game's own rules; then all ways through place and time are tried at once.
import { Vector3 } from 'three'
import { type Caja, PARED } from '../../visor/comun/tipos_nivel'
import { MM } from '../../visor/comun/unidades'
import type { Guardia, Juego } from '../../visor/juego'
import { DAÑO_BALA, MODO } from '../../visor/juego/constantes'
import { correr, guardiaPrueba, juegoPrueba } from '../../visor/juego/maqueta'
import { type Bloque, cajaMm } from '../mundo/bloques'
import type { Construido } from '../mundo/escenario'

/** Side of a cell, m, and one step of time, s. */
const LADO = 0.5
const PASO = 0.5
/** What one climbs or drops between two cells, m. */
const DESNIVEL = 0.75
const RADIO = 0.3
/** Height at which walls stop whoever stands or lies, and that of the point by which he is seen; m. */
const POSTURA = { pie: { cadera: 0.75, visto: 1.1 }, tierra: { cadera: 0.25, visto: 0.14 } } as const
type Postura = keyof typeof POSTURA
/** Guards see a little further here than in the game: nobody has to be lucky. */
const MARGEN = { lejos: 0.3, angulo: 60 } as const
const MEDIO_CONO = 512
/** Of somebody who flees: metres a step, steps until he understands, and between two who set out. */
const CARRERA = 3.45 / 30
const REACCION = 18
const ENTRE_SALIDAS = 45
/** How far guards see in an alert, m, and what a bullet takes on NORMAL. */
const VE_EN_ALERTA = 6
const BALA = DAÑO_BALA[2]

interface Lugar {
  p: Vector3
  /** Cells that can be reached at once, by posture. */
  a: Record<Postura, number[]>
  oculto: boolean
}

/** A guard at one moment: where, looking where, how far. */
interface Mirada {
  p: Vector3
  rumbo: number
  lejos: number
}

const dentro = ([min, max]: Caja, p: Vector3, alto = 0): boolean =>
  [p.x, p.y + alto, p.z].every((v, i) => v >= min[i]! * MM - 1e-6 && v <= max[i]! * MM + 1e-6)

/** Those who walk rounds in a stage, without their pictures. */
export const soldados = (c: Construido): Guardia[] =>
  c.nivel.actores
    .filter(a => a.tipo === 'WATCHER')
    .map(a => {
      const puntos = a.puntos ?? []
      const g = guardiaPrueba(
        puntos.map(q => ({ p: [q.p[0] * MM, q.p[2] * MM], cmd: q.cmd })),
        a.opts,
      )
      for (const [i, q] of puntos.entries()) g.pts[i]!.y = q.p[1] * MM
      return g
    })

export class Recorrido {
  private readonly juego: Juego
  private readonly guardias: Guardia[]
  private readonly lugares: Lugar[] = []
  private readonly en = new Map<string, number[]>()

  /** `sin`: boxes that nobody enters on this way. */
  constructor(
    private readonly c: Construido,
    desde: readonly [number, number, number],
    sin: readonly Bloque[] = [],
  ) {
    this.juego = this.montar()
    this.guardias = this.juego.ctx.guardias
    this.juego.ctx.rig.position.set(500, 0, 500)
    this.explorar(new Vector3(...desde), sin)
  }

  /** The stage's guards at the start of their rounds. */
  private montar(): Juego {
    const comandante = this.c.nivel.actores.find(a => a.tipo === 'COMMANDER')?.opts ?? {}
    return juegoPrueba(this.c.zqc, soldados(this.c), { comandante })
  }

  /** All places that somebody gets to who stands, climbs and crawls. */
  private explorar(desde: Vector3, sin: readonly Bloque[]): void {
    const cerrado = sin.map(cajaMm)
    const ocultos = this.c.zqc.grupos.flatMap(g =>
      g.triggers.filter(t => t.nombre === 'hidden').map(t => t.caja),
    )
    const poner = (p: Vector3): number => {
      const k = `${Math.round(p.x / LADO)},${Math.round(p.z / LADO)}`
      const aqui = this.en.get(k) ?? []
      const ya = aqui.find(i => Math.abs(this.lugares[i]!.p.y - p.y) < 0.1)
      if (ya !== undefined) return ya
      this.lugares.push({
        p,
        a: { pie: [], tierra: [] },
        oculto: ocultos.some(b => dentro(b, p, 0.1)),
      })
      this.en.set(k, [...aqui, this.lugares.length - 1])
      return this.lugares.length - 1
    }
    const celda = (v: number) => Math.round(v / LADO) * LADO
    poner(new Vector3(celda(desde.x), desde.y, celda(desde.z)))
    for (let i = 0; i < this.lugares.length; i++) {
      const { p, a } = this.lugares[i]!
      for (const [dx, dz] of [
        [LADO, 0],
        [-LADO, 0],
        [0, LADO],
        [0, -LADO],
      ] as const) {
        const y = this.juego.alturaPiso(p.x + dx, p.z + dz, p.y)
        if (y === null || Math.abs(y - p.y) > DESNIVEL) continue
        const q = new Vector3(p.x + dx, y, p.z + dz)
        if (cerrado.some(b => dentro(b, q, 0.1))) continue
        for (const como of ['pie', 'tierra'] as const) if (this.pasa(p, q, como)) a[como].push(poner(q))
      }
    }
  }

  private pasa(p: Vector3, q: Vector3, como: Postura): boolean {
    const { muros } = this.juego
    const { cadera } = POSTURA[como]
    const d = new Vector3().subVectors(q, p)
    const largo = d.length()
    d.divideScalar(largo)
    if (muros.rayo(p.x, p.y + cadera, p.z, d.x, d.y, d.z, largo, PARED.jugador) < Infinity) return false
    if (como === 'tierra') return true
    const r = q.clone()
    muros.empujar(r, RADIO, PARED.jugador)
    return r.distanceTo(q) < RADIO * 0.8
  }

  /** Numbers of the places in a box, m. */
  private enCaja(caja: Caja): Set<number> {
    return new Set(this.lugares.flatMap(({ p }, i) => (dentro(caja, p, 0.1) ? [i] : [])))
  }

  private horario(segundos: number): Mirada[][] {
    const salida: Mirada[][] = []
    const cada = PASO * 30
    correr(this.juego, segundos * 30, n => {
      if (n % cada === 0)
        salida.push(
          this.guardias.map(g => ({
            p: g.o.position.clone(),
            rumbo: g.facedir,
            lejos: g.vision.len * MM + MARGEN.lejos,
          })),
        )
      return false
    })
    return salida
  }

  /** Distance to a guard who sees somebody there; null when nobody does. */
  private visto(
    { p, oculto }: Pick<Lugar, 'p' | 'oculto'>,
    como: Postura,
    miradas: readonly Mirada[],
  ): number | null {
    if (oculto && como === 'tierra') return null
    const { muros } = this.juego
    for (const g of miradas) {
      const [dx, dz] = [p.x - g.p.x, p.z - g.p.z]
      const dy = p.y + POSTURA[como].visto - g.p.y - 1
      const d = Math.hypot(dx, dy, dz)
      if (d > g.lejos || Math.abs(dy) > 2) continue
      if (d < 0.8) return d
      const hacia = Math.round((Math.atan2(dx, dz) / Math.PI) * 2048)
      const giro = Math.abs(((((hacia - g.rumbo) % 4096) + 6144) % 4096) - 2048)
      if (giro > MEDIO_CONO + MARGEN.angulo) continue
      if (muros.rayo(g.p.x, g.p.y + 1, g.p.z, dx / d, dy / d, dz / d, d, PARED.vista) === Infinity) return d
    }
    return null
  }

  /** Seconds after which somebody whom nobody has seen can be in the box; null when he can't in that time. */
  sinSerVisto(caja: Caja, segundos = 240): number | null {
    const meta = this.enCaja(caja)
    const horario = this.horario(segundos)
    const n = this.lugares.length
    const nadie = () => new Uint8Array(n)
    let pie = nadie()
    // Crawling from cell to cell takes two steps: who arrives next, and who after that.
    let tierra = nadie()
    let luego = nadie()
    pie[0] = 1
    for (const [t, miradas] of horario.entries()) {
      const memoria: Record<Postura, Int8Array> = { pie: new Int8Array(n), tierra: new Int8Array(n) }
      const libre = (i: number, como: Postura): boolean => {
        const m = memoria[como]
        if (!m[i]) m[i] = this.visto(this.lugares[i]!, como, miradas) === null ? 1 : -1
        return m[i]! > 0
      }
      const [otraPie, otraTierra, otraLuego] = [nadie(), luego, nadie()]
      for (let i = 0; i < n; i++) {
        if (otraTierra[i] && !libre(i, 'tierra')) otraTierra[i] = 0
        if (tierra[i] && libre(i, 'tierra')) {
          otraTierra[i] = 1
          for (const v of this.lugares[i]!.a.tierra) otraLuego[v] = 1
          // Up again, where there is room to stand.
          if (this.lugares[i]!.a.pie.length && libre(i, 'pie')) otraPie[i] = 1
        }
        if (!pie[i]) continue
        if (libre(i, 'tierra')) otraTierra[i] = 1
        if (libre(i, 'pie')) otraPie[i] = 1
        for (const v of this.lugares[i]!.a.pie)
          if (libre(v, 'pie')) {
            otraPie[v] = 1
            for (const w of this.lugares[v]!.a.pie) if (libre(w, 'pie')) otraPie[w] = 1
          }
      }
      for (const i of meta) if (otraPie[i] || otraTierra[i]) return (t + 1) * PASO
      pie = otraPie
      tierra = otraTierra
      luego = otraLuego
    }
    return null
  }

  /**
   * Somebody walks upright along a way, in m/s, setting out anew every few seconds. Answers for each walk how far
   * away the guard was who saw him first, or null.
   */
  paseos(
    camino: readonly (readonly [number, number, number])[],
    velocidad = 3.4,
    veces = 24,
  ): (number | null)[] {
    const puntos: Vector3[] = []
    for (let i = 0; i + 1 < camino.length; i++) {
      const [a, b] = [new Vector3(...camino[i]!), new Vector3(...camino[i + 1]!)]
      const n = Math.max(1, Math.round(a.distanceTo(b) / (velocidad * PASO)))
      for (let k = 0; k < n; k++) puntos.push(a.clone().lerp(b, k / n))
    }
    const cada = 8 / PASO
    const horario = this.horario((veces * cada + puntos.length) * PASO)
    return Array.from({ length: veces }, (_, v) => {
      for (const [i, p] of puntos.entries()) {
        const d = this.visto({ p, oculto: false }, 'pie', horario[v * cada + i]!)
        if (d !== null) return d
      }
      return null
    })
  }

  /** Seconds until somebody who stands still is seen; null when he isn't. */
  vistoEn(pie: readonly [number, number, number], segundos: number): number | null {
    const lugar = { p: new Vector3(...pie), oculto: false }
    const i = this.horario(segundos).findIndex(m => this.visto(lugar, 'pie', m) !== null)
    return i < 0 ? null : (i + 1) * PASO
  }

  /**
   * Somebody runs along a way until he is found, then to the nearest place where nobody sees him, and waits there until
   * all are calm; with `aCiegas` he looks for none, but runs back the way he came. He sets out anew every few seconds,
   * and every shot hits him. Answers who was found, and who lives.
   */
  huidas(
    camino: readonly (readonly [number, number, number])[],
    { veces = 12, aCiegas = false } = {},
  ): { vistos: number; vivos: number } {
    const salida = { vistos: 0, vivos: 0 }
    for (let v = 0; v < veces; v++) {
      const j = this.montar()
      const p = j.ctx.rig.position.set(...camino[0]!)
      j.bala = () => void j.dañoOrvek(BALA, MODO.bala)
      const lista = j.ctx.guardias
      const hallado = () => j.com.modo > 0 || lista.some(g => g.accion === 'sorpresa')
      let via = camino.slice(1).map(q => new Vector3(...q))
      const andar = (n: number): void => {
        const a = via[0]
        j.ov.boton = n % 20 === 0
        if (!a || j.orvekBloqueado()) return
        const falta = p.distanceTo(a)
        if (falta <= CARRERA) via.shift()
        p.lerp(a, Math.min(1, CARRERA / Math.max(falta, 1e-3)))
      }
      correr(j, v * ENTRE_SALIDAS)
      correr(j, 30 * 60, n => {
        andar(n)
        return hallado() || !via.length
      })
      if (!hallado()) continue
      salida.vistos++
      const vuelta = camino.slice(0, camino.length - via.length).map(q => new Vector3(...q))
      via = []
      correr(j, REACCION)
      if (aCiegas) via = vuelta.reverse()
      correr(j, 30 * 40, n => {
        const ojos = lista.map(g => ({ p: g.o.position, rumbo: g.facedir, lejos: VE_EN_ALERTA }))
        if (!aCiegas && !via.length && n % 15 === 1 && this.visto({ p, oculto: false }, 'pie', ojos) !== null)
          via = this.aCubierto(p, ojos)
        andar(n)
        return j.muerto || !hallado()
      })
      if (!j.muerto) salida.vivos++
    }
    return salida
  }

  /** The way to the nearest place that none of them could see if he looked there. */
  private aCubierto(desde: Vector3, ojos: readonly Mirada[]): Vector3[] {
    const lejos = (i: number) => this.lugares[i]!.p.distanceToSquared(desde)
    const aqui = this.lugares.reduce((m, _, i) => (lejos(i) < lejos(m) ? i : m), 0)
    const de = new Map([[aqui, -1]])
    for (const i of de.keys()) {
      const { p } = this.lugares[i]!
      const tapado = ojos.every(g => {
        const rumbo = Math.round((Math.atan2(p.x - g.p.x, p.z - g.p.z) / Math.PI) * 2048)
        return p.distanceTo(g.p) > 4 && this.visto({ p, oculto: false }, 'pie', [{ ...g, rumbo }]) === null
      })
      if (tapado) {
        const via: Vector3[] = []
        for (let k = i; k >= 0; k = de.get(k)!) via.unshift(this.lugares[k]!.p)
        // Straight where nothing stands between.
        return via.filter((_, k) => k % 3 === 0 || k === via.length - 1)
      }
      for (const k of this.lugares[i]!.a.pie) if (!de.has(k)) de.set(k, i)
    }
    return []
  }
}
