// Soft shadows of characters on the real stage: a small depth map for each of the nearest ones, seen from the
// lamp that lights him, and a patch that darkens the stage's materials by them.
import {
  Color,
  DoubleSide,
  type Material,
  Matrix4,
  MeshDepthMaterial,
  NearestFilter,
  type Object3D,
  OrthographicCamera,
  RGBADepthPacking,
  RGBAFormat,
  Scene,
  type Texture,
  Vector2,
  Vector3,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three'

export const MAX_SOMBRAS = 4
/** View layer of all that casts a shadow. */
const CAPA = 2

/** Half side of the square that a map shows; distance of its camera from the character, metres. */
const MEDIO = 5
const DISTANCIA = 10
const CERCA = 0.5
const LEJOS = 25
/** No character reaches further from the point between his feet. */
const ALCANCE = 2.2

const hacer = <T>(f: () => T): T[] => Array.from({ length: MAX_SOMBRAS }, f)

/** Read by every patched material: one record for all of them. */
export const sombraU = {
  /** Maps in use in this frame. */
  uSombraN: { value: 0 },
  /** The player's option. */
  uSombraOn: { value: 1 },
  uSombraDebug: { value: 0 },
  uSombraTam: { value: new Vector2(1024, 1024) },
  /** Metres between the nearest and the farthest depth of a map. */
  uSombraRango: { value: LEJOS - CERCA },
  uSombraMatriz: { value: hacer(() => new Matrix4()) },
  uSombraFuerza: { value: hacer(() => 0) },
  uSombraMap0: { value: null as Texture | null },
  uSombraMap1: { value: null as Texture | null },
  uSombraMap2: { value: null as Texture | null },
  uSombraMap3: { value: null as Texture | null },
}
const MAPAS = [sombraU.uSombraMap0, sombraU.uSombraMap1, sombraU.uSombraMap2, sombraU.uSombraMap3] as const

/** A character that gets a map. */
export interface Proyector {
  /** Middle of the body, metres. */
  centro: Vector3
  /** From the lamp towards him. */
  dir: Vector3
  fuerza: number
}

/** Clip space to map coordinates. */
const SESGO = new Matrix4().set(0.5, 0, 0, 0.5, 0, 0.5, 0, 0.5, 0, 0, 0.5, 0.5, 0, 0, 0, 1)

export class Sombras {
  /** Draw calls of the last frame's maps. */
  llamadas = 0
  private readonly mapas: WebGLRenderTarget[]
  private readonly camaras: OrthographicCamera[]
  /** Holds, for the length of a pass, what is drawn; the objects keep their parents. */
  private readonly lote = new Scene()
  private readonly todos: Object3D[]
  private readonly cercanos: Object3D[] = []
  private readonly color = new Color()
  private readonly punto = new Vector3()

  constructor(
    private readonly renderer: WebGLRenderer,
    private readonly escena: Scene,
    tam: number,
  ) {
    this.todos = escena.children
    this.mapas = hacer(
      () =>
        new WebGLRenderTarget(tam, tam, {
          format: RGBAFormat,
          minFilter: NearestFilter,
          magFilter: NearestFilter,
          generateMipmaps: false,
        }),
    )
    this.camaras = hacer(() => {
      const c = new OrthographicCamera(-MEDIO, MEDIO, MEDIO, -MEDIO, CERCA, LEJOS)
      c.layers.set(CAPA)
      return c
    })
    this.lote.matrixWorldAutoUpdate = false
    this.lote.overrideMaterial = new MeshDepthMaterial({ depthPacking: RGBADepthPacking, side: DoubleSide })
    sombraU.uSombraTam.value.set(tam, tam)
  }

  /**
   * Draws the maps of up to four characters. With `personajes`, all whose shadow may be seen, each pass
   * visits only those within its map; without it, the whole scene.
   */
  render(proyectores: readonly Proyector[], personajes?: readonly Object3D[]): void {
    const n = Math.min(MAX_SOMBRAS, proyectores.length)
    sombraU.uSombraN.value = n
    this.llamadas = 0
    if (n === 0) return
    const { renderer: R } = this
    const destino = R.getRenderTarget()
    const xr = R.xr.enabled
    const limpia = R.autoClear
    const alfa = R.getClearAlpha()
    R.getClearColor(this.color)
    R.xr.enabled = false
    R.autoClear = true
    R.setClearColor(0xffffff, 1)
    if (!personajes) this.escena.updateMatrixWorld()
    try {
      for (let k = 0; k < n; k++) this.dibujar(k, proyectores[k], personajes)
    } finally {
      this.cercanos.length = 0
      R.setRenderTarget(destino)
      R.xr.enabled = xr
      R.autoClear = limpia
      R.setClearColor(this.color, alfa)
    }
  }

  private dibujar(k: number, { centro, dir, fuerza }: Proyector, personajes?: readonly Object3D[]): void {
    const c = this.camaras[k]
    c.position.copy(centro).addScaledVector(dir, -DISTANCIA)
    if (Math.abs(dir.y) > 0.99) c.up.set(1, 0, 0)
    else c.up.set(0, 1, 0)
    c.lookAt(centro)
    c.updateMatrixWorld()
    if (personajes) this.elegir(c, personajes)
    this.lote.children = personajes ? this.cercanos : this.todos

    const { renderer: R } = this
    R.setRenderTarget(this.mapas[k])
    R.render(this.lote, c)
    this.llamadas += R.info.render.calls
    sombraU.uSombraMatriz.value[k].copy(SESGO).multiply(c.projectionMatrix).multiply(c.matrixWorldInverse)
    sombraU.uSombraFuerza.value[k] = fuerza
    MAPAS[k].value = this.mapas[k].texture
  }

  /** Keeps the characters that can reach into the camera's box. */
  private elegir(c: OrthographicCamera, personajes: readonly Object3D[]): void {
    this.cercanos.length = 0
    for (const o of personajes) {
      const { x, y, z } = this.punto.setFromMatrixPosition(o.matrixWorld).applyMatrix4(c.matrixWorldInverse)
      const borde = MEDIO + ALCANCE
      if (Math.abs(x) < borde && Math.abs(y) < borde && -z > -ALCANCE && -z < LEJOS + ALCANCE)
        this.cercanos.push(o)
    }
  }

  dispose(): void {
    for (const m of this.mapas) m.dispose()
    for (const u of MAPAS) u.value = null
    sombraU.uSombraN.value = 0
  }
}

// ---------------------------------------------------------------- what receives them

const VERTICE = /* glsl */ `
uniform mat4 uSombraMatriz[${MAX_SOMBRAS}];
varying vec3 vSombra[${MAX_SOMBRAS}];
`

const VERTICE_PUNTO = /* glsl */ `
vec4 puntoSombra = vec4(transformed, 1.0);
#ifdef USE_BATCHING
  puntoSombra = batchingMatrix * puntoSombra;
#endif
#ifdef USE_INSTANCING
  puntoSombra = instanceMatrix * puntoSombra;
#endif
puntoSombra = modelMatrix * puntoSombra;
for (int i = 0; i < ${MAX_SOMBRAS}; i++) vSombra[i] = (uSombraMatriz[i] * puntoSombra).xyz;
`

// Every read names level 0: reads that need derivatives would make drivers flatten all branches around them.
const FRAGMENTO = /* glsl */ `
uniform int uSombraN;
uniform float uSombraOn;
uniform float uSombraDebug;
uniform float uSombraRango;
uniform vec2 uSombraTam;
uniform float uSombraFuerza[${MAX_SOMBRAS}];
uniform sampler2D uSombraMap0;
uniform sampler2D uSombraMap1;
uniform sampler2D uSombraMap2;
uniform sampler2D uSombraMap3;
varying vec3 vSombra[${MAX_SOMBRAS}];

float hondoSombra(sampler2D mapa, vec2 uv) {
  return unpackRGBAToDepth(textureLod(mapa, uv, 0.0));
}

/** 1 in the light, 0 in the darkest shadow. */
float luzSombra(sampler2D mapa, vec3 p) {
  if (p.x <= 0.0 || p.x >= 1.0 || p.y <= 0.0 || p.y >= 1.0 || p.z >= 1.0) return 1.0;
  float z = p.z - 0.0012;
  vec2 texel = 1.0 / uSombraTam;
  float suma = 0.0;
  float tapan = 0.0;
  for (int i = 0; i < 4; i++) {
    vec2 esquina = vec2(float(i % 2), float(i / 2)) * 3.0 - 1.5;
    float h = hondoSombra(mapa, p.xy + esquina * texel);
    if (h < z) {
      suma += h;
      tapan += 1.0;
    }
  }
  if (tapan < 0.5) return 1.0;
  // Metres from the body to this surface: the further, the softer, until the shadow dies out.
  float dist = (z - suma / tapan) * uSombraRango;
  vec2 radio = clamp(0.7 + 2.2 * dist, 0.7, 4.0) * texel;
  float luz = 0.0;
  for (int i = 0; i < 9; i++) {
    vec2 paso = vec2(float(i % 3), float(i / 3)) - 1.0;
    luz += step(z, hondoSombra(mapa, p.xy + paso * radio));
  }
  float alcance = 1.0 - smoothstep(1.0, 2.4, dist);
  return mix(1.0, luz / 9.0, alcance * (1.0 - 0.35 * smoothstep(0.2, 1.4, dist)));
}

/**
 * 0 where the lamp is behind the face that is seen: a thin wall doesn't show, on its far side, who stands
 * before it.
 */
float deCara(vec3 p) {
  vec3 m = p * vec3(${2 * MEDIO}.0, ${2 * MEDIO}.0, uSombraRango);
  vec3 n = cross(dFdx(m), dFdy(m));
  return smoothstep(0.0, 0.12, n.z / max(length(n), 1e-12));
}

float sombra(sampler2D mapa, int i) {
  return 1.0 - uSombraFuerza[i] * deCara(vSombra[i]) * (1.0 - luzSombra(mapa, vSombra[i]));
}

vec3 conSombra(vec3 color) {
  if (uSombraOn < 0.5 || uSombraN <= 0) return color;
  float f = sombra(uSombraMap0, 0);
  if (uSombraN > 1) f *= sombra(uSombraMap1, 1);
  if (uSombraN > 2) f *= sombra(uSombraMap2, 2);
  if (uSombraN > 3) f *= sombra(uSombraMap3, 3);
  return uSombraDebug > 0.5 ? vec3(vSombra[0].xy, f) : color * f;
}
`

const PROFUNDIDAD = '#include <packing>'
const PRINCIPAL = 'void main() {'

const parchados = new WeakSet<Material>()

/** Makes a stage material show the characters' shadows. Further patches chain onto this one. */
export function recibirSombra(m: Material): void {
  if (parchados.has(m)) return
  parchados.add(m)
  m.onBeforeCompile = s => {
    Object.assign(s.uniforms, sombraU)
    s.vertexShader = s.vertexShader
      .replace(PRINCIPAL, `${VERTICE}${PRINCIPAL}`)
      .replace('#include <project_vertex>', `#include <project_vertex>${VERTICE_PUNTO}`)
    const propio = s.fragmentShader.includes(PROFUNDIDAD) ? '' : `${PROFUNDIDAD}\n`
    s.fragmentShader = s.fragmentShader
      .replace(PRINCIPAL, `${propio}${FRAGMENTO}${PRINCIPAL}`)
      .replace(
        '#include <opaque_fragment>',
        'outgoingLight = conSombra(outgoingLight);\n#include <opaque_fragment>',
      )
  }
  m.customProgramCacheKey = () => 'recibe-sombra5'
  m.needsUpdate = true
}
