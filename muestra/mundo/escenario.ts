// A stage described once: boxes, lamps, doors, guards. From this one description come the model pieces
// with their baked light, the collision walls and floors, the trap boxes, the navigation zones, the
// patrol routes and the actor records, so they can't disagree. Positions are metres, y up, feet level.
import { hex4, strcode } from '../../visor/comun/hash'
import { PALABRA } from '../../visor/comun/palabras'
import { ALT_ORVEK } from '../../visor/comun/posturas'
import type {
  Actor,
  Nivel,
  NodoRuta,
  Opciones,
  ParedZqc,
  PisoZqc,
  Punto3,
  Salida,
  TriggerZqc,
  Zqc,
} from '../../visor/comun/tipos_nivel'
import { PARED } from '../../visor/comun/tipos_nivel'
import { MM } from '../../visor/comun/unidades'
import { glb } from '../glb'
import type { Clase } from '../revisar/clases'
import { marcar } from '../revisar/lugar'
import type { NombreTextura } from '../texturas'
import { type Bloque, Bloques, cajaMm, type Material, mm } from './bloques'
import { type Cielo, Horno, type Lampara, type V3 } from './horno'
import { luzNivel } from './luz_nivel'
import { aPrimitivas, caraAPoligonos, Malla, type Poligono } from './malla'
import { materialDe, type NombreMaterial } from './materiales'
import { Navegacion } from './navegacion'
import { camaras, type Vista, type VistaDe } from './vistas'

/** Directions of the data, in 4096ths of a turn: where somebody looks. */
export const RUMBO = { sur: 0, este: 1024, norte: 2048, oeste: 3072 } as const
/** South is +z, east is +x. */
export type Lado = keyof typeof RUMBO

/** The player's control point above the feet when standing, metres. */
export const ALTO_CONTROL = ALT_ORVEK[0] * MM

const ACCIONES = {
  nada: 0,
  derecha: 1,
  izquierda: 2,
  abajo: 3,
  arriba: 4,
  frio: 5,
  radio: 6,
  cuello: 8,
  estirarse: 9,
} as const
const ESPERAS = { 450: 0, 15: 1, 30: 2, 60: 3, 90: 4, siempre: 7 } as const

/**
 * What a guard does at a node: how many ticks he waits, where he looks, and a gesture. One that ends by itself (the
 * radio, a stretch, a stiff neck, the cold) ends his wait with it; 450 without any is no wait at all.
 */
export function parada(
  espera: keyof typeof ESPERAS,
  mira: Lado,
  accion: keyof typeof ACCIONES = 'nada',
): number {
  return ACCIONES[accion] | (ESPERAS[espera] << 5) | (['sur', 'este', 'norte', 'oeste'].indexOf(mira) << 8)
}

/** A node of a round: its place, then what the guard does there (see `parada`). */
type Nodo = readonly [x: number, y: number, z: number, cmd?: number]

/** Wider low places aren't ducts but what lies under a floor. Lamps of a duct stand no further apart than this; m. */
const ANCHO_DUCTO = 1.2
const CADA_LAMPARA = 2.4

/** Side of the map pieces into which a stage is cut, metres. */
const LADO_PIEZA = 18

export interface OpcionesEscenario {
  cielo: Cielo
  /** Background colour, 0..255. */
  fondo: Punto3
  /** Steps of the baked light in metres. */
  pasoLuz?: number
  /** Light that characters get away from lamps, 0..255. */
  ambiente: Punto3
  principal?: string
  /** Cut into the ground: nothing lies over it, so the view from above looks in. */
  interior?: boolean
  /** Small enough to be one model. */
  entera?: boolean
  /** Storeys that are models of their own: name of the piece at a place, and the height from which it counts. */
  pieza?: (centro: V3) => readonly [nombre: string, y0: number] | null
}

/** Actors whose models a scene that plays away from the stage puts there by itself. */
const DE_ESCENA: readonly string[] = ['DOOR', 'WALL']

/**
 * The rest of what is seen of a stage, as one model at its true place: water, shutters, machines, upper storeys. Scenes
 * bring it along for when they play away from the stage, as in the list of scenes.
 */
export const rutaDecorado = (id: string): string => `niveles/${id}/${hex4(strcode(`${id}_decorado`))}.glb`

