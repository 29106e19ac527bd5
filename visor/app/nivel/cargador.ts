// Loads a stage: takes the old one down, builds the new one step by step, and ends in a stage that can be
// played or in a message with a retry. A newer request stops an older one at its next step.
import { Color, Mesh, type Object3D, SkinnedMesh } from 'three'
import { leerArchivo, leerNecesario } from '../../comun/archivo'
import { nombreSeguro } from '../../comun/leer'
import { fijar } from '../../comun/matrices'
import { mensajeDe, registrar, registrarError } from '../../comun/registro'
import type { Actor, Entrada, LuzNivel, Nivel, Zqc } from '../../comun/tipos_nivel'
import { MM } from '../../comun/unidades'
import { decir, type Frase } from '../../idioma'
import { fallo, pantallaCarga, telon } from '../avisos'
import { cam, mundo, R, scene } from '../escena_base'
import { E, type Modo } from '../estado'
import { ponerModo } from '../modos'
import { componentes } from '../orden'
import { crearActor } from './actores'
import { construirColisiones, recalcular, soltarColisiones } from './colisiones'
import { leerIndice } from './indice'
import { leerNivel, leerZqc, unirZqc } from './leer_nivel'
import { juntarCosas, juntarMapas, soltarMapas } from './mapa_junto'
import { aplicarLuz, luzDelLugar, soltarTintes } from './materiales'
import { adelantarModelos, cargar, exigirModelos, juntos, liberarCache } from './modelos'

/** A newer request came: what this load built is taken down again, without a word to the player. */
class Cancelada extends Error {}

/** Continues only while this load is the newest. */
export type Vigente = <T>(espera: Promise<T> | T) => Promise<T>

/** What a step of the load gets to know. */
export interface Carga {
  nivel: Nivel
  entrada: Entrada
  /** Actors to build now, in the order of the record. */
  actores: Actor[]
  vigente: Vigente
}

export const ganchosCarga = {
  /** Leaves out actors that somebody else will build. */
  filtrar: (_st: string, actores: Actor[]): Actor[] => actores,
  /** Plays a stage that only shows scenes, and answers the one that it leads to; null for any other. */
  transito: async (_st: string, _entrada: Entrada): Promise<string | null> => null,
}

let pedido = 0

/** Part of the bar that each stretch of the load fills; the rest comes when the stage can be played. */
const BARRA = { registro: 5, piezas: 60, actores: 85, componentes: 95 }

/** Files and parsed collision of the running stage, by name. */
const archivosZqc = new Map<string, Zqc | null>()
/** Records read ahead while the player was still elsewhere. */
export const adelantados = new Map<string, Promise<unknown>>()

const traer = (ruta: string): Promise<unknown> => adelantados.get(ruta) ?? leerArchivo(ruta)

export async function zqc(archivo: string): Promise<Zqc | null> {
  const hay = archivosZqc.get(archivo)
  if (hay !== undefined) return hay
  // What was to be read ahead may have failed since.
  const datos = (await adelantados.get(archivo)) ?? (await leerNecesario(archivo))
  const leido = leerZqc(datos, archivo)
  // A file that can't be read at all has been named already.
  if (datos !== null && !leido) registrarError('carga', `${archivo}: no collision file`)
  archivosZqc.set(archivo, leido)
  return leido
}
/** The same, when the stage has it already. */
export const zqcCargado = (archivo: string): Zqc | null => archivosZqc.get(archivo) ?? null

/** Empties the stage. Model geometry belongs to the cache; only what the page made itself is freed here. */
export function limpiar(): void {
  Object.assign(E.orvekScript, { frenado: false, sinPad: false, destino: null, motion: null })
  E.padGuion.suelto = false
  for (const c of componentes('soltar')) {
    try {
      c.soltar?.()
    } catch (e) {
      registrarError('carga', `tear-down: ${mensajeDe(e)}`)
    }
  }
  soltarTintes()
  for (const mx of E.mezcladores) {
    mx.stopAllAction()
    mx.uncacheRoot(mx.getRoot())
  }
  E.mezcladores.length = 0
  E.guardias.length = 0
  E.items.length = 0
  E.salidas = []
  E.zakoPisos.length = 0
  soltarColisiones()
  soltarMapas()
  mundo.traverse(o => {
    if (o instanceof Mesh && o.userData.propio) o.geometry.dispose()
    // The texture of its bones is its own.
    if (o instanceof SkinnedMesh) o.skeleton.dispose()
  })
  mundo.clear()
  archivosZqc.clear()
  E.nivel = null
  E.hz = null
}

