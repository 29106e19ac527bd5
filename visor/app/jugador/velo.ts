// The player's body as a veil: faded when the camera comes near, dark and see-through with the stealth item.
// Both blend with a constant, as the alpha of the body's textures is no opacity.
import {
  AddEquation,
  type Blending,
  Color,
  ConstantAlphaFactor,
  CustomBlending,
  type Material,
  type Object3D,
  OneMinusConstantAlphaFactor,
} from 'three'
import {
  alfaPorDistancia,
  esParte,
  esParteDeCuerpo,
  gemelasProfundidad,
  materialesDe,
} from '../../cuerpo_cerca'
import { E } from '../estado'
import type { CuerpoOrvek } from '../piezas'

const STEALTH_OPACIDAD = 0.35
const STEALTH_OSCURO = 0.9
const STEALTH_ORDEN = 900

/** How a material was before it became a veil. */
interface Antes {
  transparent: boolean
  forceSinglePass: boolean
  blending: Blending
  opacity: number
  alphaTest: number
}
const cercaOrig = new WeakMap<Material, Antes>()

/** The colour as the stage's light wants it, and as it was last darkened here. */
interface Tono {
  claro: Color
  oscuro: Color
}
const colorStealth = new WeakMap<Color, Tono>()

/** Shows a material with this opacity; 1 gives it back as it was. */
function velar(m: Material, alfa: number, corte: boolean, oculto: boolean): void {
  let antes = cercaOrig.get(m)
  if (alfa >= 1) {
    m.colorWrite = !oculto
    if (!antes) return
    Object.assign(m, antes)
    cercaOrig.delete(m)
    m.depthWrite = !oculto
    m.needsUpdate = true
    return
  }
  if (!antes) {
    const { transparent, forceSinglePass, blending, opacity, alphaTest } = m
    antes = { transparent, forceSinglePass, blending, opacity, alphaTest }
    cercaOrig.set(m, antes)
    m.transparent = true
    // Only the outer layer shows, so both sides may be drawn at once.
    m.forceSinglePass = true
    m.opacity = 1
    m.blending = CustomBlending
    m.blendEquation = AddEquation
    m.blendSrc = ConstantAlphaFactor
    m.blendDst = OneMinusConstantAlphaFactor
    m.needsUpdate = true
  }
  m.alphaTest = corte ? antes.alphaTest : 0
  m.blendAlpha = alfa
  m.depthWrite = false
  m.colorWrite = !oculto && alfa > 0
}

/** Anybody else, seen through; 1 gives him back as he was. */
export function velarPersona(o: Object3D, alfa: number): void {
  o.traverse(m => {
    if (esParte(m)) for (const mat of materialesDe(m)) velar(mat, alfa, true, false)
  })
  gemelasProfundidad(o, alfa < 1, esParte)
}

/** Brings every part of the body to what fade and stealth item make of it now. */
function pintar(C: CuerpoOrvek, alfa: number, sigilo: boolean): void {
  C.obj.traverse(m => {
    if (!esParteDeCuerpo(m)) return
    for (const mat of materialesDe(m)) {
      velar(mat, sigilo ? STEALTH_OPACIDAD : alfa, !sigilo, C.oculto)
      if (!sigilo) aclarar(mat)
    }
  })
  gemelasProfundidad(C.obj, (sigilo || (alfa > 0 && alfa < 1)) && !C.oculto, esParteDeCuerpo)
}

/** After the body's materials were swapped, or it was hidden or shown. */
export function repintarCuerpo(): void {
  if (E.cuerpo) pintar(E.cuerpo, E.alfaCuerpoAct, E.stealthCuerpo === E.cuerpo.obj)
}

/** Fades the body by the camera's distance to the point that it looks at; null shows all of it. */
export function alfaCuerpo(d: number | null): void {
  const C = E.cuerpo
  if (!C || E.stealthCuerpo === C.obj) return
  // A faded body that is no longer the player's own has left with its stage.
  if (E.alfaCuerpoDe && E.alfaCuerpoDe !== C.obj) E.alfaCuerpoAct = 1
  const a = alfaPorDistancia(d)
  const antes = E.alfaCuerpoAct
  const cruza = a < 1 !== antes < 1 || a > 0 !== antes > 0
  if (!cruza && Math.abs(a - antes) < 0.02) return
  E.alfaCuerpoAct = a
  E.alfaCuerpoDe = a < 1 ? C.obj : null
  pintar(C, a, false)
}

/** Light may have given the material a fresh colour since the last frame: that one is darkened anew. */
function oscurecer(m: Material): void {
  if (!('color' in m && m.color instanceof Color)) return
  let t = colorStealth.get(m.color)
  if (!t) colorStealth.set(m.color, (t = { claro: new Color(), oscuro: new Color(-1, -1, -1) }))
  if (m.color.equals(t.oscuro)) return
  t.claro.copy(m.color)
  t.oscuro.copy(m.color.multiplyScalar(STEALTH_OSCURO))
}

function aclarar(m: Material): void {
  if (!('color' in m && m.color instanceof Color)) return
  const t = colorStealth.get(m.color)
  if (t && m.color.equals(t.oscuro)) m.color.copy(t.claro)
  colorStealth.delete(m.color)
}

/** Once in every frame: `puesto` while the stealth item is worn. */
export function actualizarStealth(puesto: boolean): void {
  const C = E.cuerpo
  if (!C) {
    E.stealthCuerpo = null
    return
  }
  const estaba = E.stealthCuerpo === C.obj
  if (!puesto && !estaba) return
  if (puesto !== estaba) {
    E.stealthCuerpo = puesto ? C.obj : null
    pintar(C, E.alfaCuerpoAct, puesto)
  }
  C.obj.traverse(m => {
    if (!esParteDeCuerpo(m)) return
    if (puesto !== estaba) {
      if (puesto) m.userData.ordenStealth = m.renderOrder
      m.renderOrder = puesto ? STEALTH_ORDEN : (m.userData.ordenStealth ?? 0)
    }
    if (puesto) for (const mat of materialesDe(m)) oscurecer(mat)
  })
}

/** The body goes with its stage. */
export function olvidarVelo(): void {
  E.alfaCuerpoAct = 1
  E.alfaCuerpoDe = null
  E.stealthCuerpo = null
}
