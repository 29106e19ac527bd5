// Settings of the headset's two controllers: what each button does, how the stick turns, which hand leads.
// The map is kept for a right-handed player; a left-handed one finds it mirrored.

import { guardar, leer } from '../comun/preferencias'
import { limitar } from '../comun/unidades'
import type { Rotulo } from '../idioma'
import { avisarCambio } from './cambios'
import { leerRegistro, registro } from './guardado'

export type Lado = 'right' | 'left'

/** Buttons of the controllers' standard profile, in the order in which lists show them. */
export const BOTONES_QUEST: readonly { lado: Lado; i: number; nombre: string; en: string }[] = [
  { lado: 'right', i: 4, nombre: 'A', en: 'A' },
  { lado: 'right', i: 5, nombre: 'B', en: 'B' },
  { lado: 'left', i: 4, nombre: 'X', en: 'X' },
  { lado: 'left', i: 5, nombre: 'Y', en: 'Y' },
  { lado: 'right', i: 0, nombre: 'Gatillo der.', en: 'Right trigger' },
  { lado: 'left', i: 0, nombre: 'Gatillo izq.', en: 'Left trigger' },
  { lado: 'right', i: 1, nombre: 'Apretón der.', en: 'Right grip' },
  { lado: 'left', i: 1, nombre: 'Apretón izq.', en: 'Left grip' },
  { lado: 'right', i: 3, nombre: 'Clic palanca der.', en: 'Right stick click' },
  { lado: 'left', i: 3, nombre: 'Clic palanca izq.', en: 'Left stick click' },
]

/** `ayuda` stands in the headset's help, whose font has capitals only. */
const ACCIONES = [
  { id: null, texto: 'Nada', en: 'Nothing', ayuda: '', ayudaEn: '' },
  {
    id: 'cuadrado',
    texto: 'Disparar / usar el arma (□)',
    en: 'Fire / use the weapon (□)',
    ayuda: 'DISPARAR / USAR EL ARMA',
    ayudaEn: 'FIRE / USE THE WEAPON',
  },
  {
    id: 'circulo',
    texto: 'Golpe / acción · aceptar (○)',
    en: 'Punch / action · accept (○)',
    ayuda: 'GOLPE / ACCION / ACEPTAR',
    ayudaEn: 'PUNCH / ACTION / ACCEPT',
  },
  {
    id: 'cruz',
    texto: 'Agacharse / cuerpo a tierra · volver (✕)',
    en: 'Crouch / lie down · back (✕)',
    ayuda: 'AGACHARSE / CUERPO A TIERRA / VOLVER',
    ayudaEn: 'CROUCH / LIE DOWN / BACK',
  },
  {
    id: 'triangulo',
    texto: '△ (en los menús)',
    en: '△ (in menus)',
    ayuda: 'TRIANGULO (EN LOS MENUS)',
    ayudaEn: 'TRIANGLE (IN MENUS)',
  },
  {
    id: 'L2',
    texto: 'Ítems (mantener, L2)',
    en: 'Items (hold, L2)',
    ayuda: 'ITEMS (MANTENER)',
    ayudaEn: 'ITEMS (HOLD)',
  },
  {
    id: 'R2',
    texto: 'Armas (mantener, R2)',
    en: 'Weapons (hold, R2)',
    ayuda: 'ARMAS (MANTENER)',
    ayudaEn: 'WEAPONS (HOLD)',
  },
  {
    id: 'L1',
    texto: 'Sacar / guardar el ítem (L1)',
    en: 'Take out / put away the item (L1)',
    ayuda: 'SACAR / GUARDAR EL ITEM',
    ayudaEn: 'ITEM IN / OUT',
  },
  {
    id: 'R1',
    texto: 'Sacar / guardar el arma (R1)',
    en: 'Draw / put away the weapon (R1)',
    ayuda: 'SACAR / GUARDAR EL ARMA',
    ayudaEn: 'WEAPON IN / OUT',
  },
  {
    id: 'start',
    texto: 'Menú del casco / pausa (START)',
    en: 'Headset menu / pause (START)',
    ayuda: 'MENU DEL CASCO / PAUSA',
    ayudaEn: 'HEADSET MENU / PAUSE',
  },
  { id: 'select', texto: 'Vócast (SELECT)', en: 'Vocast (SELECT)', ayuda: 'VOCAST', ayudaEn: 'VOCAST' },
] as const

