// What the player program does inside the page: it drives the game's clock as fast as the machine allows, holds real
// keys, watches the rounds as a player would, and picks a way and a moment in which nobody looks. It reads the game;
// it never moves, opens or hides anything.
import type { Vector3 } from 'three'
import type { Guardia } from '../../visor/juego'
import type { Sensores } from '../../visor/sensores'

type Aparato = Sensores['lista'][number]

type Tecla = 'KeyW' | 'KeyA' | 'KeyS' | 'KeyD'

/** How somebody goes: seconds for a quarter of a metre, and the heights at which walls stop him and guards see him. */
export interface Andar {
  paso: number
  cadera: number
  visto: number
}

export interface Viaje {
  /** Way points, metres. Where storeys lie over one another, with the height of the floor. */
  a: readonly (readonly [x: number, z: number, y?: number])[]
  /** Straight from point to point, whoever looks. */
  derecho?: boolean
  /** Boxes that he doesn't enter: from and to along x and z, and the floor from which on they count. */
  evita?: readonly (readonly [x0: number, x1: number, z0: number, z1: number, y?: number])[]
  /** Where he will be so many seconds after his arrival, and between: nobody may see him there. */
  luego?: readonly (readonly [segundos: number, x: number, y: number, z: number])[]
  /** For `cuando`: he will set out from there, on his feet, so many seconds from now. */
  desde?: readonly [x: number, y: number, z: number, segundos: number]
  /** Guards about whom the program has thought itself, by the number of their name. */
  sin?: readonly number[]
  /** Shift held: slower, and without noise. */
  despacio?: boolean
  /** How near to the last point he has to come, m. */
  cerca?: number
  /** Gives up after so many seconds of the game. */
  limite?: number
  /** Ends as soon as this expression about `__qvr` holds. */
  hasta?: string
}

export interface Piloto {
  /** Seconds of the game since the page opened. */
  t: number
  /** Lets time pass until the expression holds; answers false when `segundos` have gone by without it. */
  hasta(condicion: string, segundos: number): Promise<boolean>
  pasar(segundos: number): Promise<null>
  pulsar(tecla: string, segundos: number): Promise<null>
  /** Walks that way, also against a wall: so he looks there. */
  empujar(dx: number, dz: number, segundos: number): Promise<null>
  ir(viaje: Viaje): Promise<string | null>
  /** Stands and watches until the way would take no more than so many seconds. */
  cuando(viaje: Viaje, segundos: number): Promise<string | null>
  /** The way would be free now, and take no more than so many seconds. */
  puede(viaje: Viaje, segundos: number): boolean
  informe(): string
}

declare global {
  interface Window {
    piloto: Piloto
  }
}

