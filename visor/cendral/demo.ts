// Rooms that play themselves, from a recorded pad: the tour through the first of them, and single missions of the bonus
// title. Any key cuts them.
import { CODIGO } from '../comun/codigos_sonido'
import { esNumero, lista, listaDe, registro, texto } from '../comun/leer'
import { mandoDemo, mandosCrudos } from '../controles'
import { PadDemo } from '../paddemo'
import { traerSi } from './archivos'
import type { Cendral } from './cendral'
import { MODO } from './constantes'

type Pasos = readonly (readonly [bits: number, ticks: number])[]

export interface DemoTec {
  i: number
  st: string
  /** One mission of the bonus title; else the tour through the rooms. */
  disco: boolean
  /** Ticks outside loads. */
  t: number
  /** Null while the recording comes. */
  pasos: Pasos | null
  pad: PadDemo | null
  /** What the game sees of the pad in this tick. */
  bits: number
  finPad: number | null
  tClear: number | null
  tFin: number | null
  cortar: boolean
  /** Buttons of the player's pads in the last tick. */
  antes: number | null
  ventanaCerrada: boolean
}

/** A single demonstration, as the bonus title has them. */
export interface DemoTitulo {
  clave: string
  st: string
  pasos: Pasos
}

/** Ticks for which nothing cuts, and after which a briefing that nobody will close closes itself. */
const SORDO = 10
const LEE = 45
/** Ticks until it goes on: after the goal, a failure, the end of the recording. */
const SIGUE = {
  disco: { clear: 90, derrota: 15, fin: 30 },
  vuelta: { clear: 300, derrota: 15, fin: 150 },
} as const
const BOTONES = 31

export const leerPasos = (v: unknown): Pasos =>
  listaDe(v, p => {
    const [bits, ticks] = lista(p)
    return esNumero(bits) && esNumero(ticks, 0, 100_000) ? ([bits & 0xffff, ticks] as const) : null
  })

export const leerDemos = (v: unknown): DemoTitulo[] =>
  listaDe(v, x => {
    const { clave, st, pasos } = registro(x)
    return typeof clave === 'string' ? { clave, st: texto(st), pasos: leerPasos(pasos) } : null
  })

/** Keys that only prepare others. */
const SOLA = /^(Shift|Control|Alt|Meta)/
const oyen = new WeakSet<Cendral>()

export function engancharCorteDemo(c: Cendral): void {
  if (oyen.has(c) || typeof addEventListener !== 'function') return
  oyen.add(c)
  const cortar = (e: Event) => {
    // A key that is still held from the menu was pressed there.
    if (c.demoTec && !(e instanceof KeyboardEvent && (e.repeat || SOLA.test(e.code)))) c.demoTec.cortar = true
  }
  addEventListener('keydown', cortar, true)
  addEventListener('pointerdown', cortar, true)
}

function poner(c: Cendral, i: number, st: string, disco: boolean, pasos: Pasos | null): DemoTec {
  c.demoTec?.pad?.cortar(false)
  const d: DemoTec = {
    i,
    st,
    disco,
    t: 0,
    pasos,
    pad: null,
    bits: 0,
    finPad: null,
    tClear: null,
    tFin: null,
    cortar: false,
    antes: null,
    ventanaCerrada: false,
  }
  c.demoTec = d
  mandoDemo(() => (c.demoTec === d ? d.bits : null))
  c.engancharCorteDemo()
  return d
}

/** The tour, from its room of that number on. Past the last one it ends. */
export function empezarDemo(c: Cendral, i: number): void {
  const st = c.datosMenu?.recorrido[i]
  if (st === undefined) {
    c.salirDemo()
    return
  }
  const d = poner(c, i, st, false, null)
  void traerSi(c, `guion/paddemo/${st}_0000.json`).then(v => {
    d.pasos = leerPasos(registro(v).pasos)
  })
  c.carrera = null
  void c.cargarSala(st, MODO.demostracion, { demo: true })
}

/** The next of the bonus title's own; false when there is none. */
export function empezarDemoTitulo(c: Cendral): boolean {
  const { demosTitulo } = c
  const i = c.sigDemo % Math.max(1, demosTitulo.length)
  const que = demosTitulo[i]
  if (!que) return false
  c.sigDemo = i + 1
  poner(c, i, que.st, true, que.pasos)
  c.volverTitulo = 1
  void c.cargarMision(que.clave, { demo: true })
  return true
}

/** Of pads, and of the headset's controllers, which no list of pads has. */
function apretados({ ctx }: Cendral): number {
  let bits = 0
  const sumar = (m: Pick<Gamepad, 'buttons'> | null | undefined) => {
    for (let i = 0; i < BOTONES; i++) if (m?.buttons[i]?.pressed) bits |= 1 << i
  }
  for (const m of mandosCrudos()) sumar(m)
  for (const { gamepad } of ctx.renderer?.xr.getSession()?.inputSources ?? []) sumar(gamepad)
  return bits
}

function corta(c: Cendral, d: DemoTec): boolean {
  const ahora = apretados(c)
  const nuevo = d.antes !== null && (ahora & ~d.antes) !== 0
  d.antes = ahora
  const si = d.cortar || nuevo
  // What comes too early is dropped, not kept for later.
  d.cortar = false
  return si && d.t > SORDO
}

export function cuadroDemoTec(c: Cendral): void {
  const d = c.demoTec
  if (!d) return
  if (c.estado === 'off') {
    soltarDemo(c)
    return
  }
  if (corta(c, d)) {
    c.salirDemo()
    return
  }
  if (c.estado === 'cargando') return
  d.t++
  if (c.estado === 'ventana' && d.t > LEE && !d.ventanaCerrada) {
    d.ventanaCerrada = true
    c.cerrarVentana()
  }
  tocar(c, d)
  seguir(c, d)
}

function tocar(c: Cendral, d: DemoTec): void {
  const listo = c.estado === 'juego' || (!d.disco && c.estado === 'intro')
  if (!d.pad && listo && d.pasos?.length) {
    d.pad = new PadDemo()
    d.pad.iniciarControl(
      { nombre: 0, opts: { s: d.pasos.flat() } },
      {
        st: d.st,
        alTerminar() {
          d.finPad = d.t
        },
      },
    )
  }
  d.bits = 0
  if (!d.pad?.activo || c.estado === 'clear') return
  d.pad.paso()
  d.bits = d.pad.bits
}

function seguir(c: Cendral, d: DemoTec): void {
  const espera = d.disco ? SIGUE.disco : SIGUE.vuelta
  let desde = d.finPad
  let cuanto: number = espera.fin
  if (c.estado === 'clear') {
    d.pad?.cortar(false)
    desde = d.tClear ??= d.t
    cuanto = espera.clear
  } else if (c.estado === 'derrota') {
    desde = d.tFin ??= d.t
    cuanto = espera.derrota
  }
  if (desde === null || d.t - desde < cuanto) return
  if (d.disco) c.salirDemo()
  else c.empezarDemo(d.i + 1)
}

/** The player has his own pad again. */
export function soltarDemo(c: Cendral): void {
  c.demoTec?.pad?.cortar(false)
  c.demoTec = null
  mandoDemo(null)
}

export function salirDemo(c: Cendral): void {
  soltarDemo(c)
  if (c.estado === 'off') return
  c.ctx.sonido?.codigo(CODIGO.cortaBucles)
  void c.abrirMenu()
}