export interface Modelo {
  /** Below `assets/`. */
  ruta: string
  datos: Uint8Array
  primitivas: number
  /** Indices of the primitives seen from both sides. */
  dobles: number[]
}

export interface PuertaNivel {
  nombre: number
  nivel: number | null
  solo_orvek?: boolean
}

export interface Construido {
  /** Collision files by name, where a stage has more than one. */
  suelos?: Record<string, Zqc>
  /** Other files of the stage's folder, by name. */
  datos?: Record<string, unknown>
  nivel: Nivel
  zqc: Zqc
  modelos: Modelo[]
  puertas: PuertaNivel[]
  camaras: object
  navegacion: Navegacion
  /** Names of the collision record's routes, in its order. */
  rutas: readonly string[]
}

const aMm = (p: V3): Punto3 => [mm(p[0]), mm(p[1]), mm(p[2])]

export class Escenario {
  readonly bloques = new Bloques()
  readonly malla = new Malla()
  /** What stands round the stage and is never reached: one piece of its own. */
  readonly lejos = new Malla()
  readonly lamparas: Lampara[] = []
  readonly actores: Actor[] = []
  readonly paredes: ParedZqc[] = []
  readonly pisos: PisoZqc[] = []
  readonly triggers: TriggerZqc[] = []
  readonly rutas: { nombre: string; puntos: NodoRuta[] }[] = []
  readonly salidas: Salida[] = []
  readonly puertas: PuertaNivel[] = []
  private readonly vistas: VistaDe[] = []
  /** Models of their own: doors, lifts, whatever moves. Light is baked where they stand. */
  private readonly moviles: { nombre: string; malla: Malla; p: V3 }[] = []
  /** Ways closed to guards though no wall stands there. */
  private readonly barreras: ParedZqc[] = []

  constructor(
    readonly id: string,
    readonly op: OpcionesEscenario,
  ) {}

  // --- shape: boxes from x0 to x1, y0 to y1 and z0 to z1. Where they overlap, the later one wins.

  /** Fills a box. */
  solido(
    x0: number,
    x1: number,
    y0: number,
    y1: number,
    z0: number,
    z1: number,
    material: NombreMaterial | Material,
  ): void {
    this.bloques.llenar([x0, x1, y0, y1, z0, z1], materialDe(material))
  }

  /** Hollows out a box; with a material its walls, floor and ceiling get that surface. */
  hueco(
    x0: number,
    x1: number,
    y0: number,
    y1: number,
    z0: number,
    z1: number,
    material?: NombreMaterial | Material,
  ): void {
    this.bloques.vaciar([x0, x1, y0, y1, z0, z1], material && materialDe(material))
  }

  /** Steps of 0.2 m that climb from `y0` to `y1` towards a side. */
  escalera(
    x0: number,
    x1: number,
    y0: number,
    y1: number,
    z0: number,
    z1: number,
    hacia: Lado,
    material: NombreMaterial,
  ): void {
    const n = Math.round((y1 - y0) / 0.2)
    const porX = hacia === 'este' || hacia === 'oeste'
    const sube = hacia === 'este' || hacia === 'sur'
    const [a0, a1] = porX ? [x0, x1] : [z0, z1]
    const huella = (a1 - a0) / n
    for (let i = 0; i < n; i++) {
      const k = sube ? i : n - 1 - i
      const [t0, t1] = [a0 + k * huella, a0 + (k + 1) * huella]
      const alto = y0 + (i + 1) * 0.2
      if (porX) this.solido(t0, t1, y0 - 0.2, alto, z0, z1, material)
      else this.solido(x0, x1, y0 - 0.2, alto, t0, t1, material)
    }
  }

  /** A wall of collision alone. `flags`: who passes. */
  pared(a: V3, b: V3, alto: number, flags = 0): void {
    this.paredes.push({ a: aMm(a), b: aMm(b), alto: mm(alto), flags })
  }

  /** Keeps guards' ways out of a passage that opens only later. */
  barrera(a: V3, b: V3): void {
    this.barreras.push({ a: aMm(a), b: aMm(b), alto: 2000, flags: 0 })
  }

  /** A floor without a shape of its own: slopes and gratings. */
  piso(puntos: [V3, V3, V3, V3], atr: number): void {
    this.pisos.push({ puntos: puntos.map(aMm) as PisoZqc['puntos'], atr })
  }

