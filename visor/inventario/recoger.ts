// Where he stands, he takes what lies there, or learns why he can't.
import type { Vector3 } from 'three'
import { ALT_ORVEK } from '../comun/posturas'
import { limitar, MM } from '../comun/unidades'
import { flotar, mantener } from './carteles'
import { type Memoria, memoria } from './cosas'
import type { Inventario } from './inventario'
import { quitarSueltos } from './sueltos'
import { SE } from './tablas'
import type { EntradaItem, TipoItem } from './tipos'

/** Half the pickup box, metres. */
const ALCANCE = 0.5
const ALCANCE_Y = 1
/** Within it the names of things show to who looks through his own eyes; metres, measured from `PECHO`. */
const CERCA = 2
const PECHO = 1

/** Ticks of a refusal, and where it begins again while he stays. */
const RECHAZO = 90
const REPITE = 50
/** From then on the reason stands in the place of the name. */
const MOTIVO = 45
/** A name blinks: ticks of a turn, and those in which it is hidden. */
const TURNO = 60
const OCULTO = 20
/** He moved when he is further from where he was; square metres. */
const QUIETO = 1e-8

const tomados: EntradaItem[] = []

/** Answers what he took in this step: a list that the next step writes anew. */
export function cuadroItems(
  inv: Inventario,
  lista: readonly EntradaItem[],
  pies: Vector3,
  espectador: boolean,
): readonly EntradaItem[] {
  tomados.length = 0
  inv.seMovio = pies.distanceToSquared(inv.piesAntes) > QUIETO
  inv.piesAntes.copy(pies)
  for (const e of lista) if (e.obj.visible) cuadroCosa(inv, e, pies, espectador)
  for (const s of inv.sueltos) {
    inv.cuadroSuelto(s)
    cuadroCosa(inv, s, pies, espectador || s.suelto.estado === 1)
  }
  quitarSueltos(inv)
  return tomados
}

function cuadroCosa(inv: Inventario, e: EntradaItem, pies: Vector3, quieto: boolean): void {
  const m = memoria(inv, e)
  if (m.estado !== 0) return
  if (!m.tipo) {
    e.obj.visible = false
    m.estado = 2
    return
  }
  m.base ??= e.obj.position.clone()
  const alto = Math.max(0, m.tipo.h) * MM
  const alcanza = alAlcance(inv, m.base, alto, pies)
  if (m.full) rechazar(inv, e, m, m.base, alto, alcanza)
  if (quieto) return
  if (!alcanza) {
    anunciar(inv, e, m, m.base, alto, pies)
    return
  }
  const r = inv.agregar(m.tipo)
  if (r === 1) tomar(inv, e, m, m.tipo, alto)
  else if (!m.full) {
    m.full = r === 0 ? 'FULL' : 'GET WEAPON FIRST'
    m.cont = 0
    inv.o.se?.(SE.LLENO)
  }
}

function alAlcance(inv: Inventario, p: Vector3, alto: number, pies: Vector3): boolean {
  const control = pies.y + (ALT_ORVEK[inv.postura()] ?? ALT_ORVEK[0]) * MM
  return (
    Math.abs(p.x - pies.x) <= ALCANCE &&
    Math.abs(p.z - pies.z) <= ALCANCE &&
    Math.abs(p.y + alto - control) <= ALCANCE_Y
  )
}

function tomar(inv: Inventario, e: EntradaItem, m: Memoria, tipo: TipoItem, alto: number): void {
  e.obj.visible = false
  m.estado = 2
  m.full = null
  if (m.base) {
    e.obj.position.copy(m.base)
    flotar(inv, m.base, alto, tipo.msg)
  }
  inv.fijos.delete(e)
  inv.o.se?.(SE.TOMAR)
  tomados.push(e)
  e.alTomar?.(tipo)
}

/** The thing shakes, and says why, until he has gone. */
function rechazar(
  inv: Inventario,
  e: EntradaItem,
  m: Memoria,
  base: Vector3,
  alto: number,
  alcanza: boolean,
): void {
  if (m.cont > RECHAZO) {
    if (alcanza) m.cont = REPITE
    else {
      m.full = null
      e.obj.position.copy(base)
      return
    }
  }
  const lejos = limitar((RECHAZO - m.cont) * 8, 0, 80) * MM
  e.obj.position.x = base.x + (inv.cuadro & 1 ? -lejos : lejos)
  const texto = m.cont < MOTIVO ? m.tipo?.msg : m.full
  mantener(inv, e, base, alto, texto ?? '', 'rojo', m.cont)
  m.cont++
}

/** Through his own eyes he might walk past: the name of what lies near blinks. */
function anunciar(
  inv: Inventario,
  e: EntradaItem,
  m: Memoria,
  base: Vector3,
  alto: number,
  pies: Vector3,
): void {
  if (!inv.ducto && !inv.o.primeraPersona?.()) return
  if (Math.abs(base.x - pies.x) > CERCA || Math.abs(base.z - pies.z) > CERCA) return
  if (Math.abs(base.y + alto - pies.y - PECHO) > CERCA) return
  if (++m.cartel % TURNO > OCULTO) mantener(inv, e, base, alto, m.tipo?.msg ?? '', 'blanco', 0, true)
}
