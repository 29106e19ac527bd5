// Optical camouflage: a character is drawn with what lies behind him, drawn together a little towards the middle of
// the view. Put the material on all of his meshes and mark his root with `velmiraRaiz`.
import {
  type Camera,
  DoubleSide,
  Material,
  NoBlending,
  NormalBlending,
  type Object3D,
  type Scene,
  ShaderMaterial,
  type Texture,
  Vector3,
  Vector4,
  type WebGLRenderer,
} from 'three'
import { guardaPantalla } from '../comun/pantalla_completa'
import { CopiaFondo } from './copia'
import { ENCOGE, recuadroDe } from './recuadro'

export type Tinte = readonly [r: number, g: number, b: number]

/** Neutral; greener and with less blue for the player's kind. */
export const TINTE = {
  vessik: [1, 1, 1],
  orvek: [1, 160 / 128, 96 / 128],
} as const satisfies Record<string, Tinte>

const NADA = 0
const COPIADO = 1
const SIMPLE = 2

const VERTICE = /* glsl */ `
#include <common>
#include <skinning_pars_vertex>
#include <logdepthbuf_pars_vertex>
#include <clipping_planes_pars_vertex>
void main() {
  #include <skinbase_vertex>
  #include <begin_vertex>
  #include <skinning_vertex>
  #include <project_vertex>
  #include <logdepthbuf_vertex>
  #include <clipping_planes_vertex>
}
`

const FRAGMENTO = /* glsl */ `
#include <common>
#include <logdepthbuf_pars_fragment>
#include <clipping_planes_pars_fragment>
uniform sampler2D tFondo;
uniform vec2 uTam;
uniform float uListo;
uniform bool uCodificado;
uniform vec4 uVista;
uniform vec3 uTinte;
void main() {
  #include <clipping_planes_fragment>
  #include <logdepthbuf_fragment>
  if (uListo < 0.5) discard;
  if (uListo > 1.5) {
    gl_FragColor = vec4(0.06, 0.07, 0.06, 0.2);
  } else {
    float medio = uVista.x + uVista.z * 0.5;
    vec2 s = vec2(medio + (gl_FragCoord.x - medio) * ${ENCOGE}, gl_FragCoord.y);
    s = clamp(s, uVista.xy + 0.5, uVista.xy + uVista.zw - 0.5);
    vec4 c = vec4(min(texture2D(tFondo, s / uTam).rgb * uTinte, 1.0), 1.0);
    gl_FragColor = uCodificado ? sRGBTransferEOTF(c) : c;
  }
  #include <colorspace_fragment>
}
`

const copia = new CopiaFondo()

/** One record for all materials. */
const comunes = {
  tFondo: { value: null as Texture | null },
  uTam: { value: copia.tam },
  uListo: { value: NADA },
  uCodificado: { value: true },
}

const materiales = new Map<string, ShaderMaterial>()

/** One more with every drawing of a scene that shows somebody camouflaged. */
let pase = 0
const contadas = new WeakSet<Scene>()

/** For each view's corner, the pass in which a character was last copied: a headset has two. */
interface Vista {
  x: number
  y: number
  pase: number
}
const vistas = new WeakMap<Object3D, Vista[]>()
const raices = new WeakMap<Object3D, Object3D>()

function contar(escena: Scene): void {
  if (contadas.has(escena)) return
  contadas.add(escena)
  const previo = escena.onAfterRender
  escena.onAfterRender = function (...a) {
    previo.apply(this, a)
    pase++
  }
}

function raizDe(o: Object3D): Object3D {
  let raiz = raices.get(o)
  if (raiz) return raiz
  raiz = o
  while (!raiz.userData.velmiraRaiz && raiz.parent?.parent) raiz = raiz.parent
  raices.set(o, raiz)
  return raiz
}

/** False when he was copied in this pass and view already. */
function toca(raiz: Object3D, x: number, y: number): boolean {
  let suyas = vistas.get(raiz)
  if (!suyas) vistas.set(raiz, (suyas = []))
  for (const v of suyas) {
    if (v.x !== x || v.y !== y) continue
    if (v.pase === pase) return false
    v.pase = pase
    return true
  }
  suyas.push({ x, y, pase })
  return true
}

function refrescar(): void {
  for (const m of materiales.values()) m.uniformsNeedUpdate = true
}

function aSimple(m: ShaderMaterial): void {
  m.blending = NormalBlending
  m.depthWrite = false
  m.uniforms.uListo = { value: SIMPLE }
  m.needsUpdate = true
}

const vista = new Vector4()

function antesDeDibujar(m: ShaderMaterial, R: WebGLRenderer, escena: Scene, cam: Camera, o: Object3D): void {
  contar(escena)
  R.getCurrentViewport(vista)
  if (!vista.equals(m.uniforms.uVista.value)) {
    m.uniforms.uVista.value.copy(vista)
    m.uniformsNeedUpdate = true
  }
  if (copia.fallo) return
  const raiz = raizDe(o)
  if (!toca(raiz, vista.x, vista.y)) return
  const recuadro = recuadroDe(raiz, cam, vista)
  const hecho = recuadro ? copia.copiar(R, recuadro) : 'despues'
  if (hecho === 'imposible') {
    const donde = R.getRenderTarget() ? 'un render target' : 'el lienzo'
    console.warn(`velmira: sin copia de la pantalla (error ${copia.fallo} en ${donde}), camuflaje simple`)
    for (const otro of materiales.values()) aSimple(otro)
    return
  }
  const listo = hecho === 'bien' ? COPIADO : NADA
  const codificado = guardaPantalla(R.getRenderTarget())
  if (
    comunes.uListo.value === listo &&
    comunes.uCodificado.value === codificado &&
    comunes.tFondo.value === copia.textura
  )
    return
  comunes.uListo.value = listo
  comunes.uCodificado.value = codificado
  comunes.tFondo.value = copia.textura
  refrescar()
}

/** The shared material of a tint. */
export function materialVelmira(tinte: Tinte = TINTE.vessik): ShaderMaterial {
  const clave = tinte.join(',')
  const hay = materiales.get(clave)
  if (hay) return hay
  const m = new ShaderMaterial({
    name: 'velmira',
    vertexShader: VERTICE,
    fragmentShader: FRAGMENTO,
    uniforms: {
      ...comunes,
      uVista: { value: new Vector4(0, 0, 1, 1) },
      uTinte: { value: new Vector3(...tinte) },
    },
    side: DoubleSide,
    // After all that is opaque; then it hides what is behind it like any surface.
    transparent: true,
    forceSinglePass: true,
    blending: NoBlending,
    depthWrite: true,
    toneMapped: false,
    clipping: true,
  })
  m.onBeforeRender = (R, escena, cam, geometria, o, grupo) => {
    Material.prototype.onBeforeRender.call(m, R, escena, cam, geometria, o, grupo)
    antesDeDibujar(m, R, escena, cam, o)
  }
  materiales.set(clave, m)
  if (copia.fallo) aSimple(m)
  return m
}

/** Frees the copy of the screen, which only a stage with somebody camouflaged needs. */
export function soltarVelmira(): void {
  copia.soltar()
  comunes.tFondo.value = null
  comunes.uListo.value = NADA
  refrescar()
}

export const estadisticasVelmira = () => ({
  copias: copia.copias,
  pixeles: copia.pixeles,
  error: copia.fallo !== 0,
  tam: copia.tam.toArray(),
})