/** Ends the stage, and a load that is under way: the page stands without one. */
export async function dejarEscenario(): Promise<void> {
  const mio = ++pedido
  await E.cargaNivel
  if (mio !== pedido) return
  limpiar()
  liberarCache()
  terminar()
}

/** Asks for a stage by its id. Resolves when it stands, was replaced by a newer request, or has failed. */
export function cargarEscenario(destino: string, entrada: Entrada = {}): Promise<void> {
  return enTurno(
    async vigente => {
      const st = (await vigente(ganchosCarga.transito(destino, entrada))) ?? destino
      registrar('carga', `escenario ${st}${entrada.desde ? ` (desde ${entrada.desde})` : ''}`)
      for (const c of componentes('precargar')) c.precargar?.(st, entrada)
      if (!nombreSeguro(st)) throw new Error('not a stage')
      await vigente(E.partida?.alSalirEscenario())
      limpiar()
      liberarCache()
      // Also when there is no record: the side menu is the way on then.
      ponerModo('escenarios')
      const nivel = leerNivel(await vigente(traer(`niveles/${st}/nivel.json`)), st)
      if (!nivel) throw new Error(`niveles/${st}/nivel.json is missing or broken`)
      await construir(nivel, entrada, vigente)
    },
    destino,
    () => void noCargo(destino, entrada),
  )
}

const NO_ABRE: Frase = { en: 'This could not be opened.', es: 'No se pudo abrir.' }

/** The same for a place that is no stage: the museum, the catalogue. `tarea` finds the world empty and fills it. */
export function cargarLugar(modo: Modo, tarea: (vigente: Vigente) => Promise<void>): Promise<void> {
  return enTurno(
    async vigente => {
      limpiar()
      liberarCache()
      ponerLuz(null)
      ponerModo(modo)
      await tarea(vigente)
    },
    modo,
    () => fallo(decir(NO_ABRE), () => void cargarLugar(modo, tarea), nadaMas()),
  )
}

/** Builds the world from a record that the caller already has, after the old one is gone. */
export function cargarNivel(nivel: Nivel, entrada: Entrada = {}): Promise<void> {
  return enTurno(
    vigente => {
      ponerModo('escenarios')
      return construir(nivel, entrada, vigente)
    },
    nivel.id,
    () => void noCargo(nivel.id, entrada),
  )
}

/** The same in place of whatever stands. Rejects without a word to the player: who asks has a way on of his own. */
export async function cargarSala(nivel: Nivel): Promise<void> {
  await enTurno(
    vigente => {
      limpiar()
      liberarCache()
      ponerModo('escenarios')
      return construir(nivel, {}, vigente)
    },
    nivel.id,
    () => {},
  )
  if (E.nivel !== nivel) throw new Error(`${nivel.id} doesn't stand`)
}

/** Answers whether nothing has been asked for since now. */
export function nadaMas(): () => boolean {
  const mio = pedido
  return () => mio === pedido
}

/** Says so, and offers to try again. */
export async function noCargo(st: string, entrada: Entrada): Promise<void> {
  const sigue = nadaMas()
  const { escenarios } = await leerIndice()
  const nombre = escenarios.find(e => e.id === st)?.nombre ?? st
  if (sigue()) fallo(decir(noSeCargo(nombre)), () => void cargarEscenario(st, entrada), sigue)
}

const noSeCargo = (nombre: string): Frase => ({
  en: `${nombre} could not be loaded.`,
  es: `No se pudo cargar: ${nombre}.`,
})

