// A call runs as one task: it sleeps whenever the player, a portrait or a voice has to come first, and says what it
// wants from the screen in `cs.estado`.
import { hex4 } from '../comun/hash'
import { mensajeDe, registrarError } from '../comun/registro'
import { idioma } from '../idioma'
import { fuenteDe } from '../letras'
import { HASH, type Valor, valorZSL } from '../vocast_zsl'
import { ladosNuevos } from './caras'
import { type Cara, type Evento, type ImagenesCara, leerLlamada, recorrer, type TipoEvento } from './llamada'
import {
  type EstadoLlamada,
  type LlamadaCargada,
  type LlamadaEnCurso,
  type LlamadaExtra,
  type Peticion,
  PIDE,
  SIN_VOCES,
} from './tipos'
import type { Vocast } from './vocast'

/** The waiting task, and whether somebody woke it before it slept. */
export interface Sueño {
  /**
   * Resolver of the promise on which the task sleeps; null while nobody sleeps.
   */
  seguir: (() => void) | null
  /**
   * A wake that found no sleeper; the next `dormir` uses it up and returns at once.
   */
  pendiente: boolean
}

/**
 * So many voices, the first in file order, are asked for before the call begins.
 */
const ADELANTO = 2
const MS_POR_TICK = 33

export const estadoNuevo = (): EstadoLlamada => ({
  llamada: null,
  estado: PIDE.nada,
  texto: '',
  enBloque: false,
  subtitulos: null,
  sinVoz: 0,
  flags: 0,
  opciones: [],
  indice: 0,
  guardar: null,
  tareaViva: false,
  listas: false,
  lados: ladosNuevos(),
})

// ---- Loading

export async function iniciarLlamada(
  v: Vocast,
  freq: number,
  code: number,
  extra: LlamadaExtra | null,
): Promise<void> {
  // The load writes into this record and not through `v.cs`, so one that ends late cannot touch a
  // call begun after it.
  const llamada: LlamadaEnCurso = { cargando: true, freq, code, datos: null, error: null }
  v.cs = estadoNuevo()
  v.cs.llamada = llamada
  // Portrait requests of the call before must not reach the new one's faces.
  for (const p of v.pedidos) p.activo = false
  try {
    // Only the low 24 bits name the file: 0x5000007 reads `7.json`.
    const datos = await cargarLlamada(v, code & 0xffffff, extra)
    for (const vox of datos.vocesOrden.slice(0, ADELANTO)) void v.voces.cargar(vox, datos.idioma)
    llamada.datos = datos
  } catch (e) {
    llamada.error = mensajeDe(e)
    registrarError('vocast', llamada.error)
  }
  // Comes last, after success and failure alike: whoever sees `cargando` false finds `datos` or
  // `error` already set.
  llamada.cargando = false
}

async function cargarLlamada(v: Vocast, n: number, extra: LlamadaExtra | null): Promise<LlamadaCargada> {
  await idioma.iniciar()
  const k = extra ? 'en' : idioma.texto
  // A translated file that is absent or unreadable is no error: null leads on to the radio's own
  // file. A call from elsewhere counts as English and is not looked up here.
  const suya =
    k === 'en' ? null : await traer(`${idioma.carpeta(k)}vocast/llamadas/${n}.json`).catch(() => null)
  const url = extra?.url ?? `${v.base}llamadas/${n}.json`
  // Failing here rejects the whole load, and `iniciarLlamada` turns that into `error`.
  const archivo = leerLlamada(suya ?? (await traer(url)))
  const fuente = suya ? `${idioma.carpeta(k)}vocast/ui/` : extra?.fuente
  const eventos = [...recorrer(archivo.eventos)]
  // A set, so that a face used in many lines is loaded once. Face 5 has the key '0005'; 0 or none
  // asks for nothing.
  const codigos = new Set(eventos.flatMap(e => ('cara' in e && e.cara ? [hex4(e.cara)] : [])))
  const [fuenteTablero, ...caras] = await Promise.all([
    fuente ? fuenteDe(fuente) : null,
    ...[...codigos].map(async c => [c, await cargarCara(v, archivo.caras.get(c))] as const),
  ])
  return {
    ...archivo,
    idioma: suya ? k : 'en',
    fuenteTablero,
    vocesOrden: eventos.flatMap(e => (e.tipo === 'voz' && e.vox > 0 ? [e.vox] : [])),
    imagenes: new Map(caras.flatMap(([c, imagenes]) => (imagenes ? [[c, imagenes]] : []))),
  }
}