export type AccionQuest = (typeof ACCIONES)[number]['id']
export const ACCIONES_QUEST: readonly (Rotulo & { id: AccionQuest; ayuda: string; ayudaEn: string })[] =
  ACCIONES

export const ANGULOS_GIRO: readonly number[] = [15, 30, 45, 90]
export const VELOCIDADES_GIRO: readonly number[] = [45, 90, 135, 180, 270]
export const ZONAS_MUERTAS: readonly number[] = [0.05, 0.1, 0.15, 0.2, 0.25, 0.3, 0.4]
export const VIBRAS_QUEST: readonly number[] = [0, 0.25, 0.5, 0.75, 1]

export type MapaQuest = Record<Lado, Record<number, AccionQuest>>

export interface AjustesQuest {
  giro: 'suave' | 'saltos'
  /** Degrees of one snap. */
  angulo: number
  /** Degrees a second. */
  velGiro: number
  zonaMuerta: number
  /** Strength, 0..1. */
  vibra: number
  zurdo: boolean
  /** Walk towards where the controller points, or where the head looks. */
  dir: 'control' | 'mirada'
}

const FABRICA: Readonly<AjustesQuest> = {
  giro: 'suave',
  angulo: 30,
  velGiro: 90,
  zonaMuerta: 0.15,
  vibra: 1,
  zurdo: false,
  dir: 'control',
}

const mapaFabrica = (): MapaQuest => ({
  right: { 0: 'cuadrado', 1: 'R2', 3: 'R1', 4: 'circulo', 5: 'cruz' },
  left: { 0: null, 1: 'L2', 3: 'start', 4: 'triangulo', 5: 'select' },
})

/** The live record. `giroElegido`: the turn mode was chosen by hand. */
export const quest: AjustesQuest & { mapa: MapaQuest; giroElegido: boolean } = {
  ...FABRICA,
  mapa: mapaFabrica(),
  giroElegido: false,
}

const esAccion = (v: unknown): v is AccionQuest => ACCIONES.some(a => a.id === v)

const VALORES: Partial<Record<keyof AjustesQuest, readonly unknown[]>> = {
  giro: ['suave', 'saltos'],
  dir: ['control', 'mirada'],
}

const sirve = (k: keyof AjustesQuest, v: unknown): boolean =>
  VALORES[k]?.includes(v) ?? (typeof v === typeof FABRICA[k] && (typeof v !== 'number' || Number.isFinite(v)))

function cargar(): void {
  const guardado = leerRegistro('hw_quest')
  quest.giroElegido = guardado.giroElegido === true
  for (const k of ['giro', 'angulo', 'velGiro', 'zonaMuerta', 'vibra'] as const) {
    if (sirve(k, guardado[k])) Object.assign(quest, { [k]: guardado[k] })
  }
  // Turn modes of before the choice was marked don't count.
  if (!quest.giroElegido) quest.giro = FABRICA.giro
  const mapa = registro(guardado.mapa)
  for (const { lado, i } of BOTONES_QUEST) {
    const accion = registro(mapa[lado])[i]
    if (esAccion(accion)) quest.mapa[lado][i] = accion
  }
  if (!conStart()) quest.mapa.left[3] = 'start'
  quest.zurdo = leer('hw_vrzurdo') === '1'
  if (leer('hw_vrdir') === 'mirada') quest.dir = 'mirada'
}

function grabar(): void {
  const { zurdo, dir, ...resto } = quest
  guardar('hw_quest', JSON.stringify(resto))
  guardar('hw_vrzurdo', zurdo ? '1' : '0')
  guardar('hw_vrdir', dir)
  avisarCambio()
}

/** How many buttons open the headset's menu. */
const conStart = (): number => BOTONES_QUEST.filter(b => quest.mapa[b.lado][b.i] === 'start').length

const ladoGuardado = (lado: Lado): Lado => (quest.zurdo ? (lado === 'right' ? 'left' : 'right') : lado)

export function ponerQuest(clave: string, valor: unknown): boolean {
  if (!Object.hasOwn(FABRICA, clave) || !sirve(clave as keyof AjustesQuest, valor)) return false
  Object.assign(quest, { [clave]: valor })
  if (clave === 'giro') quest.giroElegido = true
  grabar()
  return true
}

/** What the button in the player's hand does. */
export const accionQuest = (lado: Lado, i: number): AccionQuest => quest.mapa[ladoGuardado(lado)][i] ?? null

