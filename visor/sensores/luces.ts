// Whoever stands in a searchlight is lit up: his materials get brighter while a device's light reaches him.
import { type Color, type Material, Mesh, MeshBasicMaterial, type Object3D, Vector3 } from 'three'
import { MM } from '../comun/unidades'
import type { Sensores } from './sensores'
import type { LuzTmp } from './tipos'

/** Height over his feet at which somebody is measured, mm. */
const MEDIO = 900
const FUERZA = (0.75 * 0.42 * 255) / 256
const MAXIMO = 1.25

interface Teñido {
  /** The colour that it has without us, and the one that we gave it. */
  base: [number, number, number]
  puesto: [number, number, number]
}

/** Colours that shine now. All materials of a character may have the same one: it is lit once. */
export type Teñidos = Map<Color, Teñido>

const luces: LuzTmp[] = []
const punto = new Vector3()
const sombra = [1, 1, 1]
let fuerza = 0
let teñidos: Teñidos = new Map()

/** Every frame, once the stage has given everybody the colour of its own light. */
export function aplicarLucesTmp(S: Sensores): void {
  luces.length = 0
  for (const s of S.lista) if (s.luzTmp && !s.muerta) luces.push(s.luzTmp)
  if (!luces.length && !S.teñidos.size) return
  teñidos = S.teñidos
  const amb = S.ctx.nivel.luz?.amb
  for (let i = 0; i < 3; i++) sombra[i] = (256 - (amb?.[i] ?? 0)) / 256
  const { juego } = S.ctx
  const cuerpo = S.ctx.cuerpo?.() ?? juego?.ctx.cuerpo?.()
  if (cuerpo?.parent) iluminar(cuerpo)
  for (const g of S.guardias()) if (g.o.visible) iluminar(g.o)
  if (!luces.length) S.teñidos.clear()
}

function iluminar(o: Object3D): void {
  o.getWorldPosition(punto).divideScalar(MM).y += MEDIO
  const l = luces.find(alcanza)
  fuerza = l ? (Math.max(0, 2 * l.r - punto.distanceTo(l.p)) / l.r) * FUERZA : 0
  o.traverse(teñirMalla)
}

const alcanza = ({ p, e }: LuzTmp): boolean =>
  Math.abs(punto.x - p.x) <= e && Math.abs(punto.y - p.y) <= e && Math.abs(punto.z - p.z) <= e

const esMalla = (o: Object3D): o is Mesh => o instanceof Mesh

function teñirMalla(o: Object3D): void {
  if (!esMalla(o)) return
  if (Array.isArray(o.material)) o.material.forEach(teñir)
  else teñir(o.material)
}

function teñir(m: Material): void {
  if (!(m instanceof MeshBasicMaterial)) return
  const { color } = m
  let t = teñidos.get(color)
  const mia = t && color.r === t.puesto[0] && color.g === t.puesto[1] && color.b === t.puesto[2]
  if (fuerza <= 0) {
    if (t && mia) color.setRGB(...t.base)
    if (t) teñidos.delete(color)
    return
  }
  if (!t) teñidos.set(color, (t = { base: [0, 0, 0], puesto: [0, 0, 0] }))
  // The stage gave it a new colour since.
  if (!mia) color.toArray(t.base)
  for (let i = 0; i < 3; i++) t.puesto[i] = Math.min(MAXIMO, t.base[i] + sombra[i] * fuerza)
  color.setRGB(...t.puesto)
}