async function traer(url: string): Promise<unknown> {
  const r = await fetch(url)
  // `fetch` does not reject on a 404, so the status has to be looked at here.
  if (!r.ok) throw new Error(`llamada ${url}: ${r.status}`)
  return r.json()
}

async function imagen(url: string): Promise<HTMLImageElement | null> {
  try {
    const img = new Image()
    img.src = url
    // Waits until the picture can be drawn. A failure gives null instead of rejecting, or one
    // missing picture would bring down the whole `Promise.all` of the call.
    await img.decode()
    return img
  } catch {
    registrarError('vocast', `no picture ${url}`)
    return null
  }
}

async function cargarCara(v: Vocast, cara: Cara | undefined): Promise<ImagenesCara | null> {
  if (!cara) return null
  const una = (archivo: string) => imagen(`${v.base}caras/${cara.carpeta}/${archivo}`)
  // Keeps the places: an entry without a name becomes null at its own index, so that pictures and
  // list still match by number.
  const varias = <T>(lista: readonly T[], nombre: (x: T, n: number) => string | null | undefined) =>
    Promise.all(
      lista.map((x, n) => {
        const archivo = nombre(x, n)
        return archivo ? una(archivo) : null
      }),
    )
  if (cara.tipo === 'completa')
    return { base: null, ojos: [], boca: [], cuadros: await varias(cara.cuadros, c => c.img) }
  const [base, ojos, boca] = await Promise.all([
    una('base.png'),
    varias(cara.ojos, (p, n) => p && `ojos_${n}.png`),
    varias(cara.boca, (p, n) => p && `boca_${n}.png`),
  ])
  return { base, ojos, boca, cuadros: [] }
}

// ---- Running

export function arrancarTarea(v: Vocast): void {
  const { cs } = v
  // What the last task left is dropped. A stale `pendiente` would let the new task run through its
  // first sleep.
  v.sueño.seguir = null
  v.sueño.pendiente = false
  const datos = cs.llamada?.datos
  if (!datos) {
    cs.estado = PIDE.fin
    return
  }
  // From here on `viva` is false for every older task.
  const id = ++v.tareaId
  v.tablero.zen1 = datos.glifosBytes
  const fuente = datos.fuenteTablero ?? v.fuente
  if (fuente) v.tablero.f = fuente
  // Clears bit 0 and keeps the rest, `SIN_VOCES` among them: 0x101 becomes 0x100. It has to
  // precede `correr`, which runs at once up to its first wait.
  Object.assign(cs, { tareaViva: true, enBloque: false, flags: datos.flags & ~1, estado: PIDE.nada })
  void correr(v, datos.eventos, id)
}

async function correr(v: Vocast, eventos: readonly Evento[], id: number): Promise<void> {
  try {
    await v.ejecutarBloque(eventos, id)
  } catch (e) {
    registrarError('vocast', `llamada: ${mensajeDe(e)}`)
  }
  // A task that was overtaken must not end its successor's call. After an error of its own,
  // though, the call does end in `PIDE.fin`.
  if (v.tareaId !== id) return
  v.cs.estado = PIDE.fin
  v.cs.tareaViva = false
}

const viva = (v: Vocast, id: number): boolean => v.tareaId === id && v.abierto

export async function ejecutarBloque(v: Vocast, eventos: readonly Evento[], id: number): Promise<void> {
  for (const ev of eventos) {
    // Looked at before each event: a task woken after the screen closed stops here, with the rest
    // of its events undone.
    if (!viva(v, id)) return
    const espera = v.comando(ev, id)
    // Events that return nothing are followed at once, with no turn given up between them.
    if (espera) await espera
  }
}

export function dormir({ sueño }: Vocast): Promise<void> {
  if (sueño.pendiente) {
    sueño.pendiente = false
    return Promise.resolve()
  }
  return new Promise(seguir => {
    sueño.seguir = seguir
  })
}

/** The task goes on after the ticks of this frame, never within the one that woke it. */
export function despertarTarea({ cs, sueño }: Vocast, reset: boolean): void {
  if (!cs.tareaViva) return
  if (reset) cs.estado = PIDE.nada
  const { seguir } = sueño
  // Cleared before the call, so that a second wake is kept in `pendiente` and not spent on the
  // same sleeper.
  sueño.seguir = null
  if (seguir) seguir()
  else sueño.pendiente = true
}

