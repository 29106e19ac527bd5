// Makes the loft's rooms: for each mode a record with its rules, and what all modes share, once.
import { strcode } from '../../visor/comun/hash'
import type { Actor, Opciones } from '../../visor/comun/tipos_nivel'
import { mm } from '../mundo/bloques'
import { type Construido, Escenario, RUMBO } from '../mundo/escenario'
import type { V3 } from '../mundo/horno'
import { escribirModelos } from '../mundo/modelos'
import type { Paquete } from '../paquete'
import { rutaModelo } from './blancos'
import { chispasDe } from './chispas'
import { bajo } from './cuartos/bajo'
import { camara } from './cuartos/camara'
import type { Cuarto } from './cuartos/cuarto'
import { foco } from './cuartos/foco'
import { golpe } from './cuartos/golpe'
import { pasos } from './cuartos/pasos'
import { todo } from './cuartos/todo'
import { desvan, PARED } from './desvan'
import {
  clavesRecord,
  MARCAS_SUPERVIVENCIA,
  type Marcas,
  MODO,
  progreso,
  records,
  SALAS,
  type Sala,
  type Tema,
} from './tabla'
import { ventana } from './ventanas'
import type { Dicho } from './voces'

export const CUARTOS: Record<Tema, Cuarto> = { pasos, golpe, foco, camara, bajo, todo }

type Modo = (typeof MODO)[keyof typeof MODO]

/** Ticks that a room, or a whole run, may take. Training has no clock against it. */
const LIMITE: Record<Modo, number> = {
  [MODO.entrenamiento]: 0,
  [MODO.contrarreloj]: 3600,
  [MODO.relevo]: 9000,
  [MODO.tiro]: 3600,
  [MODO.supervivencia]: 9000,
}
/** Ticks that a bullet left is worth. */
const BALA = 20
/** Two hits fell a guard of the loft. */
const VIDA: Opciones = { l: [128] }
/** An alert brings nobody back: six rounds are for two men. */
const NO_VUELVE: Opciones = { g: [0] }
/** In survival a guard leaves bullets. */
const DEJA: Opciones = { h: [3, 4] }

/**
 * The view's middle keeps so far from the northern wall, m, and from the southern one, in depths of the room; but it
 * comes so near to where he begins that he stands in the picture.
 */
const MARGEN = { norte: 4.2, sur: 0.47, inicio: 0.385 } as const

export const puntoMm = (p: V3): [number, number, number] => [mm(p[0]), mm(p[1]), mm(p[2])]

const CIELO = {
  luna: [-0.35, -0.87, -0.35],
  colorLuna: [0.34, 0.42, 0.62],
  abierto: [0.16, 0.17, 0.22],
  cerrado: [0.09, 0.08, 0.08],
} as const

/** The room as a stage, with all who are ever in it. */
export const construir = (s: Sala) => levantar(s.id, CUARTOS[s.tema])

/** The same for any place in the loft. */
export function levantar(id: string, cuarto: Cuarto): { e: Escenario; c: Construido } {
  const e = new Escenario(id, {
    cielo: CIELO,
    fondo: [0, 0, 0],
    ambiente: [104, 98, 92],
    interior: true,
    entera: true,
    pasoLuz: 0.5,
  })
  desvan(e, cuarto.x, cuarto.z)
  cuarto.mundo(e)
  // The room stays in the picture wherever he goes.
  const [norte, sur] = cuarto.z
  const fondo = sur - norte
  const hasta = Math.max(sur - MARGEN.sur * fondo, cuarto.inicio[2] - MARGEN.inicio * fondo)
  e.vista({
    inclinacion: 720,
    distancia: 1.22 * fondo,
    mira: { x: [-1.5, 1.5], z: [norte + MARGEN.norte, hasta] },
  })
  e.inicio(cuarto.inicio, RUMBO.norte)
  return { e, c: e.construir() }
}

// ---------------------------------------------------------------- rules

const MARCAS: Record<Modo, (s: Sala) => Marcas | undefined> = {
  [MODO.entrenamiento]: () => undefined,
  [MODO.contrarreloj]: s => s.contrarreloj,
  // The engine ranks this run by itself.
  [MODO.relevo]: () => undefined,
  [MODO.tiro]: s => s.tiro,
  [MODO.supervivencia]: s => (s === SALAS.at(-1) ? MARCAS_SUPERVIVENCIA : undefined),
}

/** The shooting rooms' own: nobody need sneak there, and the way out comes last. */
const TIRO = {
  dice: {
    en: ['TWO GUARDS, SIX ROUNDS: SHOOT.', 'THEN THE WAY OUT OPENS.'],
    es: ['Dos guardias, seis balas: dispara.', 'Después se abre la salida.'],
  },
  consejo: {
    en: '{cuadrado}: fire · Hold {triangulo} and turn: aim',
    es: '{cuadrado}: disparar · Mantener {triangulo} y girar: apuntar',
  },
} as const

export const VOCES: Dicho[] = ['primero', 'segundo', 'tercero', 'fuera']