  /** A flat fence, railing or curtain, seen from both sides. Sight and light pass. */
  reja(
    tex: NombreTextura,
    a: V3,
    b: V3,
    alto: number,
    op: { flags?: number; sinPared?: boolean } = {},
  ): void {
    this.malla.plano(tex, a, [b[0] - a[0], b[1] - a[1], b[2] - a[2]], [0, alto, 0])
    if (!op.sinPared) this.pared(a, b, alto, op.flags ?? 4)
  }

  // --- light

  lampara(l: Lampara): void {
    this.lamparas.push(l)
  }

  // --- marks

  /** A named box that scripts and rules ask about. Names have at most 12 letters. */
  trampa(nombre: string, ...b: Bloque): void {
    if (nombre.length > 12) throw new Error(`trap name too long: ${nombre}`)
    this.triggers.push({ tipo: 'trap', nombre, caja: cajaMm(b) })
  }

  actor(tipo: Clase, nombre: string | number, p: V3, op: Partial<Actor> = {}): Actor {
    const a: Actor = marcar({
      tipo,
      nombre: typeof nombre === 'number' ? nombre : strcode(nombre),
      p: aMm(p),
      d: [0, 0, 0],
      opts: {},
      ...op,
    })
    this.actores.push(a)
    return a
  }

  /** Where the player stands when he comes from nowhere. */
  inicio(p: V3, rumbo: number): void {
    this.actor('ORVEK', PALABRA.ORVEK, [p[0], p[1] + ALTO_CONTROL, p[2]], {
      d: [0, rumbo, 0],
      modelo: 'personajes/orvek.glb',
      anims: 'orvek',
    })
  }

  /** Leads to another stage; `llegada` is where the player's feet arrive there. */
  salida(
    nombre: string,
    x0: number,
    x1: number,
    y0: number,
    y1: number,
    z0: number,
    z1: number,
    destino: string,
    llegada: { p: V3; rumbo: number; mapa?: string },
  ): void {
    this.trampa(nombre, x0, x1, y0, y1, z0, z1)
    const [x, y, z] = llegada.p
    this.salidas.push({
      zona: strcode(nombre),
      cajas: [cajaMm([x0, x1, y0, y1, z0, z1])],
      destino,
      m: strcode(llegada.mapa ?? destino),
      p: aMm([x, y + ALTO_CONTROL, z]),
      rot: llegada.rumbo,
    })
  }

  /** A low way: whoever crawls here is hidden and sees through his own eyes. Narrow ones have small lamps. */
  ducto(...b: Bloque): void {
    this.trampa('hidden', ...b)
    const [x0, x1, , techo, z0, z1] = b
    const [ancho, fondo] = [x1 - x0, z1 - z0]
    if (Math.min(ancho, fondo) > ANCHO_DUCTO) return
    const n = Math.ceil(Math.max(ancho, fondo) / CADA_LAMPARA)
    for (let i = 0; i < n; i++) {
      const k = (i + 0.5) / n
      const [px, pz] = ancho > fondo ? [x0 + ancho * k, (z0 + z1) / 2] : [(x0 + x1) / 2, z0 + fondo * k]
      this.malla.tubo('foco_verde', [px, techo - 0.03, pz], [px, techo, pz], 0.05, {
        lados: 6,
        tapas: 'foco_verde',
      })
      this.lampara({ p: [px, techo - 0.12, pz], color: [0.4, 1, 0.6], fuerza: 0.34, alcance: 3 })
    }
  }

  /** Water with its surface at the box's top. */
  agua(
    nombre: string,
    x0: number,
    x1: number,
    y0: number,
    y1: number,
    z0: number,
    z1: number,
    color: Punto3 = [80, 124, 128],
  ): void {
    const [min, max] = cajaMm([x0, x1, y0, y1, z0, z1])
    this.actor('WT_AREA', nombre, [(x0 + x1) / 2, y1, (z0 + z1) / 2], {
      opts: { b: [...min, ...max], c: color },
    })
    this.superficie('agua', x0, x1, y1, z0, z1)
  }

  /** The surface of something wet: seen from both sides, and nobody stands on it. */
  superficie(tex: NombreTextura, x0: number, x1: number, y: number, z0: number, z1: number): void {
    const nombre = `AGUA_${x0}_${z0}`
    const p: V3 = [x0, y, z0]
    const modelo = this.movil(nombre, p, m =>
      m.plano(tex, [x0, y, z1], [x1 - x0, 0, 0], [0, 0, z0 - z1], { paso: 2 }),
    )
    this.actor('RSURFACE', `${this.id}_${nombre}`, p, { modelo })
  }

