// Trap zones: who is in which box, and which bindings that fires.
import type { Caja } from '../comun/tipos_nivel'
import { aMm } from '../comun/unidades'
import { type Cuerpo, HASH, type Zonas } from '../vocast_zsl'
import type { GuionVivo } from './guion_vivo'
import { BOTON_B, CONDICION, ESTADO, ESTADO_S, PAD } from './nombres'
import type { AtaduraViva, Jugador, Origen, Punto, Rastreado } from './tipos'

const { RUMBO, POSTURA, BOTON } = CONDICION
const REPITE = 0x40
const CONDICIONAL = 0xf

/** Heights in mm above the feet at which somebody is tested: either point within the box counts. */
const ALTO_OTROS = 750
const DE_PIE: Alturas = [750, 1100]
const AGACHADO: Alturas = [250, 550]
const TUMBADO: Alturas = [250, 200]
type Alturas = readonly [choque: number, raiz: number]

const NUMEROS_CAJA = 6

/** The zones as flat numbers, and the bindings of each zone: both are worked out once, not in every tick. */
export class IndiceZonas {
  caduco = true
  /** Zone hashes in rising order; the boxes of zone i lie between `desde[i]` and `desde[i + 1]`. */
  hashes = new Uint16Array(0)
  desde = new Uint32Array(1)
  cajas = new Float64Array(0)
  private de: Zonas | null = null
  private binds: readonly AtaduraViva[] = []
  private largo = 0
  private readonly porZona = new Map<number, AtaduraViva[]>()

  poner(zonas: Zonas): void {
    if (!this.caduco && this.de === zonas) return
    this.de = zonas
    this.caduco = false
    const lista = Object.entries(zonas)
      .map(([z, cajas]): [number, Caja[]] => [Number(z) & 0xffff, cajas])
      .sort((a, b) => a[0] - b[0])
    this.hashes = Uint16Array.from(lista, z => z[0])
    this.desde = new Uint32Array(lista.length + 1)
    const numeros: number[] = []
    lista.forEach(([, cajas], i) => {
      for (const [a, b] of cajas)
        for (let eje = 0; eje < 3; eje++) numeros.push(Math.min(a[eje], b[eje]), Math.max(a[eje], b[eje]))
      this.desde[i + 1] = numeros.length / NUMEROS_CAJA
    })
    this.cajas = Float64Array.from(numeros)
  }

  /** Whether zone `i` holds a point at one of two heights; all in mm. */
  contiene(i: number, x: number, z: number, y1: number, y2: number): boolean {
    const c = this.cajas
    for (let n = this.desde[i]; n < this.desde[i + 1]; n++) {
      const o = n * NUMEROS_CAJA
      if (x < c[o] || x >= c[o + 1] || z < c[o + 4] || z >= c[o + 5]) continue
      if ((y1 >= c[o + 2] && y1 < c[o + 3]) || (y2 >= c[o + 2] && y2 < c[o + 3])) return true
    }
    return false
  }

  /** Bindings for a zone, in the order in which they were made. The list stays as it is while they run. */
  ataduras(binds: readonly AtaduraViva[], zona: number): readonly AtaduraViva[] {
    if (binds !== this.binds || binds.length !== this.largo) {
      this.binds = binds
      this.largo = binds.length
      this.porZona.clear()
    }
    let lista = this.porZona.get(zona)
    if (!lista) {
      lista = binds.filter(b => b.zona === 0 || b.zona === zona)
      this.porZona.set(zona, lista)
    }
    return lista
  }
}

const alturas = (estado: number): Alturas =>
  estado & (ESTADO.GROUND | ESTADO.INTRUDE) ? TUMBADO : estado & ESTADO.SQUAT ? AGACHADO : DE_PIE

/** Keeps the set in rising order: whoever leaves several zones at once leaves them in that order, too. */
function recordar(dentro: Set<number>, zona: number): void {
  const siguientes = [...dentro].filter(z => z > zona)
  dentro.add(zona)
  for (const z of siguientes) {
    dentro.delete(z)
    dentro.add(z)
  }
}

/** One check of everybody against all zones. */
export function trampas(g: GuionVivo, orvek: Jugador, otros: readonly Rastreado[]): void {
  g.indice.poner(g.zonasVigentes())
  const corrida = g.corridas
  const alto = alturas(orvek.estado)
  revisar(g, HASH.ORVEK, orvek.pos, alto[0], alto[1], orvek)
  for (const o of otros) {
    // A restart has begun everything anew: the rest of this check belongs to the old run.
    if (g.corridas !== corrida) return
    revisar(g, o.nombre, o.pos, ALTO_OTROS, ALTO_OTROS, orvek)
  }
}

function revisar(g: GuionVivo, quien: number, pos: Punto, y1: number, y2: number, orvek: Jugador): void {
  const { indice } = g
  const corrida = g.corridas
  const x = pos.x * 1000
  const y = pos.y * 1000
  const z = pos.z * 1000
  let dentro = g.adentro.get(quien)
  if (!dentro) {
    dentro = new Set()
    // Who arrives in an exit hasn't entered it.
    if (quien === HASH.ORVEK)
      for (let i = 0; i < indice.hashes.length; i++)
        if (g.zonasSalida.has(indice.hashes[i]) && indice.contiene(i, x, z, y + y1, y + y2))
          dentro.add(indice.hashes[i])
    g.adentro.set(quien, dentro)
  }
  const { hashes } = indice
  for (let i = 0; i < hashes.length; i++) {
    if (!indice.contiene(i, x, z, y + y1, y + y2)) continue
    const estaba = dentro.has(hashes[i])
    if (!estaba) recordar(dentro, hashes[i])
    g.eventoTrampa(hashes[i], quien, estaba ? 2 : 1, orvek, pos)
    if (g.corridas !== corrida || indice.hashes !== hashes) return
  }
  if (!dentro.size) return
  for (const zona of dentro) {
    const i = hashes.indexOf(zona)
    if (i >= 0 && indice.contiene(i, x, z, y + y1, y + y2)) continue
    dentro.delete(zona)
    g.eventoTrampa(zona, quien, 0, orvek, pos)
    if (g.corridas !== corrida) return
  }
}

