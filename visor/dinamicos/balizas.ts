// Rotating warning lamps: they turn while a lift of the stage moves, or when the script says so.
import {
  AdditiveBlending,
  BufferAttribute,
  ConeGeometry,
  DoubleSide,
  Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
} from 'three'
import { PALABRA } from '../comun/palabras'
import type { Actor } from '../comun/tipos_nivel'
import { ANG } from '../comun/unidades'
import type { Dinamicos } from './dinamicos'
import { cajaPropia, numero, numeros } from './opciones'

/** `-s` replaces the sound, `-c` the colour (three values 0..255). */
const BOCINA = { sonido: 181, periodo: 32 } as const
const COLOR = [255, 150, 40] as const
/** 4096ths of a turn a tick. */
const GIRO = 128
const HAZ = { largo: 2.6, radio: 0.6, fuerza: 0.5 } as const

export const MENSAJE_BALIZA = {
  abre: [PALABRA.ABRE, PALABRA.OPEN],
  cierra: [PALABRA.CIERRA, PALABRA.CLOSE],
  suena: PALABRA.SE_ON,
  calla: PALABRA.SE_OFF,
} as const

export interface Baliza {
  nombre: number
  /** null: on while any lift of the stage moves; else forced. */
  msg: boolean | null
  /** The horn sounds while it is on. */
  se: boolean
  sonido: number
  o: Object3D
  giro: Group
  conos: Mesh[]
  prendida: boolean
  t: number
  /** Turn at this tick and the one before, 4096ths. */
  angulo: number
}

export function crearBaliza(a: Actor, o: Object3D): Baliza {
  const giro = new Group()
  const caja = cajaPropia(o)
  giro.position.y = caja.isEmpty() ? 0 : caja.min.y + (caja.max.y - caja.min.y) * 0.65
  const c = numeros(a, 'c')
  const [r, g, b] = c.length >= 3 ? c : COLOR
  // Apex at the lamp; the light thins out towards the wide end.
  const forma = new ConeGeometry(HAZ.radio, HAZ.largo, 12, 3, true)
  const y = forma.attributes.position
  const luz = new Float32Array(y.count * 3)
  for (let i = 0; i < y.count; i++) luz.fill((y.getY(i) / HAZ.largo + 0.5) ** 2, i * 3, i * 3 + 3)
  forma.setAttribute('color', new BufferAttribute(luz, 3))
  const material = new MeshBasicMaterial({
    vertexColors: true,
    transparent: true,
    opacity: HAZ.fuerza,
    blending: AdditiveBlending,
    depthWrite: false,
    side: DoubleSide,
    forceSinglePass: true,
    fog: false,
  })
  material.color.setRGB(r / 255, g / 255, b / 255, 'srgb')
  const conos = [1, -1].map(lado => {
    const m = new Mesh(forma, material)
    m.rotation.z = (lado * Math.PI) / 2
    m.position.x = lado * (HAZ.largo / 2)
    m.visible = false
    m.userData = { propio: true, sinColision: true }
    m.raycast = () => {}
    giro.add(m)
    return m
  })
  o.add(giro)
  return {
    nombre: a.nombre,
    msg: null,
    se: false,
    sonido: numero(a, 's', BOCINA.sonido),
    o,
    giro,
    conos,
    prendida: false,
    t: 0,
    angulo: 0,
  }
}

export function ticBaliza(din: Dinamicos, b: Baliza): void {
  const si = b.o.visible && (b.msg ?? din.hayAscensorEnMarcha)
  if (si !== b.prendida) {
    b.prendida = si
    b.t = 0
    for (const c of b.conos) c.visible = si
  }
  if (!si) return
  b.angulo = (b.angulo + GIRO) & 4095
  if (b.se && b.t % BOCINA.periodo === 0) din.sonido?.(b.sonido, b.o.position)
  b.t++
}

export function dibujarBaliza(b: Baliza, fraccion: number): void {
  if (b.prendida) b.giro.rotation.y = (b.angulo + GIRO * (fraccion - 1)) * ANG
}

export function mensajeBaliza(b: Baliza, m: number): boolean {
  const { abre, cierra, suena, calla } = MENSAJE_BALIZA
  if (m === abre[0] || m === abre[1]) b.msg = b.se = true
  else if (m === cierra[0] || m === cierra[1]) b.msg = false
  else if (m === suena) b.se = true
  else if (m === calla) b.se = false
  else return false
  return true
}

export function soltarBaliza(b: Baliza): void {
  const [c] = b.conos
  c.geometry.dispose()
  if (!Array.isArray(c.material)) c.material.dispose()
}
