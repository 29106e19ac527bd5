// Names, maxima and name patterns of weapons and items. A pack that has its own brings them in `hud/equipo.json`,
// in the same form; what is missing or broken there stays as it is here.
import { IT, NOMBRE_ARMA, NOMBRE_ITEM, WP } from '../comun/equipo'
import { entero, lista, listaDe, registro, rutaSegura, texto } from '../comun/leer'
import { CLASE } from './tablas'

export { NOMBRE_ARMA, NOMBRE_ITEM }

/** What one may carry at a story level. */
export interface Maximos {
  vida: number
  /** By weapon id; 0: it can't hold anything yet. */
  armas: readonly number[]
  /** Rations on easy, normal, hard, extreme. */
  racion: readonly number[]
  medicina: number
  calvedin: number
}

/**
 * What lies in a stage without a number is known by its name. `*` stands for any text, the case doesn't
 * matter, and the name may go on: `tervik*bullet` fits "Tervik bullet ×12".
 */
export type PatronNombre = readonly [patron: string, clase: number, id: number, cuenta: number]

/** How a thing looks that somebody drops where no such thing lies. */
export type AspectoCosa = readonly [clase: number, id: number, modelo: string]

/** By story level 1..9. Magazine weapons count the round in the chamber. */
export const MAXIMOS: (Maximos | null)[] = [
  null,
  { vida: 256, armas: [49, 0, 4, 0, 0, 0, 0, 4, 4, 0], racion: [3, 2, 1, 1], medicina: 1, calvedin: 2 },
  { vida: 320, armas: [61, 76, 6, 0, 0, 4, 4, 6, 6, 0], racion: [3, 2, 2, 1], medicina: 1, calvedin: 2 },
  { vida: 384, armas: [73, 126, 8, 0, 0, 6, 6, 8, 8, 16], racion: [4, 3, 2, 1], medicina: 1, calvedin: 3 },
  { vida: 448, armas: [85, 176, 10, 8, 8, 8, 8, 10, 10, 21], racion: [4, 3, 2, 2], medicina: 1, calvedin: 4 },
  {
    vida: 512,
    armas: [97, 226, 12, 10, 10, 8, 10, 12, 12, 26],
    racion: [4, 3, 3, 2],
    medicina: 1,
    calvedin: 5,
  },
  {
    vida: 576,
    armas: [109, 276, 14, 12, 12, 8, 12, 14, 14, 31],
    racion: [5, 4, 3, 2],
    medicina: 1,
    calvedin: 6,
  },
  {
    vida: 640,
    armas: [121, 326, 16, 14, 14, 8, 14, 16, 16, 36],
    racion: [5, 4, 3, 2],
    medicina: 1,
    calvedin: 7,
  },
  {
    vida: 704,
    armas: [133, 376, 18, 16, 16, 8, 16, 18, 18, 41],
    racion: [5, 5, 4, 3],
    medicina: 1,
    calvedin: 8,
  },
  {
    vida: 768,
    armas: [145, 451, 20, 18, 18, 8, 16, 20, 20, 46],
    racion: [5, 5, 4, 3],
    medicina: 1,
    calvedin: 9,
  },
]