/** Asks the state machine for something and sleeps until it is done. */
function pedir(v: Vocast, que: Peticion): Promise<void> {
  v.cs.estado = que
  return v.dormir()
}

// ---- Events

type Comandos = { [T in TipoEvento]: (v: Vocast, ev: Evento<T>, id: number) => Promise<void> | void }

const ladoDe = (personaje: number): 0 | 1 => (personaje === HASH.ORVEK ? 1 : 0)
const valor = (v: Vocast, x: Parameters<typeof valorZSL>[1]): Valor => valorZSL(v.guion.vars, x)

/**
 * A handler returns a promise when the next event has to wait for it, and nothing otherwise.
 */
const COMANDOS: Comandos = {
  async hablar(v, { personaje, cara, frames, t }) {
    v.cs.texto = t
    // From one frame up the portrait must finish its change before the line is shown.
    const espera = frames >= 1
    v.pedirCara(ladoDe(personaje), personaje, cara, frames, espera)
    if (espera) await v.dormir()
    await pedir(v, PIDE.linea)
  },
  cara(v, { personaje, cara, frames, espera }) {
    v.pedirCara(ladoDe(personaje), personaje, cara, frames, espera)
    if (espera) return v.dormir()
  },
  async voz(v, { vox, eventos }, id) {
    const { cs } = v
    const conVoz = !(cs.flags & SIN_VOCES)
    if (conVoz) {
      // Not awaited: the voice plays while the lines of its block run below.
      void v.iniciarVoz(vox, eventos)
      cs.enBloque = true
    }
    await v.ejecutarBloque(eventos, id)
    if (!conVoz || !viva(v, id)) return
    cs.enBloque = false
    // The block may end before the voice does; the next event waits until the voice is gone or at
    // −1.
    while (viva(v, id) && v.voz && v.voz.estado !== -1) await v.cuadros(2)
  },
  contacto(v, { freq, nombre }) {
    v.guion.memoria.poner(freq, nombre)
  },
  async guardar(v, { area, nombres }) {
    const n = valor(v, area)
    // An area that does not come out as a number is stored as 0.
    v.cs.guardar = { area: typeof n === 'number' ? n : 0, nombres }
    await pedir(v, PIDE.guardar)
    // After the save page the voices of the call are heard again.
    v.cs.flags &= ~SIN_VOCES
  },
  sonido(v, { sub, codigo, fuerza, frames }) {
    if (sub === 'se') sonar(v, codigo >>> 0)
    if (sub !== 'vibracion') return
    if (fuerza > 0) v.op.vibrar?.(frames * MS_POR_TICK)
    // Holds the task for half the frames, rounded up: 5 give 3, a negative number none.
    return v.cuadros(Math.ceil(Math.max(0, frames) / 2))
  },
  pregunta(v, { opciones }) {
    v.cs.opciones = opciones
    v.cs.indice = 0
    return pedir(v, PIDE.pregunta)
  },
  if(v, { ramas }, id) {
    // The first branch that holds wins. One with a null condition holds for whatever reaches it,
    // and if none holds nothing runs.
    const rama = ramas.find(({ cond }) => cond === null || Boolean(valor(v, cond)))
    return rama && v.ejecutarBloque(rama.eventos, id)
  },
  switch(v, ev, id) {
    const x = valor(v, ev.valor)
    // An exact match comes first, wherever the null case stands in the list; that one takes the
    // rest.
    const caso = ev.casos.find(c => c.caso === x) ?? ev.casos.find(c => c.caso === null)
    return caso && v.ejecutarBloque(caso.eventos, id)
  },
  randswitch(v, { total, casos }, id) {
    // A total of 0 would make the remainder NaN; 1 in its place gives 0.
    let r = Math.floor(Math.random() * 0x8000) % (total || 1)
    const caso = casos.find(({ peso }) => (r -= peso) < 1)
    return caso && v.ejecutarBloque(caso.eventos, id)
  },
  eval(v, { expr }) {
    valor(v, expr)
  },
}

/**
 * 0x1000012 goes to the music, 16 to the effects, 0x5000007 to `sonido`. The caller has made the
 * code unsigned, so a negative one cannot pass for a small effect number.
 */
function sonar(v: Vocast, c: number): void {
  if (c >>> 24 === 1) v.op.musica?.(c)
  else if (c < 0x100) v.se(c)
  else v.op.sonido?.(c)
}

export function comando<T extends TipoEvento>(v: Vocast, ev: Evento<T>, id: number): Promise<void> | void {
  return COMANDOS[ev.tipo](v, ev, id)
}
