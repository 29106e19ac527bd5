// Things of a case that answer: to a look from near by, to a knock, to whoever stands still and listens.
import { type Object3D, Vector3 } from 'three'
import { type ActorSala, type Cendral, enMetros, girar, numerosDe, opcionN, sinColision } from '../cendral'
import { rutaSegura } from '../comun/leer'
import { FPS, MM } from '../comun/unidades'

type Sentido = 'mira' | 'golpe' | 'oido'

export interface Pista {
  nombre: number
  p: Vector3
  /** Name of the one who lies there: it is his, and answers until he gets up. */
  duerme: number
  /** How near one must be, m. */
  cerca: number
  /** What each sense gets to hear; nothing without a number. */
  suena: Partial<Record<Sentido, number>>
  /** Ticks between two sounds for a listener. */
  cada: number
  /** The thing itself, and what comes to light by a look or a knock. */
  o: Object3D | null
  oculto: Object3D | null
  /** Ticks for which he has looked at it, and listened. */
  tMira: number
  tOido: number
  /** Ticks since it was struck, and since it has shown what it hides; −1 not yet. */
  tGolpe: number
  tSale: number
  activa: boolean
}

const CERCA = 1300 // mm
/** A look or a listener must last, ticks. */
const ATENTO = { mira: 20, oido: 30 } as const
/** Cosine of the widest angle between his eyes and the thing. */
const DE_FRENTE = 0.94
/** What was struck rocks; ticks, radians. */
const MECE = { dura: 20, cuanto: 0.09 } as const
/** What comes to light spreads in so many ticks. */
const SALE = FPS

const numero = (v: number | undefined) => (v ? v : undefined)

export async function armarPista(c: Cendral, a: ActorSala): Promise<Pista> {
  const cargar = async (ruta: string | undefined) =>
    ruta === undefined ? null : c.ctx.cargarGlb(ruta).then(sinColision, () => null)
  const [o, oculto] = await Promise.all([cargar(a.modelo), cargar(rutaSegura(a.opts.m?.[0]))])
  const p = enMetros(a.p)
  for (const cosa of [o, oculto]) {
    if (!cosa) continue
    cosa.position.copy(p)
    girar(cosa, a.d)
  }
  if (oculto) oculto.visible = false
  const [oido, cada = FPS] = numerosDe(a.opts, 'o')
  const suena = {
    mira: numero(opcionN(a.opts, 'v', 0)),
    golpe: numero(opcionN(a.opts, 'g', 0)),
    oido: numero(oido),
  }
  return {
    nombre: a.nombre,
    p,
    duerme: opcionN(a.opts, 'w', 0),
    cerca: opcionN(a.opts, 'r', CERCA) * MM,
    suena,
    cada: Math.max(1, cada),
    o,
    oculto,
    tMira: 0,
    tOido: 0,
    tGolpe: -1,
    tSale: -1,
    activa: true,
  }
}

const hacia = new Vector3()
const ojos = new Vector3()

const lejos = (k: Pista, p: Vector3): number => Math.hypot(k.p.x - p.x, k.p.z - p.z)

function responder(c: Cendral, k: Pista, sentido: Sentido): void {
  c.sonar(k.suena[sentido])
  if (sentido !== 'oido' && k.oculto && k.tSale < 0) k.tSale = 0
}

function laMira({ ctx: { camara } }: Cendral, k: Pista): boolean {
  camara.getWorldPosition(ojos)
  camara.getWorldDirection(hacia)
  const [x, z] = [k.p.x - ojos.x, k.p.z - ojos.z]
  return x * hacia.x + z * hacia.z > DE_FRENTE * Math.hypot(x, z) * Math.hypot(hacia.x, hacia.z)
}

/** One tick: does he look at it, does he listen? */
export function cuadroPista(c: Cendral, k: Pista): void {
  mover(k)
  const { J } = c
  if (!J || !k.activa) return
  const cerca = lejos(k, c.ctx.jugador.position) < k.cerca
  k.tMira = cerca && J.primeraPersonaVR?.() && laMira(c, k) ? k.tMira + 1 : 0
  if (k.tMira === ATENTO.mira) responder(c, k, 'mira')
  k.tOido = cerca && !J.ov.mov ? k.tOido + 1 : 0
  if (k.suena.oido && k.tOido >= ATENTO.oido && (k.tOido - ATENTO.oido) % k.cada === 0)
    responder(c, k, 'oido')
}

function mover(k: Pista): void {
  if (k.tGolpe >= 0) {
    const resta = 1 - k.tGolpe / MECE.dura
    if (k.o) k.o.rotation.z = resta > 0 ? MECE.cuanto * resta * Math.sin(k.tGolpe) : 0
    k.tGolpe = resta > 0 ? k.tGolpe + 1 : -1
  }
  if (k.tSale >= 0 && k.tSale < SALE && k.oculto) {
    const n = ++k.tSale / SALE
    k.oculto.visible = true
    k.oculto.scale.set(n, 1, n)
  }
}

/** He has struck there: the nearest thing in reach answers. */
export function golpearPista(c: Cendral, todas: readonly Pista[], p: Vector3): void {
  let k: Pista | null = null
  for (const otra of todas) {
    if (!otra.activa || !otra.suena.golpe || otra.tGolpe >= 0) continue
    if (lejos(otra, p) <= (k ? lejos(k, p) : otra.cerca)) k = otra
  }
  if (!k) return
  k.tGolpe = 0
  responder(c, k, 'golpe')
}
