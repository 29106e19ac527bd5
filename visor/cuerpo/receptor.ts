// What makes a stage's materials show the characters' shadows. Most of the stage lies in nobody's shadow: each
// material has code only for as many maps as reach what it covers, most have none.
import { type BufferGeometry, Material, Matrix3, Matrix4, type Object3D, type Texture, Vector3 } from 'three'
import { FIN, LADOS, MAX_SOMBRAS, pasada, sombraU } from './sombras'

const VERTICE = (n: number) => /* glsl */ `
uniform mat4 uSombraCaja[${n}];
varying vec3 vSombra[${n}];
`

const VERTICE_PUNTO = (n: number) => /* glsl */ `
vec4 puntoSombra = vec4(transformed, 1.0);
#ifdef USE_BATCHING
  puntoSombra = batchingMatrix * puntoSombra;
#endif
#ifdef USE_INSTANCING
  puntoSombra = instanceMatrix * puntoSombra;
#endif
puntoSombra = modelMatrix * puntoSombra;
for (int i = 0; i < ${n}; i++) vSombra[i] = (uSombraCaja[i] * puntoSombra).xyz;
`

const mapas = (n: number, linea: (i: number) => string) =>
  Array.from({ length: n }, (_, i) => linea(i)).join('\n')

// Every read names level 0: reads that need derivatives would make drivers flatten all branches around them.
const FRAGMENTO = (n: number) => /* glsl */ `
uniform float uSombraDebug;
uniform float uSombraRango;
uniform vec2 uSombraTam;
uniform float uSombraFuerza[${n}];
uniform vec3 uSombraCentro[${n}];
uniform vec3 uSombraMedio[${n}];
uniform vec3 uSombraLuz[${n}];
uniform vec3 uSombraMetros;
${mapas(n, i => `uniform sampler2D uSombraMap${i};`)}
/** The place in each map's box, whose sides are at -1 and 1. */
varying vec3 vSombra[${n}];

float hondoSombra(sampler2D mapa, vec2 uv) {
  return unpackRGBAToDepth(textureLod(mapa, uv, 0.0));
}

/** 0 in the light, 1 in the darkest shadow. */
float taparSombra(sampler2D mapa, vec3 p) {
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
  float oscuro = 0.0;
  if (tapan > 0.5) {
    // Metres from the body to this surface: the further, the softer, until the shadow dies out.
    float dist = (z - suma / tapan) * uSombraRango;
    vec2 radio = clamp(0.7 + 2.2 * dist, 0.7, 4.0) * texel;
    for (int i = 0; i < 9; i++) {
      vec2 paso = vec2(float(i % 3), float(i / 3)) - 1.0;
      oscuro += step(hondoSombra(mapa, p.xy + paso * radio), z);
    }
    oscuro *= (1.0 - smoothstep(1.0, ${FIN.toFixed(1)}, dist)) * (1.0 - 0.35 * smoothstep(0.2, 1.4, dist)) / 9.0;
  }
  return oscuro;
}

/** n is the normal of the face that is seen. */
float sombra(sampler2D mapa, int i, vec3 n) {
  float f = 1.0;
  vec3 a = abs(vSombra[i]);
  if (max(max(a.x, a.y), a.z) < 1.0) {
    // A thin wall doesn't show, on its far side, who stands before it.
    float cara = smoothstep(0.0, 0.12, dot(n, uSombraLuz[i]));
    f -= uSombraFuerza[i] * cara * taparSombra(mapa, vSombra[i] * uSombraMedio[i] + uSombraCentro[i]);
  }
  return f;
}

vec3 conSombra(vec3 color) {
  vec3 m = vSombra[0] * uSombraMetros;
  vec3 n = cross(dFdx(m), dFdy(m));
  n /= max(length(n), 1e-12);
  float f = 1.0;
${mapas(n, i => `  f *= sombra(uSombraMap${i}, ${i}, n);`)}
  return uSombraDebug > 0.5 ? vec3(vSombra[0].xy * uSombraMedio[0].xy + uSombraCentro[0].xy, f) : color * f;
}
`