  /**
   * What all guards of the stage share: how far they see when calm, in an alert and while they search (m),
   * where up to four reinforcements come from, and how far knocks and shots are heard (m).
   */
  mando(vista: V3, refuerzos: readonly V3[], oido = 8): void {
    this.actor('COMMANDER', `${this.id}_MANDO`, [0, 0, 0], {
      opts: { l: vista.map(mm), v: refuerzos.flatMap(aMm), y: [mm(oido)] },
    })
  }

  /** A round that nobody walks until the script sends a guard on it. */
  camino(nombre: string, nodos: readonly Nodo[]): NodoRuta[] {
    const puntos = nodos.map(([x, y, z, cmd]) => ({ p: aMm([x, y, z]), cmd: cmd ?? 0 }))
    this.rutas.push({ nombre, puntos })
    return puntos
  }

  /** A guard and his round, walked over and over. */
  ronda(nombre: string, nodos: readonly Nodo[], opts: Opciones = {}): void {
    const puntos = this.camino(nombre, nodos)
    const [x, y, z] = nodos[0]!
    this.actor('WATCHER', nombre, [x, y, z], {
      modelo: 'personajes/guardia.glb',
      anims: 'enemy',
      escala: 1,
      paso_caminar: 50,
      ruta: this.rutas.length - 1,
      puntos,
      opts: { r: [this.rutas.length - 1], ...opts },
    })
  }

  /** A model of its own that an actor carries; `dibujar` gets world positions. */
  movil(nombre: string, p: V3, dibujar: (m: Malla) => void): string {
    const malla = new Malla()
    dibujar(malla)
    this.moviles.push({ nombre: `${this.id}_${nombre}`, malla, p })
    return `niveles/${this.id}/${hex4(strcode(`${this.id}_${nombre}`))}.glb`
  }

  /** The view from above for the whole stage, or for whoever is in one of the boxes. */
  vista(v: Vista, nombre = '', ...cajas: Bloque[]): void {
    this.vistas.push({ v, nombre, cajas })
  }

  // --- result

  private hornear(): { horno: Horno; poligonos: Poligono[] } {
    const { op, bloques } = this
    bloques.cerrar(!op.interior)
    const horno = new Horno(bloques, this.lamparas, op.cielo)
    return {
      horno,
      poligonos: [...caraAPoligonos(bloques, horno, op.pasoLuz ?? 1), ...this.malla.hornear(horno)],
    }
  }

  /** All that is seen as one model, for what is no stage: nobody walks there by its records. */
  enUno(): Uint8Array {
    const { horno, poligonos } = this.hornear()
    const moviles = this.moviles.flatMap(m => m.malla.hornear(horno))
    return glb(this.id, aPrimitivas([...poligonos, ...moviles, ...this.lejos.hornear(horno)]))
  }