export function eventoTrampa(
  g: GuionVivo,
  zona: number,
  quien: number,
  modo: 0 | 1 | 2,
  orvek: Jugador | null,
  pos?: Punto,
): number {
  let n = 0
  const corrida = g.corridas
  for (const b of g.indice.ataduras(g.binds, zona)) {
    if (b.chara && b.chara !== quien) continue
    const ev = suceso(g, b, quien, modo, orvek)
    if (!ev || (b.ev && b.ev !== ev)) continue
    n++
    disparar(g, b, zona, quien, ev, pos)
    if (g.corridas !== corrida) break
  }
  return n
}

/**
 * Apart from `eventoTrampa`, which runs in every step for everybody who stands in a zone: there the closure would cost an
 * object each time.
 */
function disparar(
  g: GuionVivo,
  b: AtaduraViva,
  zona: number,
  quien: number,
  ev: number,
  pos: Punto | undefined,
): void {
  const args = [zona, quien, ev, aMm(pos?.x ?? 0), aMm(pos?.y ?? 0), aMm(pos?.z ?? 0), 0]
  const origen: Origen = { tipo: 'trampa', zona, quien, ev }
  const cuerpo: Cuerpo = b.k === 'b' ? { k: 'b', o: b.o } : { k: 'proc', o: b.o }
  if (b.t > 0) g.sumar(g.cola, { ...cuerpo, t: g.t + b.t, n: g.orden++, a: args, origen })
  else g.ejecutarDesde(origen, () => g.cuerpo(cuerpo, args, 'trap'))
}

/** Enter, leave or, for 0, nothing. Keeps the latch of conditional bindings, whoever wants the event. */
function suceso(g: GuionVivo, b: AtaduraViva, quien: number, modo: number, orvek: Jugador | null): number {
  const condicional = (b.flags & CONDICIONAL) !== 0
  const repite = (b.flags & REPITE) !== 0
  if (modo !== 0 && (!condicional || (quien === HASH.ORVEK && g.condicion(b, orvek)))) {
    if (!condicional) return modo === 1 || repite ? HASH.ENTRAR : 0
    if (b.disparada) return 0
    b.disparada = !repite
    return HASH.ENTRAR
  }
  if (condicional && !repite && !b.disparada) return 0
  b.disparada = false
  return HASH.SALIR
}

/** What standing free allows: moving, and in first person the look itself. */
const LIBRE = 0xfff44010
const LIBRE_PRIMERA = 0xfff4c011 | ESTADO.NORMAL_WATCH

export function condicion(b: AtaduraViva, orvek: Jugador | null): boolean {
  if (!(b.flags & CONDICIONAL)) return true
  if (!orvek) return false
  const { estado } = orvek
  if (b.flags & RUMBO) {
    const d = (orvek.dir - b.d[0]) & 0xfff
    if ((d > 2048 ? 4096 - d : d) > b.d[1]) return false
  }
  if (b.flags & POSTURA) {
    const bits = ESTADO_S[b.s] ?? 0
    const libre = orvek.primeraPersona && !(estado & ESTADO.INTRUDE) ? LIBRE_PRIMERA : LIBRE
    if (bits ? !(estado & bits) : estado & ~libre) return false
  }
  if (b.flags & BOTON && (estado & ESTADO.NOT_PLAYABLE || !(orvek.botones & BOTON_B[b.b & 3]))) return false
  return true
}

export function trampaDePie(g: GuionVivo, orvek: Jugador): boolean {
  const baja = ESTADO.SQUAT | ESTADO.GROUND
  if (!(orvek.estado & baja) || orvek.estado & ESTADO.INTRUDE) return false
  const { indice } = g
  indice.poner(g.zonasVigentes())
  const botones = PAD.CIRCULO | PAD.CRUZ | PAD.CUADRADO | PAD.TRIANGULO
  const ahora = { ...orvek, botones }
  const deP = { ...ahora, estado: orvek.estado & ~baja }
  const [x, y, z] = [orvek.pos.x * 1000, orvek.pos.y * 1000, orvek.pos.z * 1000]
  return g.binds.some(b => {
    if (!(b.flags & (POSTURA | BOTON)) || (b.chara && b.chara !== HASH.ORVEK)) return false
    if ((b.disparada && !(b.flags & REPITE)) || (b.ev && b.ev !== HASH.ENTRAR)) return false
    const i = indice.hashes.indexOf(b.zona)
    if (i < 0 || !indice.contiene(i, x, z, y + DE_PIE[0], y + DE_PIE[1])) return false
    return g.condicion(b, deP) && !g.condicion(b, ahora)
  })
}

/** The player's state as bits of `ESTADO`; the page adds `INTRUDE` in a duct. */
export const estadoOrvek = ({
  agachado = false,
  reptando = false,
  primeraPersona = false,
  moviendo = false,
  pared = false,
  caja = false,
  golpe = false,
} = {}): number =>
  (reptando ? ESTADO.GROUND : agachado ? ESTADO.SQUAT : 0) |
  (primeraPersona ? ESTADO.NORMAL_WATCH | ESTADO.WATCH : 0) |
  (moviendo ? ESTADO.MOVE : 0) |
  (pared ? ESTADO.CAUTION : 0) |
  (golpe ? ESTADO.CHECK_WALL : 0) |
  (caja ? ESTADO.CB_BOX : 0)
