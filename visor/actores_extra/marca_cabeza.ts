// A mark over the player's head for a second: what he has just understood, or not.
import { CanvasTexture, Sprite, SpriteMaterial, SRGBColorSpace } from 'three'
import { strcode } from '../comun/hash'
import type { Actor } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { marcarPropio, ORDEN, soltar } from './consola'
import type { ActorExtra } from './tipos'

const ROJO = '#ff2a1a'
const AMARILLO = '#ffe000'
const BLANCO = '#ffffff'
/**
 * Keyed by the hash of each name, because `mensaje` receives only the number.
 */
const MARCAS = new Map<number, readonly [signo: string, color: string]>(
  Object.entries({
    B_MARK: ['!', ROJO],
    Q_MARK: ['?', ROJO],
    BY_MARK: ['!', AMARILLO],
    QY_MARK: ['?', AMARILLO],
    BW_MARK: ['!', BLANCO],
    QW_MARK: ['?', BLANCO],
    HEART_MARK: ['\u2665', '#ff5080'],
  } as const).map(([nombre, marca]) => [strcode(nombre), marca]),
)

const DURA = 30 // ticks
const CABEZA = 6
/** m */
const LADO = 0.3
const ENCIMA = 0.45

function pintar(signo: string, color: string): CanvasTexture {
  const c = document.createElement('canvas')
  c.width = c.height = 64
  const g = c.getContext('2d')
  if (g) {
    // These go through the context's own setters, so their order doesn't matter, but they must be
    // set before the sign is drawn.
    Object.assign(g, { font: 'bold 54px sans-serif', textAlign: 'center', textBaseline: 'middle' })
    Object.assign(g, { lineWidth: 6, lineJoin: 'round', strokeStyle: '#000', fillStyle: color })
    // Outline first: a 6 px line straddles the edge, and the fill then covers its inner half,
    // which leaves 3 px of black round the sign.
    g.strokeText(signo, 32, 34)
    g.fillText(signo, 32, 34)
  }
  const t = new CanvasTexture(c)
  t.colorSpace = SRGBColorSpace
  // `soltar` frees it with its material.
  t.userData.copia = true
  return t
}

export class MarcaCabeza implements ActorExtra {
  readonly objs = []

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}

  /**
   * Each mark has its own sprite, texture and countdown, kept in closures and not in fields, so a
   * second message doesn't disturb the first. Unknown hashes do nothing.
   */
  mensaje(h: number): void {
    const marca = MARCAS.get(h)
    if (!marca) return
    const { E } = this
    const material = new SpriteMaterial({
      map: pintar(marca[0], marca[1]),
      transparent: true,
      depthTest: false,
      depthWrite: false,
      fog: false,
    })
    material.userData.propio = true
    const s = new Sprite(material)
    marcarPropio(s)
    s.scale.set(LADO, LADO, 1)
    s.renderOrder = ORDEN.pantalla
    E.agregar(s)
    // Runs at every draw, so the mark follows the head between ticks too. Without the bone it
    // stays where it last was.
    const seguir = () => {
      const p = E.hueso(CABEZA)
      if (p) s.position.copy(p).setY(p.y + ENCIMA)
    }
    seguir()
    let t = DURA
    E.efecto({
      // With `DURA` 30 this is true for 30 calls and false at the 31st.
      cuadro: () => t-- > 0,
      dibujar: seguir,
      quitar: () => soltar(s),
    })
  }
}
