// Things to be taken, as a stage places them: what the inventory makes of each, and how it looks.
import { IT, WP } from '../../visor/comun/equipo'
import type { AspectoCosa } from '../../visor/inventario/datos'
import { NOMBRE_ARMA, NOMBRE_ITEM } from '../../visor/inventario/datos'
import { CLASE } from '../../visor/inventario/tablas'
import type { Cosa } from '../armas/cosas'
import type { Escenario } from './escenario'
import type { V3 } from './horno'

type Fila = readonly [clase: number, id: number, cuenta: number]

const { arma, item, municion, racion } = CLASE
/** Medicine and sedative are a kind of their own. */
const REMEDIO = 5

const COSAS: Record<Cosa, Fila> = {
  tervik: [arma, WP.TERVIK, 12],
  brannoc: [arma, WP.BRANNOC, 25],
  ostrid: [arma, WP.OSTRID, 5],
  granada: [arma, WP.GRENADE, 2],
  stun: [arma, WP.STUN, 2],
  chaff: [arma, WP.CHAFF, 2],
  plastico: [arma, WP.PLAXET, 2],
  mina: [arma, WP.FENNICK, 2],
  teledirigido: [arma, WP.WENDREL, 4],
  buscador: [arma, WP.HARPOOL, 4],
  balas: [municion, WP.TERVIK, 12],
  cargador: [municion, WP.BRANNOC, 25],
  racion: [racion, IT.RATION, 1],
  remedio: [REMEDIO, IT.MEDICINE, 1],
  calma: [REMEDIO, IT.CALVEDIN, 1],
  cigarros: [item, IT.CIGS, 1],
  prismaticos: [item, IT.SCOPE, 1],
  caja: [item, IT.BOX1, 1],
  camara: [item, IT.CAMERA, 1],
  nocturnas: [item, IT.NVG, 1],
  termicas: [item, IT.THERMG, 1],
  mascara: [item, IT.GASMASK, 1],
  detector: [item, IT.MINED, 1],
  silenciador: [item, IT.SUPPR, 1],
  tarjeta: [item, IT.CARD, 1],
}

const modelo = (que: Cosa) => `armas/suelo/${que}.glb`

/** What soldiers have on them: in most stages no such thing lies about to lend its look. */
export const ASPECTOS = (['racion', 'balas', 'cargador'] as const).map((que): AspectoCosa => {
  const [clase, id] = COSAS[que]
  return [clase, id, modelo(que)]
})

/** Lays a thing down; `p` is where it lies. For a card, `cuenta` is the level. */
export function cosa(e: Escenario, que: Cosa, p: V3, cuenta?: number): void {
  const [clase, id, n] = COSAS[que]
  const esArma = clase === arma || clase === municion
  const nombre = (esArma ? NOMBRE_ARMA : NOMBRE_ITEM)[id] ?? ''
  e.actor('ITEM', `${e.id}_${que}_${p.map(v => Math.round(v * 10)).join('_')}`, p, {
    modelo: modelo(que),
    item: clase === municion ? `${nombre} AMMO` : nombre,
    opts: { b: [clase], i: [id], n: [cuenta ?? n] },
  })
}
