// The answers to choose from. The script finds the chosen one in its result variable.
import { type LecturaPad, P } from './botones'
import { SE } from './sonidos'
import { Y_CAJA } from './trazo'
import type { Vocast } from './vocast'

const PRIMERA = 6
const PASO = 18
/** Rows over an answer that a finger may still take for it. */
const HOLGURA = 3

export function pasoPregunta(v: Vocast, { press }: LecturaPad): boolean {
  const { cs, tablero } = v
  const antes = cs.indice
  if (press & P.UP && cs.indice > 0) cs.indice--
  if (press & P.DOWN) cs.indice = Math.min(cs.indice + 1, cs.opciones.length - 1)
  const cambia = cs.indice !== antes
  if (cambia && cs.opciones.length) v.se(SE.CURSOR)
  if (cambia || v.mensaje === null) {
    tablero.limpiar()
    let ancho = 0
    cs.opciones.forEach((t, i) => {
      tablero.dibujar(t, 0, PRIMERA + PASO * i, i === cs.indice ? 1 : 0)
      ancho = Math.max(ancho, tablero.maxW)
    })
    tablero.maxW = ancho
    v.caja = tablero.volcar()
    v.mensaje = ''
  }
  if (!(press & P.CIRCLE)) return false
  // Without options there is nothing to choose.
  v.guion.vars.resultado = cs.opciones.length ? cs.indice : -1
  v.imprimir(null)
  return true
}

/** A touch in an answer's row means that answer, whichever was highlighted; `y` is a row of the screen. */
export function senalar({ cs }: Vocast, y: number): void {
  const i = Math.floor((y - Y_CAJA - PRIMERA + HOLGURA) / PASO)
  if (cs.opciones[i] !== undefined) cs.indice = i
}
