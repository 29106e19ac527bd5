// Black bars while a scene of the game's own script frames the picture: on the big screen, or at the edges of what
// each eye sees.
import { BackSide, Mesh, MeshBasicMaterial, PlaneGeometry, ShaderMaterial, SphereGeometry } from 'three'
import { limitar } from '../comun/unidades'
import { SIN_FONDO } from './lienzos'
import type { Pieza } from './tipos'
import type { VRPaneles } from './vr_paneles'

/** Parts of the picture's height. */
const ALTO = { arriba: 24 / 240, abajo: 40 / 240 } as const
/** Over the screen and its radar; over the veils, and below the panels that say something. */
const ORDEN = { pantalla: 6, vista: 40 } as const
/** m before the screen. */
const DELANTE = 0.001
/** m round the head. */
const RADIO = 0.28

const VERTICE = /* glsl */ `
varying vec4 vClip;
void main() {
  vClip = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
  gl_Position = vClip;
}
`
/** Each eye's image runs from −1 at its lower edge to 1. */
const FRAGMENTO = /* glsl */ `
uniform float uAlfa;
varying vec4 vClip;
void main() {
  float y = vClip.y / vClip.w;
  if (vClip.w <= 0.0 || (y > ${(2 * ALTO.abajo - 1).toFixed(4)} && y < ${(1 - 2 * ALTO.arriba).toFixed(4)})) discard;
  gl_FragColor = vec4(0.0, 0.0, 0.0, uAlfa);
}
`

export class Barras implements Pieza {
  /** As last drawn. */
  k = 0
  donde: 'pantalla' | 'vista' | null = null
  private readonly tinta = new MeshBasicMaterial({ ...SIN_FONDO, color: 0 })
  private readonly enPantalla: readonly Mesh[]
  private readonly enVista = new Mesh(
    new SphereGeometry(RADIO, 32, 24),
    new ShaderMaterial({
      ...SIN_FONDO,
      side: BackSide,
      uniforms: { uAlfa: { value: 0 } },
      vertexShader: VERTICE,
      fragmentShader: FRAGMENTO,
    }),
  )

  constructor(private readonly vr: VRPaneles) {
    const { enVista, tinta } = this
    const { pivote, telon } = vr.pantalla
    this.enPantalla = [ALTO.arriba, -ALTO.abajo].map(parte => {
      const alto = Math.abs(parte) * telon.alto
      const m = new Mesh(new PlaneGeometry(telon.ancho, alto), tinta)
      m.position.set(0, (Math.sign(parte) * (telon.alto - alto)) / 2, DELANTE)
      m.renderOrder = ORDEN.pantalla
      m.frustumCulled = false
      m.visible = false
      pivote.add(m)
      return m
    })
    enVista.renderOrder = ORDEN.vista
    enVista.frustumCulled = false
    enVista.visible = false
    vr.escena.add(enVista)
  }

  private fuerza(): number {
    try {
      return limitar(this.vr.barrasCine?.() || 0, 0, 1)
    } catch {
      return 0
    }
  }

  preparar(solo: boolean): void {
    const { vr, enVista, enPantalla, tinta } = this
    this.k = solo || vr.cineActivo ? 0 : this.fuerza()
    this.donde = this.k > 0 ? (vr.pantalla.en === vr.frame ? 'pantalla' : 'vista') : null
    tinta.opacity = enVista.material.uniforms.uAlfa.value = this.k
    for (const m of enPantalla) m.visible = this.donde === 'pantalla'
    enVista.visible = this.donde === 'vista'
    enVista.position.copy(vr.cab.pos)
  }
}