function fin(s: Sala, modo: Modo) {
  const sigue = SALAS.filter(o => modo !== MODO.tiro || o.tiro)[
    (modo === MODO.tiro ? SALAS.filter(o => o.tiro) : SALAS).indexOf(s) + 1
  ]
  const corrida = modo === MODO.relevo || modo === MODO.supervivencia
  if (corrida && sigue) return { automatico: { st: sigue.id, cuadros: 75 } }
  const otra = { tipo: 'reintentar' }
  const menu = { tipo: 'menu' }
  const voces = modo === MODO.entrenamiento ? VOCES.map((): Dicho => 'aprendida') : VOCES
  // A run is tried again as a whole: its last room alone, with the time of the others, would be no run.
  if (corrida) return { opciones: [{ tipo: 'modo', st: SALAS[0]?.id, modo }, menu], voces }
  const adelante = sigue
    ? { tipo: 'siguiente', st: sigue.id }
    : modo === MODO.entrenamiento
      ? { tipo: 'modo', st: SALAS[0]?.id, modo: MODO.supervivencia }
      : null
  return { opciones: adelante ? [otra, adelante, menu] : [otra, menu], voces }
}

function reglas(p: Paquete, s: Sala, modo: Modo) {
  const { meta } = CUARTOS[s.tema]
  const { dice, consejo } = modo === MODO.tiro ? TIRO : CUARTOS[s.tema]
  const n = SALAS.indexOf(s) + 1
  const marcas = MARCAS[modo](s)
  const armado = modo === MODO.tiro || modo === MODO.supervivencia
  return {
    sala: s.id,
    modo,
    limite: LIMITE[modo],
    ventana: ventana(p, [`ROOM ${n}`, s.nombre.en], dice),
    meta: {
      p: puntoMm([meta[0], meta[1] + 1, meta[2]]),
      goal: { modelo: rutaModelo('sala_meta'), p: puntoMm(meta), d: [0, 0, 0] },
      aparece_al_limpiar: modo === MODO.tiro,
    },
    ...(modo === MODO.tiro && {
      tiro: { espera: BALA },
      municion: { balas: 6, max: 6, silenciador: true },
      // Whoever faces a guard to shoot him is seen.
      visto_falla: false,
    }),
    ...(modo === MODO.supervivencia && {
      municion: { balas: 6, max: 12, silenciador: true },
      items: { tervik: 'armas/suelo/balas.glb' },
    }),
    ...(marcas && { ranking: { vars: clavesRecord(modo, s.id), inicial: records(marcas) } }),
    clear: { ...fin(s, modo), ...(!armado && { progreso: progreso(s) }) },
    voz: 'tarde' satisfies Dicho,
    consejo,
  }
}

// ---------------------------------------------------------------- camera

/** Longer than anybody reads. */
const SIEMPRE = 100_000
/** Ticks of the entry for which the goal is shown. */
const MUESTRA_META = 28

export function camaras(
  { llega, meta, muestra, tiro, z }: Cuarto,
  { camaras: de }: Construido,
  modo: Modo = MODO.entrenamiento,
) {
  const corte = ([ojo, centro]: readonly [V3, V3], cuadros: number) => ({
    corte: { ojo: puntoMm(ojo), centro: puntoMm(centro), cuadros },
  })
  /** All of the room, for whoever reads the briefing. */
  const fondo = z[1] - z[0]
  const vista = [
    [0, fondo * 1.14, fondo * 0.78],
    [0, 0, -0.4],
  ] as const
  const primero = modo === MODO.tiro ? tiro?.muestra : muestra
  const datos = de as { inicial: object[] }
  return {
    ...datos,
    inicial: [...datos.inicial, corte(vista, SIEMPRE)],
    // The way's end first, or whom he has to hit, then the player comes.
    ventana: [corte(primero ?? [llega[0], [meta[0], 0.3, meta[2]]], MUESTRA_META)],
    llegada: [corte(llega, SIEMPRE)],
  }
}

// ---------------------------------------------------------------- files

const DE_MODO: Partial<Record<Modo, Opciones>> = {
  [MODO.tiro]: { ...VIDA, ...NO_VUELVE },
  [MODO.supervivencia]: { ...VIDA, ...DEJA },
}

/** Who is there in this mode, and what he is like. */
export function actoresDe(s: Sala, { nivel }: Construido, modo: Modo): Actor[] {
  const { tiro } = CUARTOS[s.tema]
  const falta = modo === MODO.tiro || !tiro ? -1 : strcode(tiro.solo)
  return nivel.actores
    .filter(a => a.nombre !== falta)
    .map(a => (a.tipo === 'WATCHER' ? { ...a, opts: { ...a.opts, ...DE_MODO[modo] } } : a))
}

export function escribirSalas(p: Paquete): void {
  for (const s of SALAS) {
    const { e, c } = construir(s)
    const { x, z } = CUARTOS[s.tema]
    p.json(`niveles/${s.id}/suelo.json`, c.zqc)
    escribirModelos(p, `niveles/${s.id}`, c)
    p.json(`vr/${s.id}/chispas_n.json`, chispasDe(e.bloques, [...x, 0, PARED, ...z]))
    for (const modo of Object.values(MODO)) {
      if (modo === MODO.tiro && !s.tiro) continue
      p.json(`vr/${s.id}_${modo}.json`, {
        ...c.nivel,
        actores: actoresDe(s, c, modo),
        vr: reglas(p, s, modo),
      })
      p.json(`vr/${s.id}/camaras_${modo}.json`, camaras(CUARTOS[s.tema], c, modo))
    }
  }
}