/** One load at a time. The running one notices at its next step that it is no longer wanted. */
function enTurno(tarea: (v: Vigente) => Promise<void>, que: string, alFallar: () => void): Promise<void> {
  const mio = ++pedido
  const vigente: Vigente = async espera => {
    const r = await espera
    if (mio !== pedido) throw new Cancelada()
    return r
  }
  const anterior = E.cargaNivel
  let empieza = false
  const carga = (async () => {
    await anterior
    if (mio !== pedido) return
    const inicio = performance.now()
    performance.clearMeasures('carga')
    pantallaCarga.mostrar()
    try {
      await tarea(vigente)
      pantallaCarga.alAcabar()
      await vigente(calentar())
      registrar('carga', `${que} listo en ${((performance.now() - inicio) / 1000).toFixed(1)} s`)
      terminar()
      performance.measure('carga', { start: inicio })
      empieza = true
    } catch (e) {
      limpiar()
      if (e instanceof Cancelada) {
        registrar('carga', `${que} cancelada`)
        return
      }
      registrarError('carga', `${que}: ${mensajeDe(e)}`)
      terminar()
      alFallar()
    }
  })()
  E.cargaNivel = carga
  void carga.then(() => {
    if (E.cargaNivel !== carga) return
    E.cargaNivel = null
    const { nivel, entradaActual } = E
    if (empieza && nivel) for (const c of componentes('empezar')) c.empezar?.(nivel, entradaActual ?? {})
  })
  return carga
}

function terminar(): void {
  pantallaCarga.progreso(100)
  pantallaCarga.ocultar()
  telon(0)
  E.cambiando = false
}

/** Runs tasks side by side and moves the bar from one mark to the next. */
export async function conBarra(
  tareas: Promise<unknown>[],
  desde: number,
  hasta: number,
  vigente: Vigente,
): Promise<void> {
  let hechas = 0
  const una = () => pantallaCarga.progreso(desde + ((hasta - desde) * ++hechas) / tareas.length)
  await vigente(Promise.all(tareas.map(t => t.then(una, una))))
}

/** The maps on show, the main one first: its routes and groups keep their numbers when files are joined. */
export function mapasVisibles(nv: Nivel) {
  const orden = [nv.principal, ...nv.visibles.filter(id => id !== nv.principal)]
  return orden.flatMap(id => (nv.visibles.includes(id) ? (nv.mapas.find(m => m.id === id) ?? []) : []))
}

async function construir(nivel: Nivel, pedida: Entrada, vigente: Vigente): Promise<void> {
  try {
    await levantar(nivel, pedida, vigente)
  } catch (e) {
    if (!(e instanceof Cancelada)) E.partida?.alFallarCarga(nivel.id)
    throw e
  }
}