/** The first that fits holds: what belongs to a weapon stands before the weapon. */
export const POR_NOMBRE: PatronNombre[] = [
  ['tervik*bullet', CLASE.municion, WP.TERVIK, 12],
  ['brannoc*bullet', CLASE.municion, WP.BRANNOC, 25],
  ['ostrid*bullet', CLASE.municion, WP.OSTRID, 5],
  ['wendrel*missile', CLASE.misiles, WP.WENDREL, 4],
  ['harpool*missile', CLASE.misiles, WP.HARPOOL, 4],
  ['tervik*silencer', CLASE.item, IT.SUPPR, 1],
  ['tervik', CLASE.arma, WP.TERVIK, 12],
  ['brannoc', CLASE.arma, WP.BRANNOC, 25],
  ['grenade', CLASE.arma, WP.GRENADE, 4],
  ['wendrel', CLASE.arma, WP.WENDREL, 4],
  ['harpool', CLASE.arma, WP.HARPOOL, 4],
  ['fennick', CLASE.arma, WP.FENNICK, 2],
  ['plaxet', CLASE.arma, WP.PLAXET, 2],
  ['stun', CLASE.arma, WP.STUN, 2],
  ['chaff', CLASE.arma, WP.CHAFF, 2],
  ['ostrid', CLASE.arma, WP.OSTRID, 5],
  ['ration', CLASE.racion, IT.RATION, 1],
  ['medicine', 5, IT.MEDICINE, 1],
  ['calvedin', 5, IT.CALVEDIN, 1],
  ['box a', CLASE.item, IT.BOX1, 1],
  ['box b', CLASE.item, IT.BOX2, 1],
  ['box c', CLASE.item, IT.BOX3, 1],
  ['nighteye', CLASE.item, IT.NVG, 1],
  ['heateye', CLASE.item, IT.THERMG, 1],
  ['gas*mask', CLASE.item, IT.GASMASK, 1],
  ['vest', CLASE.item, IT.BODYARMOR, 1],
  ['camera', CLASE.item, IT.CAMERA, 1],
  ['mine*det', CLASE.item, IT.MINED, 1],
  ['rope', CLASE.item, IT.ROPE, 1],
  ['tesk*key', 6, IT.TESKKEY, 1],
  ['t-bomb', 8, IT.TIMERBOMB, 60],
  ['card', CLASE.item, IT.CARD, 1],
]

/** Only a pack knows these. */
export const ASPECTOS: AspectoCosa[] = []

/** Stages whose ids begin so have no folder, and no doors. */
export const SIN_PUERTAS: string[] = ['vr', 'foto']

/** Whether a name begins with the pattern. */
export function encaja(nombre: string, patron: string): boolean {
  const n = nombre.toLowerCase()
  let en = 0
  for (const [i, trozo] of patron.toLowerCase().split('*').entries()) {
    const donde = n.indexOf(trozo, en)
    if (donde < 0 || (i === 0 && donde > 0)) return false
    en = donde + trozo.length
  }
  return true
}

const LARGO = 8
/** No count on screen has more digits. */
const MAS = 9999
const MAX_ASPECTOS = 64

function leerMaximos(v: unknown, si: Maximos | null): Maximos | null {
  const m = registro(v)
  if (!si) return null
  const cuentas = (x: unknown, previas: readonly number[]) => {
    const l = lista(x)
    return previas.map((p, i) => entero(l[i], p, 0, MAS))
  }
  return {
    vida: entero(m.vida, si.vida, 1, MAS),
    armas: cuentas(m.armas, si.armas),
    racion: cuentas(m.racion, si.racion),
    medicina: entero(m.medicina, si.medicina, 0, MAS),
    calvedin: entero(m.calvedin, si.calvedin, 0, MAS),
  }
}

function leerPatron(v: unknown): PatronNombre | null {
  const [patron, clase, id, cuenta] = lista(v)
  const p = texto(patron).trim()
  return p ? [p, entero(clase, CLASE.item, 0, 255), entero(id, 0, 0, 255), entero(cuenta, 1, 0, MAS)] : null
}

function leerAspecto(v: unknown): AspectoCosa | null {
  const [clase, id, modelo] = lista(v)
  const ruta = rutaSegura(modelo)
  return ruta ? [entero(clase, CLASE.item, 0, 255), entero(id, 0, 0, 255), ruta] : null
}

/** Takes over what a pack's `hud/equipo.json` holds. */
export function leerEquipo(v: unknown): void {
  const e = registro(v)
  for (const [nombres, suyos] of [
    [NOMBRE_ARMA, lista(e.armas)],
    [NOMBRE_ITEM, lista(e.items)],
  ] as const)
    for (const i of nombres.keys()) nombres[i] = (texto(suyos[i]) || nombres[i]).toUpperCase().slice(0, LARGO)
  const maximos = lista(e.maximos)
  for (const n of MAXIMOS.keys()) MAXIMOS[n] = leerMaximos(maximos[n], MAXIMOS[n])
  const patrones = listaDe(e.nombres, leerPatron)
  if (patrones.length) POR_NOMBRE.splice(0, POR_NOMBRE.length, ...patrones)
  ASPECTOS.splice(0, ASPECTOS.length, ...listaDe(e.aspectos, leerAspecto).slice(0, MAX_ASPECTOS))
  const sin = listaDe(e.sin_puertas, x => texto(x) || null)
  if (sin.length) SIN_PUERTAS.splice(0, SIN_PUERTAS.length, ...sin)
}
