// Settings of the headset's two controllers: what each button does, how the stick turns, which hand leads.
// The map is kept for a right-handed player; a left-handed one finds it mirrored.
import { guardar, leer } from '../comun/preferencias'
import { limitar } from '../comun/unidades'
import { avisarCambio } from './cambios'
import { leerRegistro, registro } from './guardado'

export type Lado = 'right' | 'left'

/** Buttons of the controllers' standard profile, in the order in which lists show them. */
export const BOTONES_QUEST: readonly { lado: Lado; i: number; nombre: string }[] = [
  { lado: 'right', i: 4, nombre: 'A' },
  { lado: 'right', i: 5, nombre: 'B' },
  { lado: 'left', i: 4, nombre: 'X' },
  { lado: 'left', i: 5, nombre: 'Y' },
  { lado: 'right', i: 0, nombre: 'Gatillo der.' },
  { lado: 'left', i: 0, nombre: 'Gatillo izq.' },
  { lado: 'right', i: 1, nombre: 'Apretón der.' },
  { lado: 'left', i: 1, nombre: 'Apretón izq.' },
  { lado: 'right', i: 3, nombre: 'Clic palanca der.' },
  { lado: 'left', i: 3, nombre: 'Clic palanca izq.' },
]

/** `ayuda` stands in the headset's help, whose font has capitals only. */
const ACCIONES = [
  { id: null, texto: 'Nada', ayuda: '' },
  { id: 'cuadrado', texto: 'Disparar / usar el arma (□)', ayuda: 'DISPARAR / USAR EL ARMA' },
  { id: 'circulo', texto: 'Golpe / acción · aceptar (○)', ayuda: 'GOLPE / ACCION / ACEPTAR' },
  {
    id: 'cruz',
    texto: 'Agacharse / cuerpo a tierra · volver (✕)',
    ayuda: 'AGACHARSE / CUERPO A TIERRA / VOLVER',
  },
  { id: 'triangulo', texto: '△ (en los menús)', ayuda: 'TRIANGULO (EN LOS MENUS)' },
  { id: 'L2', texto: 'Ítems (mantener, L2)', ayuda: 'ITEMS (MANTENER)' },
  { id: 'R2', texto: 'Armas (mantener, R2)', ayuda: 'ARMAS (MANTENER)' },
  { id: 'L1', texto: 'Sacar / guardar el ítem (L1)', ayuda: 'SACAR / GUARDAR EL ITEM' },
  { id: 'R1', texto: 'Sacar / guardar el arma (R1)', ayuda: 'SACAR / GUARDAR EL ARMA' },
  { id: 'start', texto: 'Menú del casco / pausa (START)', ayuda: 'MENU DEL CASCO / PAUSA' },
  { id: 'select', texto: 'Vócast (SELECT)', ayuda: 'VOCAST' },
] as const

export type AccionQuest = (typeof ACCIONES)[number]['id']
export const ACCIONES_QUEST: readonly { id: AccionQuest; texto: string; ayuda: string }[] = ACCIONES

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

export const botonQuestDe = (accion: string): string | null =>
  BOTONES_QUEST.find(b => accionQuest(b.lado, b.i) === accion)?.nombre ?? null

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

const mayusculas = (s: string) => s.normalize('NFD').replace(/\p{M}/gu, '').replace(/\.$/, '').toUpperCase()

/** Help lines of the headset's menu. */
export function ayudaQuest(): string[] {
  const [mueve, gira] = quest.zurdo ? ['DER', 'IZQ'] : ['IZQ', 'DER']
  const giro = quest.giro === 'suave' ? 'GIRAR SUAVE' : `GIRAR DE A ${quest.angulo} GRADOS`
  const lineas = [`PALANCA ${mueve}: MOVERSE (A FONDO = CORRER)`, `PALANCA ${gira}: ${giro}`]
  for (const { lado, i, nombre } of BOTONES_QUEST) {
    const accion = accionQuest(lado, i)
    if (accion) lineas.push(`${mayusculas(nombre)}: ${ACCIONES.find(a => a.id === accion)!.ayuda}`)
  }
  return lineas
}

cargar()