async function levantar(nivel: Nivel, pedida: Entrada, vigente: Vigente): Promise<void> {
  const sigue = nadaMas()
  const mapas = mapasVisibles(nivel)
  const rutas = mapas.flatMap(m => m.piezas)
  adelantarModelos(rutas)
  pantallaCarga.progreso(BARRA.registro)
  E.nivel = nivel
  luzDelLugar()
  E.sujetan.clear()
  E.hayPisoSeguro = false
  E.tAire = 0
  E.tNivel = 0
  E.esperaSalida = false
  const selector = document.getElementById('esc-sel')
  if (selector instanceof HTMLSelectElement) selector.value = nivel.id

  // The session knows where and how the player comes back.
  const guardada = await vigente(E.partida?.alEntrarEscenario(nivel.id, pedida))
  const entrada: Entrada = { ...pedida, ...guardada?.entrada }
  E.entradaActual = entrada
  const actores = E.partida ? E.partida.filtrarActores(nivel.actores) : nivel.actores.filter(a => !a.evento)
  const [r, g, b] = nivel.juego.fondo
  scene.background = new Color().setRGB(r / 255, g / 255, b / 255, 'srgb')
  ponerLuz(nivel.luz ?? null)

  const c: Carga = { nivel, entrada, actores, vigente }
  for (const k of componentes('preparar')) await vigente(k.preparar?.(c))

  const colisiones = Promise.all(mapas.flatMap(m => m.zqc_json.map(zqc)))
  const piezas = mapas.flatMap(m => m.piezas.map((url, i) => ponerPieza(url, m.id, m.modelos[i], sigue)))
  const llegan = juntos.avisar?.(rutas, piezas)
  await conBarra([colisiones, ...(llegan ?? piezas)], BARRA.registro, BARRA.piezas, vigente)
  juntarMapas(await vigente(Promise.all(piezas)))
  exigirModelos()
  const archivos = (await colisiones).filter(z => z !== null)
  E.hz = archivos.length ? unirZqc(archivos) : null
  construirColisiones(archivos)
  templar()

  // Timed actors come later, from the stage's agenda.
  const ahora = ganchosCarga.filtrar(nivel.id, actores).filter(a => !(a.t && a.t > 0))
  const hechos = ahora.map(crearActor)
  avisarCosas(ahora, hechos)
  await conBarra(hechos, BARRA.piezas, BARRA.actores, vigente)
  juntarCosas(E.items.map(i => i.obj))
  recalcular()
  E.salidas = nivel.salidas.map(s => ({ ...s, cajas: s.cajas.map(enMetros) }))
  aplicarLuz()

  for (const k of componentes('construir')) await vigente(k.construir?.(c))
  // Before the story begins, and once more when it has made what it needs.
  exigirModelos()
  pantallaCarga.progreso(BARRA.componentes)
  for (const k of componentes('entrar')) await vigente(k.entrar?.(c))
  exigirModelos()
}

/** The models of what can be picked up share an atlas. */
function avisarCosas(actores: readonly Actor[], hechos: readonly Promise<unknown>[]): void {
  const cosas = actores.flatMap(({ tipo, modelo }, i) =>
    tipo === 'ITEM' && modelo ? { modelo, hecho: hechos[i] } : [],
  )
  juntos.avisar?.(
    cosas.map(c => c.modelo),
    cosas.map(c => c.hecho),
  )
}

/** Exits reach a little further than their boxes. */
const HOLGURA_SALIDA = 0.1

function enMetros([min, max]: Nivel['salidas'][number]['cajas'][number]) {
  const v = (p: number[], d: number) => ({ x: p[0] * MM + d, y: p[1] * MM + d, z: p[2] * MM + d })
  return { min: v(min, -HOLGURA_SALIDA), max: v(max, HOLGURA_SALIDA) }
}

/** Adds one piece of a map, unless the stage that wanted it has gone meanwhile. */
export async function ponerPieza(
  url: string,
  mapa: number,
  pieza: number | undefined,
  sigue: () => boolean,
): Promise<Object3D | null> {
  // The loader has logged a model that failed. Whether the stage can do without it, `exigirModelos` knows.
  const o = await cargar(url).catch(() => null)
  if (!o || !sigue()) return null
  o.userData.mapa = mapa
  o.userData.pieza = pieza
  mundo.add(o)
  fijar(o)
  return o
}

/** The light on characters, and where their shadows fall. */
export function ponerLuz(luz: LuzNivel | null): void {
  E.luzNivel = luz
  E.dirSombra.set(-0.3, -0.8, -0.5)
  const dir = luz?.main?.[0]
  if (dir) {
    E.dirSombra.set(dir[0], dir[1], dir[2]).normalize()
    if (E.dirSombra.y > -0.5) E.dirSombra.y = -0.5
    // Shadows of a light straight above would hide below the body.
    if (E.dirSombra.y < -0.92) {
      E.dirSombra.x += 0.28
      E.dirSombra.z += 0.18
    }
  }
  E.dirSombra.normalize()
}

/** Shaders and textures get ready behind the loading screen, so that the first frames don't stall. */
let calentar: () => Promise<void> = async () => {
  await R.compileAsync(scene, cam)
}
/** Begins with it when the ground stands. */
let templar = (): void => {}
export const ponerCalentador = (fn: () => Promise<void>, antes: () => void): void => {
  calentar = fn
  templar = antes
}
