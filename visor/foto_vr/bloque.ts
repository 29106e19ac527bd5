// Reads the `foto` block of a room file. Extras that can't be read are left out; without a doll there is no session.
import {
  entero,
  esRegistro,
  lista,
  listaDe,
  mapaDe,
  numero,
  numeros,
  punto3,
  type Registro,
  registro,
  rutaSegura,
  texto,
} from '../comun/leer'
import type { Punto3 } from '../comun/tipos_nivel'
import type { DatosPelo } from '../foto_pelo'
import type {
  BloqueFoto,
  DatosBrillo,
  DatosMuneca,
  DatosPieza,
  Entrada1,
  EscenarioFoto,
  LuzFoto,
  ModeloFoto,
  SonidoPose,
  SucesoPose,
} from './tipos'

/** An hour. */
const MAX_TICKS = 108_000
const MAX_HUESO = 255
/** More pieces than any doll or set has. */
const MAX_MODELOS = 500

/**
 * One array shared by all that fall back to it, from a model's place to the light's colour, so
 * nobody may write into what they get.
 */
const ORIGEN: Punto3 = [0, 0, 0]
/** Morph groups by the type of event that moves them: face, mouth, hand, second hand. */
const GRUPOS: Readonly<Record<number, number>> = { 1: 0xba38, 2: 0xb7d9, 3: 0x6b49, 4: 0xa344 }

/**
 * For files that can't be done without: a refused path throws and ends the reading of the whole
 * block, instead of losing one entry.
 */
const ruta = (v: Registro, miembro: string): string => {
  const r = rutaSegura(v[miembro])
  if (!r) throw new Error(`photo session: no path in "${miembro}"`)
  return r
}

/**
 * A channel out of range is not clamped: [0, 256, 10] gives null, and the caller decides what
 * stands in for it.
 */
const rgb = (v: unknown): Punto3 | null => {
  const p = punto3(v)
  return p && [p[0], p[1], p[2]].every(c => c >= 0 && c <= 255) ? p : null
}

// ---- the set

const modelo = (v: unknown): ModeloFoto | null => {
  const m = registro(v)
  const donde = rutaSegura(m.modelo)
  return donde
    ? {
        modelo: donde,
        pos: punto3(m.pos) ?? ORIGEN,
        rot: numero(m.rot),
        color: punto3(m.color),
        grupo: texto(m.tipo) || texto(m.nombre),
      }
    : null
}

function entrada1(v: unknown): Entrada1 | null {
  if (!esRegistro(v)) return null
  return {
    piezas: listaDe(v.piezas, x => {
      const p = registro(x)
      const donde = rutaSegura(p.modelo)
      const de = punto3(p.de)
      // A piece without an end gets its start as its end. The cut to MAX_MODELOS comes after the
      // reading, so refused entries don't count towards it.
      return donde && de ? { modelo: donde, de, a: punto3(p.a) ?? de } : null
    }).slice(0, MAX_MODELOS),
    ticks: entero(v.ticks, 1, 1, MAX_TICKS),
    sucesos: listaDe(v.sucesos, x => {
      const [tick, flash, sonido] = lista(x)
      return {
        tick: entero(tick, 0, 0, MAX_TICKS),
        flash: entero(flash, 0, 0, MAX_TICKS),
        sonido: entero(sonido, 0, 0, 0xffff),
      }
    }),
  }
}

function escenario(v: unknown): EscenarioFoto | null {
  if (!esRegistro(v)) return null
  return {
    anillos: listaDe(v.anillos, x => rutaSegura(registro(x).modelo)).slice(0, MAX_MODELOS),
    modelos: listaDe(v.modelos, modelo).slice(0, MAX_MODELOS),
    hex: rgb(v.hex),
    set1: entrada1(v.set1),
  }
}

// ---- the doll

const pieza = (v: unknown): DatosPieza => {
  const p = registro(v)
  // Morph looks a variant up by the hex4 of its number, so just keys of four lower-case hex digits
  // are kept: `ba38` stays, `BA38` and `a38` go.
  return {
    modelo: ruta(p, 'modelo'),
    hueso: entero(p.hueso, -1, 0, MAX_HUESO),
    hash: texto(p.hash),
    nombre: texto(p.nombre),
    variantes: mapaDe(p.variantes, (x, k) => (/^[\da-f]{4}$/.test(k) ? rutaSegura(x) : null)),
    mensaje: entero(p.mensaje, 0, 0, 0xffff),
  }
}