  construir(): Construido {
    const { id, op, bloques } = this
    const { horno, poligonos } = this.hornear()
    const porPieza = new Map<string, Poligono[]>()
    const decorado: Poligono[] = []
    for (const p of poligonos) {
      const n = p.puntos.length
      const [x, y, z] = p.puntos.reduce((m, q) => [m[0] + q[0] / n, m[1] + q[1] / n, m[2] + q[2] / n], [
        0, 0, 0,
      ] as V3)
      const propia = op.pieza?.([x, y, z])
      const trozo = op.entera ? id : `${id}_${Math.floor(x / LADO_PIEZA)}_${Math.floor(z / LADO_PIEZA)}`
      const k = propia?.[0] ?? trozo
      if (propia) {
        decorado.push({ ...p })
        p.puntos = p.puntos.map(q => [q[0], q[1] - propia[1], q[2]])
      }
      const lista = porPieza.get(k)
      if (lista) lista.push(p)
      else porPieza.set(k, [p])
    }
    if (this.lejos.poligonos.length) porPieza.set(`${id}_lejos`, this.lejos.hornear(horno))
    const piezas = [...porPieza].sort(([a], [b]) => (a < b ? -1 : 1)).map(([k, ps]) => modelo(id, k, ps))
    const moviles = this.moviles.map(m => {
      const propios = m.malla.hornear(horno, m.p)
      const hecho = modelo(id, m.nombre, propios)
      for (const a of this.actores)
        if (a.modelo === hecho.ruta && !DE_ESCENA.includes(a.tipo)) decorado.push(...llevar(propios, a.p))
      return hecho
    })
    if (decorado.length) moviles.push(modelo(id, `${id}_decorado`, decorado))
    const rutas = new Set<string>()
    for (const m of [...piezas, ...moviles]) {
      if (rutas.has(m.ruta)) throw new Error(`two models named ${m.ruta}`)
      rutas.add(m.ruta)
    }

    const pisos: PisoZqc[] = [
      ...bloques.pisos().map(c => ({
        puntos: [
          [c.a[0], c.plano, c.b[0]],
          [c.a[1], c.plano, c.b[0]],
          [c.a[1], c.plano, c.b[1]],
          [c.a[0], c.plano, c.b[1]],
        ] as PisoZqc['puntos'],
        atr: c.atr,
      })),
      ...this.pisos,
    ]
    const paredes: ParedZqc[] = [
      ...bloques
        .muros()
        .map((c): ParedZqc => {
          const [y, h] = c.eje === 0 ? [c.a, c.b] : [c.b, c.a]
          const en = (v: number): Punto3 => (c.eje === 0 ? [c.plano, y[0], v] : [v, y[0], c.plano])
          // What hangs over a passage isn't on the radar.
          const frente = c.plano + c.signo * 100
          const [x, z] = c.eje === 0 ? [frente, (h[0] + h[1]) / 2] : [(h[0] + h[1]) / 2, frente]
          const cuelga = !bloques.macizo(x, y[0] - 60, z)
          return {
            a: en(h[0]),
            b: en(h[1]),
            alto: y[1] - y[0],
            flags: c.flags | (cuelga ? PARED.sinRadar : 0),
          }
        })
        // Lower than this one steps up; what hangs stops the head.
        .filter(w => w.alto > 650 || w.flags & PARED.sinRadar),
      ...this.paredes,
    ]
    const semillas = this.actores
      .filter(a => a.tipo === 'ORVEK')
      .map((a): Punto3 => [a.p[0], a.p[1] - mm(ALTO_CONTROL), a.p[2]])
    const navegacion = new Navegacion(
      { pisos, paredes: [...paredes, ...this.barreras], macizo: (x, y, z) => bloques.macizo(x, y, z) },
      semillas,
    )
    const zqc: Zqc = {
      grupos: [{ paredes, pisos, triggers: this.triggers }],
      zonas: navegacion.zonas,
      rutas: this.rutas.map(r => ({ puntos: r.puntos })),
    }
    const principal = strcode(op.principal ?? id)
    for (const a of this.actores) a.mapa ??= principal
    const nivel: Nivel = {
      id,
      principal,
      visibles: [],
      mapas: [
        {
          id: principal,
          piezas: piezas.map(p => p.ruta),
          modelos: piezas.map(p => Number.parseInt(p.ruta.slice(-8, -4), 16)),
          zqc_json: [`niveles/${id}/suelo.json`],
        },
      ],
      actores: this.actores,
      luz: luzNivel(this.lamparas, op.cielo, op.ambiente),
      juego: { fondo: op.fondo },
      salidas: this.salidas,
      demos: [],
    }
    return {
      nivel,
      zqc,
      modelos: [...piezas, ...moviles],
      puertas: this.puertas,
      camaras: camaras(
        id,
        this.vistas,
        this.triggers.filter(t => t.nombre === 'hidden').map(t => t.caja),
      ),
      navegacion,
      rutas: this.rutas.map(r => r.nombre),
    }
  }
}

/** Shapes about their actor's origin, where he stands. */
const llevar = (poligonos: readonly Poligono[], [x, y, z]: Punto3): Poligono[] =>
  poligonos.map(p => ({
    ...p,
    puntos: p.puntos.map((q): V3 => [q[0] + x / 1000, q[1] + y / 1000, q[2] + z / 1000]),
  }))

function modelo(id: string, nombre: string, poligonos: Poligono[]): Modelo {
  const primitivas = aPrimitivas(poligonos)
  return {
    ruta: `niveles/${id}/${hex4(strcode(nombre))}.glb`,
    datos: glb(nombre, primitivas),
    primitivas: primitivas.length,
    dobles: primitivas.flatMap((p, i) => (p.textura.transparencia ? [i] : [])),
  }
}