const PROFUNDIDAD = '#include <packing>'
const PRINCIPAL = 'void main() {'

/** The form for so many maps; others would only be more shaders to compile. */
const FORMA = [0, 1, 2, MAX_SOMBRAS, MAX_SOMBRAS] as const
type Forma = (typeof FORMA)[number]

/** Frames after which a material gives up code that it didn't need. */
const ESPERA = 120

/** Compile this form, whatever a material needs now. */
let pedida: Forma | null = null

/** Calls `compilar` for every form that the stage's materials can take; last for the plain one. */
export function porForma(compilar: () => void): void {
  try {
    if (sombraU.uSombraOn.value > 0.5)
      for (const f of new Set(FORMA.toReversed())) {
        pedida = f
        compilar()
      }
    else compilar()
  } finally {
    pedida = null
  }
}

/** Everything is outside. */
const FUERA = new Matrix4().set(0, 0, 0, 2, 0, 0, 0, 2, 0, 0, 0, 2, 0, 0, 0, 1)
const m = new Matrix4()
const giro = new Matrix3()
const c = new Vector3()
const h = new Vector3()

/** Map k may darken this object. */
function alcanza(k: number, o: Object3D, g: BufferGeometry): boolean {
  if (!g.boundingBox) g.computeBoundingBox()
  if (!g.boundingBox || 'isInstancedMesh' in o || 'isBatchedMesh' in o) return true
  const e = m.multiplyMatrices(sombraU.uSombraCaja.value[k], o.matrixWorld).elements
  g.boundingBox.getCenter(c)
  g.boundingBox.getSize(h).multiplyScalar(0.5)
  for (let i = 0; i < 3; i++) {
    const medio = e[i] * c.x + e[i + 4] * c.y + e[i + 8] * c.z + e[i + 12]
    const radio = Math.abs(e[i]) * h.x + Math.abs(e[i + 4]) * h.y + Math.abs(e[i + 8]) * h.z
    if (Math.abs(medio) > 1 + radio) return false
  }
  return true
}

/** The light of map b, as the lamp of map a sees it. */
function luzDesde(a: number, b: number): Vector3 {
  const { elements: d } = sombraU.uSombraMatriz.value[b]
  return c
    .set(d[2], d[6], d[10])
    .applyMatrix3(giro.setFromMatrix4(sombraU.uSombraMatriz.value[a]))
    .multiply(LADOS)
    .multiplyScalar(LADOS.z)
}

const MAPA = ['uSombraMap0', 'uSombraMap1', 'uSombraMap2', 'uSombraMap3'] as const

/** Uniforms that are sent as they lie here; vectors would be copied for each drawing. */
const lista = (cuantos: number) => ({ value: new Float32Array(MAPA.length * cuantos) })

/** What the materials show of each map; each light as the lamp of each map sees it. */
const plano = {
  caja: lista(16),
  fuerza: lista(1),
  centro: lista(3),
  medio: lista(3),
  luz: lista(3 * MAPA.length),
}
let aplanada = -1

/** Once for the maps of a frame. */
function aplanar(): void {
  if (aplanada === pasada) return
  aplanada = pasada
  for (let k = 0; k < sombraU.uSombraN.value; k++) {
    sombraU.uSombraCaja.value[k].toArray(plano.caja.value, k * 16)
    plano.fuerza.value[k] = sombraU.uSombraFuerza.value[k]
    sombraU.uSombraCentro.value[k].toArray(plano.centro.value, k * 3)
    sombraU.uSombraMedio.value[k].toArray(plano.medio.value, k * 3)
    for (let a = 0; a < sombraU.uSombraN.value; a++)
      luzDesde(a, k).toArray(plano.luz.value, (a * MAPA.length + k) * 3)
  }
}

type Lista = ReturnType<typeof lista>

/** Record k of `de`, of so many numbers, to place i. */
function copiar({ value: de }: Lista, k: number, { value: a }: Lista, i: number, cuantos: number): void {
  for (let j = 0; j < cuantos; j++) a[i * cuantos + j] = de[k * cuantos + j]
}