/** Runs in the page before its own scripts; it must not use anything from outside. */
export function instalarPiloto(): void {
  const CUADRO = 1000 / 30
  const OCTAVO = Math.PI / 4
  // ------------------------------------------------------------ the clock
  const relojReal = {
    ahora: performance.now.bind(performance),
    esperar: setTimeout.bind(globalThis),
  }
  let t = 0
  let n = 0
  interface Alarma {
    cuando: number
    cada: number | null
    f: () => void
  }
  const alarmas = new Map<number, Alarma>()
  let dibujos = new Map<number, FrameRequestCallback>()
  const poner = (f: unknown, ms: unknown, cada: boolean, args: unknown[]): number => {
    const espera = Math.max(0, Number(ms) || 0)
    alarmas.set(++n, {
      cuando: t + espera,
      cada: cada ? Math.max(1, espera) : null,
      f: () => {
        if (typeof f === 'function') f(...args)
      },
    })
    return n
  }
  const ventana = globalThis as unknown as Record<string, unknown>
  performance.now = () => t
  ventana.setTimeout = (f: unknown, ms?: unknown, ...args: unknown[]) => poner(f, ms, false, args)
  ventana.setInterval = (f: unknown, ms?: unknown, ...args: unknown[]) => poner(f, ms, true, args)
  ventana.clearTimeout = ventana.clearInterval = (id: number) => alarmas.delete(id)
  ventana.requestAnimationFrame = (f: FrameRequestCallback) => {
    dibujos.set(++n, f)
    return n
  }
  ventana.cancelAnimationFrame = (id: number) => dibujos.delete(id)
  ventana.requestIdleCallback = undefined

  const { port1, port2 } = new MessageChannel()
  let despertar: (() => void) | null = null
  port1.onmessage = () => despertar?.()
  /** Whatever waits for the network, a picture or a promise gets its turn. */
  const ceder = () =>
    new Promise<void>(si => {
      despertar = si
      port2.postMessage(0)
    })

  const Q = () => window.__qvr
  const cargando = () => {
    const q = Q()
    return !q?.juego || q.trabas.carga || q.trabas.cambiando
  }

  function cuadro(): void {
    t += CUADRO
    pinta = cargando()
    for (const [id, a] of alarmas) {
      if (a.cuando > t) continue
      if (a.cada === null) alarmas.delete(id)
      else a.cuando = t + a.cada
      a.f()
    }
    const ahora = dibujos
    dibujos = new Map()
    for (const f of ahora.values()) f(t)
    sinDibujar()
    observar()
  }

  /** Canvases are drawn on. */
  let pinta = true

  /** Nobody looks at the picture. */
  function sinDibujar(): void {
    const R = Q()?.R
    if (!R || 'ciego' in R) return
    Object.defineProperty(R, 'ciego', { value: true })
    R.render = escena => escena.updateMatrixWorld()
    const nada = () => {}
    Object.assign(R, { setRenderTarget: nada, setViewport: nada, setScissor: nada, clear: nada })
    const pincel = CanvasRenderingContext2D.prototype
    for (const que of ['putImageData', 'clearRect', 'fillRect', 'drawImage', 'fillText'] as const) {
      const pintar: unknown = pincel[que]
      if (typeof pintar !== 'function') continue
      // What is loaded may be made of pictures, whose size or brightness somebody reads.
      Object.assign(pincel, {
        [que](this: CanvasRenderingContext2D, ...a: unknown[]) {
          if (pinta) pintar.apply(this, a)
        },
      })
    }
  }

  let manda = false
  let seguidos = 0
  async function pasarCuadro(): Promise<void> {
    cuadro()
    if (cargando()) await new Promise(si => relojReal.esperar(si, 8))
    else if (++seguidos % 6 === 0) await ceder()
    else await null
  }
  // Until somebody gives orders the page lives as always.
  const solo = () => {
    if (manda) return
    cuadro()
    relojReal.esperar(solo, 16)
  }
  relojReal.esperar(solo, 0)

  // ------------------------------------------------------------ keys
  const abajo = new Set<string>()
  const nombre = (code: string) => (code.startsWith('Key') ? code.slice(3).toLowerCase() : code)
  function tecla(code: string, si: boolean): void {
    if (abajo.has(code) === si) return
    if (si) abajo.add(code)
    else abajo.delete(code)
    const donde = document.activeElement ?? document.body
    donde.dispatchEvent(
      new KeyboardEvent(si ? 'keydown' : 'keyup', {
        code,
        key: nombre(code),
        bubbles: true,
        cancelable: true,
      }),
    )
  }
  const DIRECCION: readonly (readonly Tecla[])[] = [
    ['KeyW'],
    ['KeyW', 'KeyA'],
    ['KeyA'],
    ['KeyS', 'KeyA'],
    ['KeyS'],
    ['KeyS', 'KeyD'],
    ['KeyD'],
    ['KeyW', 'KeyD'],
  ]
  const DE_ANDAR: readonly Tecla[] = ['KeyW', 'KeyA', 'KeyS', 'KeyD']
  const quieto = () => {
    for (const k of DE_ANDAR) tecla(k, false)
  }
  /** Holds the keys that lead that way, as the view stands. */
  function hacia(dx: number, dz: number): void {
    const q = Q()
    const rumbo = q.camJuego && arriba() ? (q.camJuego.resultado().rumboPad ?? 0) : q.rig.rotation.y
    const giro = Math.atan2(-dx, -dz) - rumbo
    const teclas = DIRECCION[((Math.round(giro / OCTAVO) % 8) + 8) % 8] ?? []
    for (const k of DE_ANDAR) tecla(k, teclas.includes(k))
  }
  const arriba = () => localStorage.getItem('hw_vista') === 'arriba'

  // ------------------------------------------------------------ who watches
  /** So many frames lie between two looks at the guards. */
  const CADA = 5
  interface Visto {
    x: number
    y: number
    z: number
    /** Where he looks: heading, and how far down; 4096ths. */
    rumbo: number
    baja: number
    /** How far, m. Who yawns or talks on the radio sees nothing. */
    lejos: number
  }
  /** Somebody or something that sees. */
  interface Ojo {
    ahora: () => Visto
    /** From there and then he would see a body at that place. */
    ve: (s: Visto, x: number, y: number, z: number) => boolean
    /** Two looks this alike count as the same; m and 4096ths. */
    tolera: { lejos: number; giro: number }
    l: Visto[]
    /** One whole round, as far as he is known, and where in it he is now. */
    ronda?: Visto[]
    fase: number
    /** Who stands still may do so for a while, or have done: so many looks he may be further on, or behind. */
    dudas: number[]
  }
  const PARED = { jugador: 1, vista: 4 }
  const MARGEN = { lejos: 0.5, angulo: 90, pegado: 1 }
  const RAD = Math.PI / 2048
  const MEDIA_VUELTA = 1500
  const difRumbo = (a: number, b: number) => Math.abs(((((a - b) % 4096) + 6144) % 4096) - 2048)

  let juego: unknown = null
  let ojos = new Map<object, Ojo>()
  let miradas = 0
  let cuadrosJuego = -1
  let denuncia = ''

  function libre(s: Visto, alto: number, x: number, y: number, z: number, d: number): boolean {
    const muros = Q().juego?.muros
    const [dx, dy, dz] = [x - s.x, y - s.y - alto, z - s.z]
    return muros?.rayo(s.x, s.y + alto, s.z, dx / d, dy / d, dz / d, d, PARED.vista) === Infinity
  }

  const deGuardia = (g: Guardia): Ojo => ({
    l: [],
    fase: 0,
    dudas: [],
    tolera: { lejos: 0.35, giro: 400 },
    ahora: () => {
      const { x, y, z } = g.o.position
      return { x, y, z, rumbo: g.facedir, baja: 0, lejos: g.vision.len / 1000 }
    },
    ve: (s, x, y, z) => {
      const [dx, dy, dz] = [x - s.x, y - s.y - 1, z - s.z]
      const d = Math.hypot(dx, dy, dz)
      if (d < MARGEN.pegado) return Math.abs(dy) < 2.1
      if (!s.lejos || d > s.lejos + MARGEN.lejos || Math.abs(dy) > 2.1) return false
      if (difRumbo(Math.atan2(dx, dz) / RAD, s.rumbo) > g.vision.angle + MARGEN.angulo) return false
      return libre(s, 1, x, y, z, d)
    },
  })

  /** Cameras see what their cone meets, searchlights who stands in the light on the ground. */
  function deAparato(a: Aparato): Ojo | null {
    const { mov, rot, tipo } = a
    if (!mov || !rot || !/^(CAMERA|SEARCHLIGHT)/.test(tipo)) return null
    const numero = (k: string) => {
      const v: unknown = Reflect.get(a, k)
      return typeof v === 'number' ? v : 0
    }
    const [lejos, ancho] = [numero('l') / 1000 + MARGEN.lejos, numero('w') + MARGEN.angulo]
    const luz = (numero('angulo') / 2 + 40) * RAD
    return {
      l: [],
      fase: 0,
      dudas: [],
      tolera: { lejos: 0.1, giro: 30 },
      ahora: () => ({ x: mov.x / 1000, y: mov.y / 1000, z: mov.z / 1000, rumbo: rot.y, baja: rot.x, lejos }),
      ve: (s, x, y, z) => {
        if (!a.activo || a.muerta) return false
        const [dx, dz] = [x - s.x, z - s.z]
        if (tipo === 'SEARCHLIGHT') {
          const dy = numero('altura') / 1000 - s.y
          const [h, c] = [s.rumbo * RAD, s.baja * RAD]
          const medio = dx * Math.sin(h) * Math.cos(c) - dy * Math.sin(c) + dz * Math.cos(h) * Math.cos(c)
          return Math.acos(Math.min(1, medio / Math.hypot(dx, dy, dz))) < luz
        }
        const dy = y - s.y
        const d = Math.hypot(dx, dy, dz)
        if (d > lejos || difRumbo(Math.atan2(dx, dz) / RAD, s.rumbo) > ancho) return false
        if (difRumbo(Math.atan2(-dy, Math.hypot(dx, dz)) / RAD, s.baja) > ancho) return false
        return libre(s, 0, x, y, z, d)
      },
    }
  }

  function observar(): void {
    const j = Q()?.juego
    if (!j) return
    if (j !== juego) {
      juego = j
      ojos = new Map()
      miradas = 0
      cuadrosJuego = -1
      denuncia = ''
    }
    if (j.com.modo > 0 && !denuncia) {
      const quienes = j.ctx.guardias.filter(g => g.alertLevel > 0)
      const desde = (g: Guardia) => {
        const { x, z } = g.o.position
        return `${g.nombre} at ${x.toFixed(1)}, ${z.toFixed(1)}, looking ${Math.round(g.facedir * RAD * 57.3)}°`
      }
      denuncia = `seen at ${donde()}: ${quienes.map(desde).join(', ') || 'by a device'}`
    }
    if (j.frame === cuadrosJuego || j.frame % CADA) return
    cuadrosJuego = j.frame
    miradas++
    for (const g of j.ctx.guardias) {
      if (g.inactivo || g.faseout || g.accion === 'muerto') ojos.delete(g)
      else if (!ojos.has(g)) ojos.set(g, deGuardia(g))
    }
    for (const a of Q().sensores?.lista ?? []) {
      const ojo = ojos.has(a) ? null : deAparato(a)
      if (ojo) ojos.set(a, ojo)
    }
    for (const o of ojos.values()) o.l.push(o.ahora())
  }

  const igual = ({ lejos, giro }: Ojo['tolera'], a: Visto, b: Visto) =>
    Math.abs(a.x - b.x) < lejos && Math.abs(a.z - b.z) < lejos && difRumbo(a.rumbo, b.rumbo) < giro

  /** The lag beside `k` at which both rounds differ least: a look earlier or later is a step of his. */
  function afinar(l: readonly Visto[], k: number): number {
    let mejor = k
    let menos = Infinity
    for (let q = k; q < k + 8 && q < l.length - 30; q++) {
      let suma = 0
      const n = Math.min(l.length - q, q)
      for (let i = l.length - n; i < l.length; i++) {
        const [a, b] = [l[i]!, l[i - q]!]
        suma += Math.abs(a.x - b.x) + Math.abs(a.z - b.z) + difRumbo(a.rumbo, b.rumbo) / 4096
      }
      if (suma / n < menos) {
        menos = suma / n
        mejor = q
      }
    }
    return mejor
  }

  /** Whoever hasn't stirred for so many looks stands there for good. */
  const QUIETO = 240

  /** After how many looks his round repeats; null when too little of it has been seen. */
  function periodo({ l, tolera }: Ojo): number | null {
    const fin = l.length - 1
    const ultimo = l[fin]
    const MINIMO = 90
    if (!ultimo || fin < MINIMO) return null
    // He may have turned there at first.
    if (l.slice(-QUIETO).every(v => igual(tolera, v, ultimo))) return 1
    for (let k = 30; fin - k >= MINIMO; k++) {
      const hace = l[fin - k]
      if (!hace || !igual(tolera, ultimo, hace)) continue
      // What he has done since must be worth calling a round.
      let hizo = 0
      let i = fin
      for (; i - k >= 0; i--) {
        const [a, b, c] = [l[i], l[i - k], l[i - 1]]
        if (!a || !b || !igual(tolera, a, b)) break
        if (c)
          hizo +=
            Math.hypot(a.x - c.x, a.z - c.z) / (tolera.lejos * 9) +
            difRumbo(a.rumbo, c.rumbo) / (tolera.giro * 9)
      }
      const alLlegar = i - k < 40
      if (hizo > 1 && fin - i >= Math.max(MINIMO, alLlegar ? k / 2 : k)) return afinar(l, k)
    }
    return null
  }

  /** Finds out where in his round he is. Who was held up for a moment goes on with it later than expected. */
  function ubicar(ojo: Ojo): boolean {
    const k = periodo(ojo)
    const { l, tolera } = ojo
    ojo.dudas = []
    if (k !== null) {
      ojo.ronda = l.slice(-k)
      ojo.fase = k - 1
      return true
    }
    const { ronda } = ojo
    if (!ronda) return false
    const MEMORIA = 10
    let menos = Infinity
    const sumas = ronda.map((_, j) => {
      let suma = 0
      for (let i = 0; i < MEMORIA; i++) {
        const [a, b] = [l[l.length - 1 - i], ronda[(j - i + ronda.length * MEMORIA) % ronda.length]]
        if (a && b)
          suma += Math.hypot(a.x - b.x, a.z - b.z) / tolera.lejos + difRumbo(a.rumbo, b.rumbo) / tolera.giro
      }
      if (suma < menos) {
        menos = suma
        ojo.fase = j
      }
      return suma
    })
    const CERCA = 24
    for (let d = -CERCA; d <= CERCA; d += 4) {
      const suma = sumas[(ojo.fase + d + ronda.length * CERCA) % ronda.length] ?? Infinity
      if (d && suma < menos + 1) ojo.dudas.push(d)
    }
    return menos < MEMORIA * 1.5
  }

  // ------------------------------------------------------------ the way
  const LADO = 0.5
  /** Units of time for a step to a neighbour, across a corner, and for a moment's wait. */
  const [DERECHO, CRUZADO, ESPERA] = [2, 3, 3]
  const RADIO = 0.3
  const DESNIVEL = 0.6

  const DE_PIE: Andar = { paso: 0.1, cadera: 0.75, visto: 1.1 }
  const andar = (despacio: boolean): Andar => {
    const { reptando } = Q().trabas
    if (reptando) return { paso: 0.36, cadera: 0.25, visto: 0.136 }
    return despacio || Q().juego?.ov.enAgua ? { ...DE_PIE, paso: 0.2 } : DE_PIE
  }

  interface Celda {
    x: number
    y: number
    z: number
    vecinas: number[] | null
  }
  interface Plan {
    puntos: { x: number; y: number; z: number; t: number }[]
    /** Looks again: the rest of the way, so much later, is still free. */
    atrasar: (i: number, ms: number) => boolean
    /** What each guard was expected to do. */
    revisar: () => boolean
  }

  const SIN_FIN = 'the search has no end'
  /** Places lie in a grid about him. Narrow gaps may slip through its meshes: then it is moved by so much. */
  const REJILLAS = [
    [0, 0],
    [0.25, 0.25],
    [0.25, 0],
    [0, 0.25],
  ] as const

  /** The fastest way that nobody sees; a text says why there is none. */
  function planear(
    { evita = [], luego = [], sin = [], cerca = 0.4, despacio = false, desde }: Viaje,
    [metaX, metaZ, metaY]: Viaje['a'][number],
    limite: number,
    [correX, correZ]: (typeof REJILLAS)[number] = REJILLAS[0],
  ): Plan | string {
    const j = Q().juego
    if (!j) return 'no game'
    const { muros } = j
    const como = desde ? DE_PIE : andar(despacio)
    const v: Vector3 = Q().rig.position.clone()
    if (desde) v.set(desde[0], desde[1], desde[2])
    const o = v.clone()

    const guardias: { ojo: Ojo; ronda: Visto[]; fase: number; duda: number }[] = []
    for (const [quien, ojo] of ojos) {
      if ('nombre' in quien && typeof quien.nombre === 'number' && sin.includes(quien.nombre)) continue
      if (!ubicar(ojo) || !ojo.ronda) return 'mirando'
      for (const duda of [0, ...ojo.dudas])
        guardias.push({ ojo, ronda: ojo.ronda, fase: ojo.fase + duda + ojo.ronda.length * 30, duda })
    }
    /** Where he will be so many looks from now. */
    const estado = ({ ronda, fase }: (typeof guardias)[number], luego: number): Visto =>
      ronda[(fase + luego) % ronda.length]!
    const porPaso = (como.paso * 30) / CADA
    const ven = (c: { x: number; y: number; z: number }, paso: number): boolean => {
      const m = Math.round(paso * porPaso + ((desde?.[3] ?? 0) * 30) / CADA)
      for (const q of guardias) {
        const antes = estado(q, Math.max(0, m - 3))
        const luego = estado(q, m + 4)
        // Who turns about may do so on either side.
        const gira = difRumbo(antes.rumbo, luego.rumbo) > MEDIA_VUELTA
        for (const s of [antes, estado(q, m), luego]) {
          const mira = gira ? { ...s, rumbo: Math.atan2(c.x - s.x, c.z - s.z) / RAD } : s
          if (q.ojo.ve(mira, c.x, c.y + como.visto, c.z)) return true
        }
      }
      return false
    }

    const libreLuego = (paso: number): boolean => {
      for (const [i, [hasta, x, y, z]] of luego.entries()) {
        const [de, x0, y0, z0] = luego[i - 1] ?? [hasta, x, y, z]
        for (let s = de; s <= hasta; s += 0.25) {
          const k = hasta > de ? (s - de) / (hasta - de) : 1
          const p = { x: x0 + (x - x0) * k, y: y0 + (y - y0) * k, z: z0 + (z - z0) * k }
          if (ven(p, paso + s / como.paso)) return false
        }
      }
      return true
    }

    const celdas: Celda[] = []
    const donde = new Map<string, number[]>()
    const celda = (x: number, y: number, z: number): number => {
      const k = `${Math.round((x - o.x - correX) / LADO)},${Math.round((z - o.z - correZ) / LADO)}`
      const aqui = donde.get(k) ?? []
      for (const i of aqui) if (Math.abs((celdas[i]?.y ?? 0) - y) < 0.15) return i
      celdas.push({ x, y, z, vecinas: null })
      aqui.push(celdas.length - 1)
      donde.set(k, aqui)
      return celdas.length - 1
    }
    const pasa = (a: Celda, x: number, y: number, z: number): boolean => {
      const [dx, dy, dz] = [x - a.x, y - a.y, z - a.z]
      const d = Math.hypot(dx, dy, dz)
      if (
        muros.rayo(a.x, a.y + como.cadera, a.z, dx / d, dy / d, dz / d, d + RADIO, PARED.jugador) < Infinity
      )
        return false
      v.set(x, y, z)
      muros.empujar(v, RADIO, PARED.jugador)
      return Math.hypot(v.x - x, v.z - z) < 0.08
    }
    const vecinas = (i: number): number[] => {
      const c = celdas[i]!
      if (c.vecinas) return c.vecinas
      c.vecinas = []
      for (const [ix, iz] of [
        [1, 0],
        [-1, 0],
        [0, 1],
        [0, -1],
        [1, 1],
        [1, -1],
        [-1, 1],
        [-1, -1],
      ] as const) {
        const x = c.x + ix * LADO + (i ? 0 : correX)
        const z = c.z + iz * LADO + (i ? 0 : correZ)
        const y = j.alturaPiso(x, z, c.y)
        if (y === null || Math.abs(y - c.y) > DESNIVEL) continue
        if (evita.some(([x0, x1, z0, z1, piso = y]) => x > x0 && x < x1 && z > z0 && z < z1 && y > piso - 1))
          continue
        if (ix && iz && (!pasa(c, c.x, c.y, z) || !pasa(c, x, c.y, c.z))) continue
        if (pasa(c, x, y, z)) c.vecinas.push(celda(x, y, z))
      }
      return c.vecinas
    }

    // Every state is a place at a time; the nearest to the goal goes first.
    const falta = (c: Celda) => Math.max(0, Math.hypot(c.x - metaX, c.z - metaZ) - cerca) * (DERECHO / LADO)
    const capas: { i: number; paso: number; de: number }[][] = []
    const nodos: { i: number; paso: number; de: number }[] = []
    const vistos = new Set<number>()
    const meter = (i: number, paso: number, de: number, desde = 0) => {
      const clave = i * 8192 + paso
      if (vistos.has(clave)) return
      vistos.add(clave)
      const f = Math.max(desde, Math.ceil(paso + falta(celdas[i]!)))
      const capa = (capas[f] ??= [])
      capa.push({ i, paso, de })
    }
    meter(celda(o.x, o.y, o.z), 0, -1)
    const maximo = Math.min(8000, limite / como.paso)
    for (let f = 0; f < maximo; f++) {
      const capa = capas[f]
      if (!capa) continue
      for (let s = capa.pop(); s; s = capa.pop()) {
        const c = celdas[s.i]!
        if ((s.paso > 0 || desde) && ven(c, s.paso)) continue
        const yo = nodos.push(s) - 1
        const llega = Math.hypot(c.x - metaX, c.z - metaZ) <= cerca && Math.abs(c.y - (metaY ?? c.y)) < 1
        if (llega && libreLuego(s.paso)) return armar(yo)
        if (nodos.length > 400_000) return SIN_FIN
        for (const k of vecinas(s.i)) {
          const q = celdas[k]!
          meter(
            k,
            s.paso + (Math.abs(q.x - c.x) + Math.abs(q.z - c.z) > LADO * 1.5 ? CRUZADO : DERECHO),
            yo,
            f,
          )
        }
        meter(s.i, s.paso + ESPERA, yo, f)
      }
    }
    return `no unseen way to ${metaX}, ${metaZ} from ${o.x.toFixed(1)}, ${o.z.toFixed(1)} within ${limite} s (${celdas.length} places)`

    function armar(fin: number): Plan {
      const puntos: Plan['puntos'] = []
      for (let k = fin; k >= 0; k = nodos[k]!.de) {
        const { i, paso } = nodos[k]!
        const c = celdas[i]!
        puntos.unshift({ x: c.x, y: c.y, z: c.z, t: t + paso * como.paso * 1000 })
      }
      const desde = miradas
      const inicio = t
      return {
        puntos,
        atrasar: (i, ms) => {
          const van = miradas - desde
          for (const q of guardias) {
            if (!ubicar(q.ojo) || !q.ojo.ronda) return false
            q.ronda = q.ojo.ronda
            const n = q.ronda.length
            q.fase = (((q.ojo.fase + q.duda - van) % n) + n) % n
          }
          const resto = puntos.slice(i)
          const dentro = (a: (typeof puntos)[number]) => (a.t + ms - inicio) / 1000 / como.paso
          if (resto.some(a => ven(a, dentro(a)))) return false
          for (const a of resto) a.t += ms
          return true
        },
        revisar: () =>
          guardias.every(q => {
            const ahora = q.ojo.l.at(-1)
            return !!q.duda || !ahora || igual(q.ojo.tolera, ahora, estado(q, miradas - desde))
          }),
      }
    }
  }

  // ------------------------------------------------------------ orders
  const probar = (condicion: string): boolean =>
    !!Q() &&
    !!new Function(
      'q',
      `const guardia = n => q.juego.ctx.guardias.find(g => g.nombre === n)?.o.position; const { rig, juego, trabas, nivel, din, torre, inventario, vocast, demo, jefes } = q; return ${condicion}`,
    )(Q())

  /** He was seen, or worse. */
  const perdido = (): string | null => {
    if (!Q()?.juego) return null
    if (Q().trabas.muerte) return `dead at ${donde()}; ${denuncia}`
    return denuncia || null
  }

  const ordenar = async <T>(f: () => Promise<T>): Promise<T> => {
    manda = true
    return f()
  }

  /** Whoever brushes a wall leans on it, and then creeps along it: away from the nearest one. */
  function despegarse(): void {
    const { x, y, z } = Q().rig.position
    let menos = Infinity
    let lejos = 0
    for (let a = 0; a < 16; a++) {
      const rumbo = (a * Math.PI) / 8
      const d =
        Q().juego?.muros.rayo(x, y + 0.75, z, Math.sin(rumbo), 0, Math.cos(rumbo), 1, PARED.jugador) ?? 1
      if (d < menos) [menos, lejos] = [d, rumbo]
    }
    hacia(-Math.sin(lejos), -Math.cos(lejos))
  }

  async function seguir(plan: Plan, fin: number, viaje: Viaje): Promise<'llego' | 'otra vez' | string> {
    const { puntos } = plan
    const p = Q().rig.position
    let i = 0
    let quedo = t
    let antes = p.clone()
    let previsto = 0
    const hecho = t
    let espera = false
    let pegado = 0
    while (i < puntos.length) {
      const mal = t > fin ? `too late: stands at ${donde()}` : perdido()
      if (mal) return mal
      if (viaje.hasta && probar(viaje.hasta)) return 'llego'
      const a = puntos[i]!
      const ultimo = i === puntos.length - 1
      const d = Math.hypot(a.x - p.x, a.z - p.z)
      if (d < (ultimo ? 0.15 : 0.22)) {
        i++
        if (t > a.t + 400 && !ultimo && !plan.atrasar(i, t - a.t)) return 'otra vez'
        continue
      }
      // Not long before its time. Who stops loses some in setting out again.
      const sale = puntos[i - 1]?.t ?? t
      const sigue = espera
      espera = t < sale - (espera ? 100 : 400)
      // Rounds drift against what was foreseen: after a long wait he looks once more before he leaves his cover.
      if (sigue && !espera && t - hecho > 4000 && !plan.atrasar(i, 0)) return 'otra vez'
      if (espera) quieto()
      else if (t - quedo > 700 && pegado < 20 && Q().trabas.pared) {
        // Not for ever: the next place may lie beside that wall.
        pegado++
        despegarse()
      } else hacia(a.x - p.x, a.z - p.z)
      await pasarCuadro()
      if (cargando()) return 'llego'
      if (++previsto % 15 === 0 && !plan.revisar()) return 'otra vez'
      if (p.distanceTo(antes) > 0.3 || espera) {
        antes = p.clone()
        quedo = t
      } else if (t - quedo > 2500) return 'otra vez'
    }
    return 'llego'
  }

  /** So often he waits where he is when no way is free. */
  const ESPERAS = 8

  async function ir(viaje: Viaje): Promise<string | null> {
    const fin = t + (viaje.limite ?? 300) * 1000
    if (viaje.despacio) tecla('ShiftLeft', true)
    try {
      for (const [k, [x, z, y]] of viaje.a.entries()) {
        const cerca = k === viaje.a.length - 1 ? (viaje.cerca ?? 0.4) : 0.4
        const p = Q().rig.position
        let intentos = 0
        let esperas = 0
        let menos = Infinity
        let avance = t
        for (;;) {
          if (viaje.hasta && probar(viaje.hasta)) return null
          if (cargando()) return null
          if (Math.hypot(p.x - x, p.z - z) <= cerca && Math.abs(p.y - (y ?? p.y)) < 1) break
          const mal = perdido()
          if (mal) return mal
          if (t > fin) return `too late for ${x}, ${z}: stands at ${donde()}`
          if (viaje.derecho) {
            const d = Math.hypot(p.x - x, p.z - z)
            if (d < menos - 0.1) [menos, avance] = [d, t]
            // Creeping along a wall, or past the place.
            if (t - avance > 600 && Q().trabas.pared) despegarse()
            else hacia(x - p.x, z - p.z)
            await pasarCuadro()
            continue
          }
          quieto()
          const tramo = k === viaje.a.length - 1 ? viaje : { ...viaje, cerca, luego: [] }
          let plan: Plan | string = ''
          for (const rejilla of REJILLAS) {
            plan = planear(tramo, [x, z, y], Math.min(200, (fin - t) / 1000), rejilla)
            if (typeof plan !== 'string' || plan === 'mirando' || plan === SIN_FIN) break
          }
          if (plan === 'mirando') {
            for (let i = 0; i < 60; i++) await pasarCuadro()
            continue
          }
          // Perhaps in a while.
          if (typeof plan === 'string') {
            if (++esperas > ESPERAS) return plan
            for (let i = 0; i < 60; i++) await pasarCuadro()
            continue
          }
          esperas = 0
          const que = await seguir(plan, fin, viaje)
          if (que === 'llego') {
            if (viaje.hasta && !probar(viaje.hasta) && k === viaje.a.length - 1 && !cargando()) continue
            break
          }
          if (que !== 'otra vez') return que
          for (let i = 0; i < 5; i++) await pasarCuadro()
          if (++intentos > 60) return `stuck at ${donde()} on the way to ${x}, ${z}`
        }
      }
      return null
    } finally {
      quieto()
      if (viaje.despacio) tecla('ShiftLeft', false)
    }
  }

  async function cuando(viaje: Viaje, segundos: number): Promise<string | null> {
    const meta = viaje.a.at(-1) ?? [0, 0]
    for (const fin = t + (viaje.limite ?? 300) * 1000; t < fin; ) {
      const mal = perdido()
      if (mal) return mal
      if (typeof planear(viaje, meta, segundos) !== 'string') return null
      for (let i = 0; i < 20; i++) await pasarCuadro()
    }
    return `never free: the way from ${donde()} to ${meta}`
  }

  const donde = () =>
    Q()
      .rig.position.toArray()
      .map(v => v.toFixed(2))
      .join(', ')

  window.piloto = {
    get t() {
      return t / 1000
    },
    hasta: (condicion, segundos) =>
      ordenar(async () => {
        const fin = t + segundos * 1000
        while (!probar(condicion)) {
          if (t > fin || perdido()) return false
          await pasarCuadro()
        }
        return true
      }),
    pasar: segundos =>
      ordenar(async () => {
        for (const fin = t + segundos * 1000; t < fin; ) await pasarCuadro()
        return null
      }),
    pulsar: (code, segundos) =>
      ordenar(async () => {
        tecla(code, true)
        for (const fin = t + segundos * 1000; t < fin; ) await pasarCuadro()
        tecla(code, false)
        await pasarCuadro()
        return null
      }),
    empujar: (dx, dz, segundos) =>
      ordenar(async () => {
        for (const fin = t + segundos * 1000; t < fin; ) {
          hacia(dx, dz)
          await pasarCuadro()
        }
        quieto()
        return null
      }),
    ir: viaje => ordenar(() => ir(viaje)),
    puede: (viaje, segundos) => typeof planear(viaje, viaje.a.at(-1) ?? [0, 0], segundos) !== 'string',
    cuando: (viaje, segundos) => ordenar(() => cuando(viaje, segundos)),
    informe: () => {
      const q = Q()
      if (!q) return 'no page'
      return JSON.stringify({
        st: q.nivel?.id,
        p: donde(),
        t: Math.round(t / 1000),
        vida: q.juego?.vida,
        modo: q.juego?.com.modo,
        denuncia,
        trabas: Object.entries(q.trabas).flatMap(([k, v]) => (v ? [k] : [])),
      })
    },
  }
}