const suceso = (v: unknown): SucesoPose | null => {
  const [cuadro, tipo, modo, ticks, a, b, c] = numeros(v)
  // The fields go by position, and five numbers are the least that an event needs; b and c matter
  // for type 0 alone, where the last three make a point.
  if (ticks === undefined || a === undefined) return null
  const comun = { cuadro, modo, ticks: entero(ticks, 0, 0, MAX_TICKS) }
  if (tipo === 0) {
    const punto = punto3([a, b, c])
    return punto && { ...comun, punto }
  }
  const grupo = GRUPOS[tipo]
  // Types outside GRUPOS give null. The variant keeps its low 16 bits, so 70000 becomes 4464.
  return grupo === undefined ? null : { ...comun, grupo, variante: a & 0xffff }
}

const sonido = (v: unknown): SonidoPose | null => {
  const [cuadro, id] = numeros(v)
  return id === undefined ? null : { cuadro, id }
}

function porPose<T>(v: unknown, leer: (x: unknown) => T | null): ReadonlyMap<number, T[]> {
  const m = new Map<number, T[]>()
  // The keys are text and become numbers here; should two give the same one, as `7` and `07` do,
  // the later list replaces the earlier.
  for (const [n, suyos] of mapaDe(v, x => listaDe(x, leer))) m.set(Number(n), suyos)
  return m
}

function muneca(v: unknown): DatosMuneca {
  const m = registro(v)
  return {
    movs: ruta(m, 'movs'),
    cuerpo: ruta(m, 'cuerpo'),
    piezas: lista(m.piezas).slice(0, MAX_MODELOS).map(pieza),
    sueltos: lista(m.sueltos)
      .slice(0, MAX_MODELOS)
      .map(x => ({ modelo: ruta(registro(x), 'modelo'), tipo: texto(registro(x).tipo) })),
    p: punto3(m.p) ?? ORIGEN,
    d: punto3(m.d) ?? ORIGEN,
    eventos: porPose(m.eventos, suceso),
    sonidos: porPose(m.sonidos, sonido),
  }
}

function luz(v: unknown): LuzFoto {
  const { main, amb } = registro(v)
  const [direccion, color] = lista(main)
  const d = punto3(direccion)
  // A direction without length can't be normalised, so straight down takes its place. With both
  // colours missing the main light adds nothing, and the shader in material.ts gives each vertex
  // 64 * 128 / 256 / 128 = 0.25 of its colour.
  return {
    direccion: d && Math.hypot(...d) > 0 ? d : [0, -1, 0],
    color: rgb(color) ?? ORIGEN,
    ambiente: rgb(amb) ?? [128, 128, 128],
  }
}

/**
 * Each row keeps its place, even an empty one, because ponerBrillo matches rows to meshes by
 * index.
 */
const mapa = (v: unknown): number[][] => lista(v).map(x => numeros(x))

function pelo(v: unknown): DatosPelo | null {
  const p = registro(v)
  // No model means no hair, which is allowed; a model whose path is refused throws in `ruta`.
  if (!p.modelo) return null
  return {
    modelo: ruta(p, 'modelo'),
    tipo: texto(p.tipo),
    offset: punto3(p.offset) ?? ORIGEN,
    hueso: entero(p.hueso, -1, 0, MAX_HUESO),
    mapa: mapa(p.mapa),
    base: numeros(p.base),
    juegos: mapa(p.juegos),
    l: numeros(p.l),
    h: numeros(p.h),
  }
}

const brillo = (v: unknown): DatosBrillo | null => {
  const b = registro(v)
  const textura = registro(b.textura)
  const png = rutaSegura(textura.png)
  return png
    ? {
        pieza: texto(b.pieza),
        png,
        abr: entero(textura.abr, 0, 0, 3),
        objetos: new Set(numeros(b.objetos)),
        mapa: mapa(b.mapa),
      }
    : null
}

/** Throws when the block has no doll, or names a file where none can be. */
export function leerBloque(v: unknown): BloqueFoto {
  const b = registro(v)
  const intro = b.intro === 1 || b.intro === 2 ? b.intro : 0
  // Escenario starts at ring 5 and lets a ring be crossed while its number is above `nivel`, so
  // the fallback 5 opens none. A pose that is no list is read as a list of one.
  return {
    tiempo: numero(b.tiempo, 0, 0),
    nivel: entero(b.nivel, 5, 0, 5),
    radios: numeros(b.radios),
    intro,
    escenario: escenario(b.escenario),
    muneca: muneca(b.muneca),
    arreglo: Array.isArray(b.arreglo) ? numeros(b.arreglo) : null,
    poses: mapaDe(b.poses, x => (Array.isArray(x) ? numeros(x) : numeros([x]))),
    luz: luz(b.luz),
    pelo: pelo(b.pelo),
    envmap: listaDe(b.envmap, brillo),
  }
}