/** One material, and the maps that it shows now. */
class Receptor {
  forma: Forma = 0
  /** Frame that last needed the present form. */
  private ultimo = 0
  private objeto: Object3D | null = null
  /** Several objects wear the material: one of them may need any map. */
  private varios = false
  private primero = 0
  private readonly mapas = MAPA.map(() => ({ value: null as Texture | null }))
  private readonly caja = lista(16)
  private readonly fuerza = lista(1)
  private readonly centro = lista(3)
  private readonly medio = lista(3)
  private readonly luz = lista(3)
  private readonly metros = { value: new Vector3() }
  readonly uniformes = {
    ...sombraU,
    uSombraCaja: this.caja,
    uSombraFuerza: this.fuerza,
    uSombraCentro: this.centro,
    uSombraMedio: this.medio,
    uSombraLuz: this.luz,
    uSombraMetros: this.metros,
    uSombraMap0: this.mapas[0],
    uSombraMap1: this.mapas[1],
    uSombraMap2: this.mapas[2],
    uSombraMap3: this.mapas[3],
  }

  /** Shows map k in place i. */
  private poner(i: number, k: number): void {
    if (!i) {
      this.primero = k
      this.metros.value.copy(sombraU.uSombraMedio.value[k]).multiply(LADOS)
    }
    copiar(plano.luz, this.primero * MAPA.length + k, this.luz, i, 3)
    copiar(plano.caja, k, this.caja, i, 16)
    copiar(plano.fuerza, k, this.fuerza, i, 1)
    copiar(plano.centro, k, this.centro, i, 3)
    copiar(plano.medio, k, this.medio, i, 3)
    this.mapas[i].value = sombraU[MAPA[k]].value
  }

  /** Before the object is drawn. True when the material needs another form. */
  preparar(o: Object3D, g: BufferGeometry): boolean {
    if (this.objeto !== o) {
      this.varios ||= this.objeto !== null
      this.objeto = o
    }
    const si = sombraU.uSombraOn.value > 0.5
    const total = si ? sombraU.uSombraN.value : 0
    if (total) aplanar()
    let n = 0
    let toca = false
    for (let k = 0; k < total; k++) {
      const suya = alcanza(k, o, g)
      toca ||= suya
      if (suya || this.varios) this.poner(n++, k)
    }
    for (let i = n; i < this.forma; i++) FUERA.toArray(this.caja.value, i * 16)
    const quiere = toca ? FORMA[n] : 0
    if (quiere >= this.forma) this.ultimo = pasada
    if (quiere === this.forma || (quiere < this.forma && si && pasada - this.ultimo < ESPERA)) return false
    this.forma = quiere
    return true
  }
}

const parchados = new WeakSet<Material>()

/** Makes a stage material show the characters' shadows. Further patches chain onto this one. */
export function recibirSombra(m: Material): void {
  if (parchados.has(m)) return
  parchados.add(m)
  const r = new Receptor()
  m.onBeforeRender = (R, escena, camara, geometria, objeto, grupo) => {
    Material.prototype.onBeforeRender.call(m, R, escena, camara, geometria, objeto, grupo)
    if (r.preparar(objeto, geometria)) m.needsUpdate = true
  }
  m.onBeforeCompile = s => {
    // All forms read the same record.
    Object.assign(s.uniforms, r.uniformes)
    const n = pedida ?? r.forma
    if (!n) return
    s.vertexShader = s.vertexShader
      .replace(PRINCIPAL, `${VERTICE(n)}${PRINCIPAL}`)
      .replace('#include <project_vertex>', `#include <project_vertex>${VERTICE_PUNTO(n)}`)
    const propio = s.fragmentShader.includes(PROFUNDIDAD) ? '' : `${PROFUNDIDAD}\n`
    s.fragmentShader = s.fragmentShader
      .replace(PRINCIPAL, `${propio}${FRAGMENTO(n)}${PRINCIPAL}`)
      .replace(
        '#include <opaque_fragment>',
        'outgoingLight = conSombra(outgoingLight);\n#include <opaque_fragment>',
      )
  }
  m.customProgramCacheKey = () => `recibe-sombra5:${pedida ?? r.forma}`
  m.needsUpdate = true
}