/** The map as the hands feel it, only buttons with an action. */
export function mapaQuest(): Record<Lado, Record<number, NonNullable<AccionQuest>>> {
  const mapa: Record<Lado, Record<number, NonNullable<AccionQuest>>> = { right: {}, left: {} }
  for (const { lado, i } of BOTONES_QUEST) {
    const accion = accionQuest(lado, i)
    if (accion) mapa[lado][i] = accion
  }
  return mapa
}

export function botonQuestDe(accion: string, en = false): string | null {
  const b = BOTONES_QUEST.find(({ lado, i }) => accionQuest(lado, i) === accion)
  return b?.[en ? 'en' : 'nombre'] ?? null
}

function puede(lado: Lado, i: number, accion: unknown): accion is AccionQuest {
  if (!esAccion(accion) || !BOTONES_QUEST.some(b => b.lado === lado && b.i === i)) return false
  // Without START there would be no way into the headset's menu.
  return accion === 'start' || accionQuest(lado, i) !== 'start' || conStart() > 1
}

export function asignarQuest(lado: Lado, i: number, accion: string | null): boolean {
  if (!puede(lado, i, accion)) return false
  quest.mapa[ladoGuardado(lado)][i] = accion
  grabar()
  return true
}

/** Steps a button to the next action that it may take. */
export function rotarQuest(lado: Lado, i: number, d: number): boolean {
  const n = ACCIONES.length
  const aqui = ACCIONES.findIndex(a => a.id === accionQuest(lado, i))
  for (let k = 1; k < n; k++) {
    const otra = ACCIONES[(aqui + Math.sign(d) * k + n) % n]!
    if (asignarQuest(lado, i, otra.id)) return true
  }
  return false
}

export function restaurarBotonesQuest(): void {
  quest.mapa = mapaFabrica()
  grabar()
}

export function restaurarQuest(): void {
  Object.assign(quest, FABRICA, { mapa: mapaFabrica(), giroElegido: false })
  grabar()
}

export const vibraQuest = (): number => limitar(quest.vibra, 0, 1)

/** The value beside `v` in an option's list. A number that isn't in it counts as the nearest one. */
export function pasoLista<T>(lista: readonly T[], v: T, d: number, vuelta = false): T {
  const n = lista.length
  let i = lista.findIndex(
    x => x === v || (typeof x === 'number' && typeof v === 'number' && Math.abs(x - v) < 1e-6),
  )
  if (i < 0) {
    i = 0
    const lejos = (x: T) => (typeof x === 'number' && typeof v === 'number' ? Math.abs(x - v) : 0)
    lista.forEach((x, j) => {
      if (lejos(x) < lejos(lista[i]!)) i = j
    })
  }
  return lista[vuelta ? (((i + d) % n) + n) % n : limitar(i + d, 0, n - 1)]!
}

/** For the headset's menu, whose font has capitals only. */
export const mayusculas = (s: string): string =>
  s.normalize('NFD').replace(/\p{M}/gu, '').replace(/\.$/, '').toUpperCase()

/** Help lines of the headset's menu. `ahora`: what some actions do for the time being; an empty text is nothing. */
export function ayudaQuest(en = false, ahora: Readonly<Record<string, string>> = {}): string[] {
  const lineas = en ? palancasEn() : palancas()
  for (const b of BOTONES_QUEST) {
    const accion = accionQuest(b.lado, b.i)
    const hace = accion && ACCIONES.find(a => a.id === accion)
    const que = hace && (ahora[accion] ?? (en ? hace.ayudaEn : hace.ayuda))
    if (que) lineas.push(`${mayusculas(en ? b.en : b.nombre)}: ${que}`)
  }
  return lineas
}

function palancas(): string[] {
  const [mueve, gira] = quest.zurdo ? ['DER', 'IZQ'] : ['IZQ', 'DER']
  const giro = quest.giro === 'suave' ? 'GIRAR SUAVE' : `GIRAR DE A ${quest.angulo} GRADOS`
  return [`PALANCA ${mueve}: MOVERSE (A FONDO = CORRER)`, `PALANCA ${gira}: ${giro}`]
}
function palancasEn(): string[] {
  const [mueve, gira] = quest.zurdo ? ['RIGHT', 'LEFT'] : ['LEFT', 'RIGHT']
  const giro = quest.giro === 'suave' ? 'TURN SMOOTHLY' : `TURN BY ${quest.angulo} DEGREES`
  return [`${mueve} STICK: MOVE (ALL THE WAY = RUN)`, `${gira} STICK: ${giro}`]
}

cargar()
