// The mode without pictures, for its tests: rules that are real, files from a table, and a page that only listens.
import { Group, Object3D, PerspectiveCamera } from 'three'
import { vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import type { Registro } from '../comun/leer'
import { Inventario } from '../inventario'
import type { Guardia, Juego } from '../juego'
import { juegoPrueba, suelo, zqc } from '../juego/maqueta'
import { Cendral } from './cendral'
import type { ContextoCendral, Sucesos } from './tipos'

/**
 * An event that isn't named here never reaches `sucesos`.
 */
const SUCESOS = ['menu', 'sala', 'inicio', 'meta', 'clear', 'derrota', 'salir', 'record', 'girar'] as const

const items = Array.from({ length: 120 }, () => ({ vec: [-1, -1, -1, -1], page: -1, morph: -1, rec: -1 }))
/**
 * A choice is the index in `entradas`: 0 leaves the mode, 1 loads room a in mode 0, 2 starts the
 * demo. The only ranking key is the one for progress, so the menu gets an empty list of records.
 */
const MENU = {
  entradas: [{ tipo: 'titulo' }, { st: 'a', modo: 0 }, { tipo: 'demo' }],
  orden: ['a', 'b', 'c'],
  rankings_menu: ['progreso'],
}
const ITEMS = { items, paginas: [{ primero: 0, n: 9, cursor: 3, padre: -1 }], texturas: {} }

/** Pictures never come. */
class ImagenRota extends EventTarget {
  /**
   * The error comes from a timer, so handlers attached after `src` is set still hear it.
   */
  set src(_ruta: string) {
    setTimeout(() => this.dispatchEvent(new Event('error')))
  }
}

/** `vr`: the rules block; the goal lies 9 m from where the player stands. */
export const sala = (vr: Registro = {}, actores: Registro[] = []): Registro => ({
  id: 'vr_a',
  actores,
  vr: { meta: { p: [9000, 1000, 0] }, ...vr },
})

export interface Montaje {
  /** By path; a function is asked when the file is. */
  archivos?: Record<string, unknown>
  guardias?: Guardia[]
  /**
   * Spread last over the default context, so a test replaces just the members it names.
   */
  ctx?: Partial<ContextoCendral>
  guardado?: Map<string, string>
}

/**
 * Builds a `Cendral` over stubbed globals and hands back the lists in which the stubs note what it
 * did. The globals belong to the latest call: a mode mounted earlier would from then on use this
 * call's files and listeners.
 */
export function montar({ archivos = {}, guardias = [], ctx = {}, guardado = new Map() }: Montaje = {}) {
  // Without a page it draws nothing.
  vi.unstubAllGlobals()
  const inventario = new Inventario({ dificultad: 0, tactil: false, tema: 'juego' })
  const oyentes = new Map<string, ((e: unknown) => void)[]>()
  const escrito: string[] = []
  const lienzo = () => {
    // Text drawn on any canvas lands in `escrito`. Every other property reads as a function that
    // does nothing, even one just written, since writes are swallowed; the setter must return
    // true, because strict code throws otherwise.
    const g = new Proxy<Record<string, unknown>>(
      { fillText: (t: string) => escrito.push(t) },
      { get: (o, k) => o[String(k)] ?? (() => {}), set: () => true },
    )
    return { style: {}, width: 0, height: 0, getContext: () => g, addEventListener() {} }
  }
  vi.stubGlobal('innerWidth', 640)
  vi.stubGlobal('innerHeight', 448)
  // Makes `window.innerWidth` and the bare `innerWidth` read the same stub.
  vi.stubGlobal('window', globalThis)
  vi.stubGlobal('document', {
    createElement: lienzo,
    createElementNS: () => new ImagenRota(),
    body: { append() {} },
  })
  vi.stubGlobal('localStorage', almacenFalso(guardado))
  // Kept by type so that `pagina` can call them later; nothing here takes a listener off again.
  vi.stubGlobal('addEventListener', (tipo: string, fn: (e: unknown) => void) => {
    oyentes.set(tipo, [...(oyentes.get(tipo) ?? []), fn])
  })
  const voces: string[] = []
  vi.stubGlobal(
    'Audio',
    class {
      constructor(ruta: string) {
        voces.push(ruta)
      }
      pause() {}
      async play() {}
    },
  )
  vi.stubGlobal(
    'Image',
    class {
      async decode() {
        throw new Error('no pictures here')
      }
    },
  )
  // Files of the test come last and so may replace the menu's own.
  const todos: Record<string, unknown> = { 'vr/menu.json': MENU, 'vr/menu_items.json': ITEMS, ...archivos }
  const pedidos: string[] = []
  // 'assets/vr/menu.json' is looked up and noted as 'vr/menu.json'. A path is noted even when it
  // ends in a 404. A function in the table is awaited, so a test can hold a download back or make
  // it fail.
  vi.stubGlobal('fetch', async (url: string) => {
    const ruta = url.replace(/^assets\//, '')
    pedidos.push(ruta)
    const hay = todos[ruta]
    const v: unknown = typeof hay === 'function' ? await hay() : hay
    return v === undefined ? new Response('', { status: 404 }) : Response.json(v)
  })

  const sonidos: number[] = []
  const codigos: number[] = []
  const canciones: number[] = []
  const sonido = {
    se: (id: number) => void sonidos.push(id),
    cancion: (n: number) => void canciones.push(n),
    codigo: (n: number) => void codigos.push(n),
    canciones: [2, 2] as [number, number],
    modo: 0,
    tabla: null,
    cargarEscenario: async () => {},
  }
  const jugador = new Object3D()
  const paredes: Object3D[] = []
  const niveles: Registro[] = []
  let juego: Juego | null = null
  const c = new Cendral({
    escena: new Group() as unknown as ContextoCendral['escena'],
    camara: new PerspectiveCamera(),
    jugador,
    // The room's data is only noted: each load makes a new game on the same plain floor, with the
    // same `guardias` array.
    async cargarNivel(nv) {
      niveles.push(nv)
      juego = juegoPrueba(zqc({ pisos: [suelo(-20, -20, 20, 20)] }), guardias, { rig: jugador })
    },
    // Asked anew each time, because a load replaces the game; null before the first one.
    juego: () => juego,
    cargarGlb: async () => new Group(),
    paredes: () => paredes,
    inventario: () => inventario,
    armas: () => null,
    sensores: () => null,
    sonido,
    ...ctx,
  })
  const sucesos: [string, unknown][] = []
  for (const s of SUCESOS) c.on(s, (que: Sucesos[typeof s]) => sucesos.push([s, que]))

  const pasar = (n: number) => {
    for (let i = 0; i < n; i++) c.cuadro()
  }
  /** Ticks until the state comes; −1 when it doesn't. */
  const hasta = (estado: Cendral['estado'], max = 2000): number => {
    // The state is looked at before each tick, so 0 means that it stood already.
    for (let i = 0; i <= max; i++) {
      if (c.estado === estado) return i
      c.cuadro()
    }
    return -1
  }
  /** Loads a room and lets its entry pass. */
  const jugar = async (st = 'a', modo = 0, op: Parameters<Cendral['cargarSala']>[2] = {}) => {
    // Afterwards only sounds and events are emptied, so that a test sees what play itself causes;
    // songs, voices and requests from loading remain. The lists are cut to length 0, not replaced,
    // as the caller holds the same arrays.
    await c.cargarSala(st, modo, op)
    hasta('juego')
    sonidos.length = sucesos.length = 0
    return c
  }
  // A real pause of 5 ms, in which waiting promises and the pictures' error timers get their turn.
  const respirar = () => new Promise(si => setTimeout(si, 5))
  /** The room that was asked for stands, or the menu. */
  const llegar = async () => {
    // The queue as it stands at the call; the pause after it lets follow-up work finish that
    // nobody awaits.
    await c.cola
    await respirar()
  }
  return {
    ...{
      c,
      jugador,
      paredes,
      niveles,
      inventario,
      sonido,
      sonidos,
      codigos,
      canciones,
      voces,
      sucesos,
      pedidos,
    },
    ...{ escrito, pasar, hasta, jugar, respirar, llegar },
    /** An event of the page. */
    pagina: (tipo: string, e: unknown) => {
      for (const fn of oyentes.get(tipo) ?? []) fn(e)
    },
  }
}
