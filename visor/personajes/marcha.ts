// The body of a doll: which of his motions plays, and the sounds, nods and breath that go with it.
import { Vector3 } from 'three'
import { GRAVEDAD, MM } from '../comun/unidades'
import { asentir } from './mensajes'
import type { Muneco } from './muneco'
import { bitsDe, codigoDe } from './ruta'

/** What rules his motion now. */
export type Regla = 'quieto' | 'camina' | 'accion'

/** Request bits that are motions: bit j is motion j + 2. */
const ACCIONES = 0x1fff
const QUIETO = 0
const CAMINAR = 1
/** Every change of motion blends over so many ticks. */
const FUNDE = 4
const ALIENTO = { cada: 64, fase: 16, delante: 100, escala: 0.16, cuadros: 20 } as const
const VAHO = 0xdddddd

const movimientoDe = (pedido: number): number => {
  const bit = pedido & ACCIONES
  return bit ? 33 - Math.clz32(bit & -bit) : -1
}

/** He is seen in his first pose at once. */
export function primerMovimiento(m: Muneco): void {
  const bits = bitsDe(codigoDe(m.puntoActual.cmd))
  const n = movimientoDe(bits)
  if (n > 0) {
    m.accionPunto = bits
    m.esperaPunto = 1
    m.movFn = 'accion'
  }
  m.movActual = Math.max(QUIETO, n)
  m.pose0(m.movActual)
  m.motor?.accion(m.movActual, 0)
}

const boca = new Vector3(0, 0, ALIENTO.delante)

export function pasoMovimiento(m: Muneco): void {
  const arg = m.movCuadros++
  m.finMov = false
  REGLAS[m.movFn](m, arg === 0)
  const { huesoCabeza, alientoFase } = m
  asentir(m.adjust?.[huesoCabeza], m.sis.boca(m.nombre))
  if (alientoFase !== 0 && m.J.gvTime % ALIENTO.cada === alientoFase * ALIENTO.fase)
    m.chispa(m.puntoHueso(huesoCabeza, boca), ALIENTO.escala, ALIENTO.cuadros, VAHO)
  m.rSphere = -1
  caer(m)
}

/** Faster in every tick, until the floor holds him. */
export function caer(m: Muneco): void {
  if (m.velCaida < 0 && m.grounded) m.velCaida = 0
  m.velCaida -= GRAVEDAD / MM
  m.step.y = m.velCaida
}

function tocar(m: Muneco, n: number): void {
  m.movActual = n
  m.motor?.accion(n, FUNDE)
}

function cambiar(m: Muneco, a: Regla): void {
  m.movFn = a
  m.movCuadros = 0
}

const REGLAS: Record<Regla, (m: Muneco, primera: boolean) => void> = {
  quieto(m, primera) {
    if (primera) tocar(m, QUIETO)
    const actua = (m.pedidoAccion & ACCIONES) !== 0
    if (m.rumboDeseado >= 0) m.turn = m.rumboDeseado
    if (actua) cambiar(m, 'accion')
    else {
      if (m.rumboDeseado >= 0) cambiar(m, 'camina')
      m.step.x = m.step.z = 0
    }
  },

  camina(m, primera) {
    const paso = (m.caminarAlterno && m.movAlterno >= 0 ? m.movAlterno : 0) + CAMINAR
    if (primera || m.movActual !== paso) tocar(m, paso)
    if (m.rumboDeseado < 0) {
      cambiar(m, 'quieto')
      return
    }
    m.turn = m.rumboDeseado
    sonar(m)
  },

  accion(m) {
    const n = movimientoDe(m.pedidoAccion)
    if (n > 0 && n !== m.movActual) tocar(m, n)
    if (n < 0) {
      tocar(m, QUIETO)
      cambiar(m, 'quieto')
    }
    if (m.motor?.isEnd) m.finMov = true
    else sonar(m)
  },
}

function sonar(m: Muneco): void {
  const suyos = m.sonidoActivo ? m.sonidosPorMov[m.movActual] : undefined
  if (!suyos?.length) return
  const cuadro = m.motor?.info1.frame
  for (const s of suyos) if (s.cuadro === cuadro) m.se(s.se, m.mov, s.lejos ? 'bomba' : null)
}
