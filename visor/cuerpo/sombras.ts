// Soft shadows of characters on the real stage: a small depth map for each of the nearest ones, seen from the
// lamp that lights him. `receptor.ts` darkens the stage by them.
import {
  Box3,
  type Camera,
  Color,
  DoubleSide,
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
  Vector4,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three'
import { Directo, type Vista } from './directo'
import { type Figura, figuraDe } from './figura'
import { extremosEn } from './silueta'

export const MAX_SOMBRAS = 4
/** View layer of all that casts a shadow. */
const CAPA = 2

/** Half side of the square that a map shows; distance of its camera from the character, metres. */
export const MEDIO = 5
const DISTANCIA = 10
const CERCA = 0.5
const LEJOS = 25
/** No character reaches further from the point between his feet. */
const ALCANCE = 2.2
/** So far behind a body its shadow has died out, metres. */
export const FIN = 2.4
/** The softest edge, metres; texels round a point that are read for it. */
const ORILLA = 0.1
const MUESTRA = 5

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
  /** The box in which a map darkens anything: middle and half its size in map coordinates. */
  uSombraCentro: { value: hacer(() => new Vector3()) },
  uSombraMedio: { value: hacer(() => new Vector3()) },
  /** World to that box, whose sides are at -1 and 1. */
  uSombraCaja: { value: hacer(() => new Matrix4()) },
  uSombraMap0: { value: null as Texture | null },
  uSombraMap1: { value: null as Texture | null },
  uSombraMap2: { value: null as Texture | null },
  uSombraMap3: { value: null as Texture | null },
}
const MAPAS = [sombraU.uSombraMap0, sombraU.uSombraMap1, sombraU.uSombraMap2, sombraU.uSombraMap3] as const

/** Numbers of a box: its middle, and half its size. */
export const CAJA = 6
/** More characters in one map share one box. */
const CUERPOS = 16

/** Where the characters of a map darken anything, within the map's own box: one box for each of them. */
export interface Alcance {
  n: number
  readonly cajas: Float32Array
}
export const alcances: readonly Alcance[] = hacer(() => ({ n: 0, cajas: new Float32Array(CUERPOS * CAJA) }))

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

/** Size of a map in metres. */
export const LADOS = new Vector3(2 * MEDIO, 2 * MEDIO, LEJOS - CERCA)
const min = new Vector3()
const max = new Vector3()
const desde = new Vector3()
const hasta = new Vector3()
const v = new Vector3()
const CERO = new Vector3()
/** All of a map's box. */
const ENTERA = [0, 0, 0, 1, 1, 1]
const UNO = new Vector3(1, 1, 1)
const MAPA = new Box3(CERO, UNO)
const caja = new Box3()
const ARRIBA = new Vector3(0, 1, 0)
const DE_LADO = new Vector3(1, 0, 0)

/** Writes to `desde` and `hasta` how far a character's shadow reaches in a map; false when none of him lies in it. */
function extender({ o, silueta, huesos }: Figura, matriz: Matrix4): boolean {
  v.setScalar(ORILLA)
  let dentro = true
  if (silueta && huesos && extremosEn(silueta, huesos, matriz, desde, hasta))
    dentro = caja.set(desde, hasta).intersectsBox(MAPA)
  else {
    hasta.copy(desde.setFromMatrixPosition(o.matrixWorld).applyMatrix4(matriz))
    v.addScalar(ALCANCE)
  }
  desde.sub(v.divide(LADOS))
  hasta.add(v)
  // It goes on behind the body.
  hasta.z += FIN / LADOS.z
  return dentro
}

const aImagen = new Matrix4()
const esquina = new Vector4()
/** Left and right, lower and upper side of a picture, and the camera's plane. */
const LADOS_IMAGEN = 5

/** The place where map k darkens anything may show in this camera's picture. */
function seVe(k: number, camara: Camera): boolean {
  aImagen
    .copy(sombraU.uSombraCaja.value[k])
    .invert()
    .premultiply(camara.matrixWorldInverse)
    .premultiply(camara.projectionMatrix)
  // Sides that some corner of the box lies within.
  let dentro = 0
  for (let i = 0; i < 8; i++) {
    const { x, y, w } = esquina.set(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1, 1).applyMatrix4(aImagen)
    dentro |= +(x > -w) | (+(x < w) << 1) | (+(y > -w) << 2) | (+(y < w) << 3) | (+(w > 0) << 4)
  }
  return dentro === (1 << LADOS_IMAGEN) - 1
}

/** Maps that the picture which is drawn now shows nothing of, bit k for map k; and its camera. */
export const imagen = { camara: null as Camera | null, fuera: 0 }

/** Counts the frames that have maps. */
export let pasada = 0

interface Mapa extends Vista {
  readonly camara: OrthographicCamera
  readonly dentro: Figura[]
}

export class Sombras {
  /** Draw calls of the last frame's maps. */
  llamadas = 0
  private readonly mapas: Mapa[]
  /** Holds, for the length of a pass, what the renderer draws; the objects keep their parents. */
  private readonly lote = new Scene()
  private readonly hondo = new MeshDepthMaterial({ depthPacking: RGBADepthPacking, side: DoubleSide })
  /** Made with the first map. */
  private directo: Directo | null = null
  /** Characters whose shadows may reach into the map that is looked at now. */
  private readonly cercanos: Figura[] = []
  private readonly color = new Color()
  private primera = true
  /** Maps that nobody has needed yet in this frame: bit k for map k. */
  private faltan = 0
  private dibujando = false

  constructor(
    private readonly renderer: WebGLRenderer,
    private readonly escena: Scene,
    tam: number,
  ) {
    this.mapas = hacer(() => {
      const mapa = new WebGLRenderTarget(tam, tam, {
        format: RGBAFormat,
        minFilter: NearestFilter,
        magFilter: NearestFilter,
        generateMipmaps: false,
      })
      mapa.scissorTest = true
      const camara = new OrthographicCamera(-MEDIO, MEDIO, MEDIO, -MEDIO, CERCA, LEJOS)
      camara.layers.set(CAPA)
      camara.matrixWorldAutoUpdate = false
      return { mapa, camara, matriz: new Matrix4(), dentro: [] }
    })
    this.lote.matrixWorldAutoUpdate = false
    this.lote.overrideMaterial = this.hondo
    sombraU.uSombraTam.value.set(tam, tam)
  }

  /**
   * Sets up the maps of up to four characters. With `personajes`, all whose shadow may be seen, each map shows only
   * those within it, and is drawn before the first picture in which it shows; without it, the whole scene, at once.
   */
  render(proyectores: readonly Proyector[], personajes?: readonly Object3D[]): void {
    const n = Math.min(MAX_SOMBRAS, proyectores.length)
    sombraU.uSombraN.value = n
    pasada++
    this.llamadas = 0
    for (const { dentro } of this.mapas) dentro.length = 0
    if (!personajes) this.escena.updateMatrixWorld()
    for (let k = 0; k < n; k++) this.preparar(k, proyectores[k], personajes)
    this.faltan = (1 << n) - 1
    if (personajes && !this.primera) return
    this.dibujar(this.faltan, !personajes)
    if (n) this.primera = false
  }

  /** Before each picture. */
  antesDe(camara: Camera): void {
    if (!sombraU.uSombraN.value || this.dibujando) return
    camara.updateWorldMatrix(true, false)
    imagen.camara = camara
    imagen.fuera = 0
    if (!this.renderer.xr.isPresenting)
      for (let k = 0; k < sombraU.uSombraN.value; k++) if (!seVe(k, camara)) imagen.fuera |= 1 << k
    this.dibujar(this.faltan & ~imagen.fuera, false)
  }

  private preparar(k: number, { centro, dir, fuerza }: Proyector, personajes?: readonly Object3D[]): void {
    const { camara: c, matriz, mapa } = this.mapas[k]
    v.copy(centro).addScaledVector(dir, -DISTANCIA)
    c.matrixWorld.lookAt(v, centro, Math.abs(dir.y) > 0.99 ? DE_LADO : ARRIBA).setPosition(v)
    c.matrixWorldInverse.copy(c.matrixWorld).invert()
    matriz.multiplyMatrices(c.projectionMatrix, c.matrixWorldInverse)
    sombraU.uSombraMatriz.value[k].multiplyMatrices(SESGO, matriz)
    this.cercanos.length = 0
    if (personajes) this.elegir(c, personajes)
    this.acotar(k, !personajes)
    sombraU.uSombraFuerza.value[k] = fuerza
    MAPAS[k].value = mapa.texture
  }

  /** `mapas`: bit k for map k. `todo`: the whole scene is in them. */
  private dibujar(mapas: number, todo: boolean): void {
    if (!mapas) return
    this.faltan &= ~mapas
    const { renderer: R } = this
    const directo = (this.directo ??= new Directo(R, this.hondo))
    const destino = R.getRenderTarget()
    const cara = R.getActiveCubeFace()
    const nivel = R.getActiveMipmapLevel()
    this.dibujando = true
    try {
      for (let k = 0; k < MAX_SOMBRAS; k++) {
        if (!(mapas & (1 << k))) continue
        // The first maps of all are drawn both ways: all shaders get ready behind the loading screen.
        if (todo || !directo.sumar(this.mapas[k]) || this.primera) this.conRenderer(this.mapas[k], todo)
      }
      this.llamadas += directo.dibujar()
    } finally {
      this.dibujando = false
      R.setRenderTarget(destino, cara, nivel)
    }
  }

  /** For whatever can't be drawn directly. */
  private conRenderer({ mapa, camara, dentro }: Mapa, todo: boolean): void {
    const { renderer: R, lote } = this
    const xr = R.xr.enabled
    const limpia = R.autoClear
    const ordena = R.sortObjects
    const alfa = R.getClearAlpha()
    R.getClearColor(this.color)
    R.setClearColor(0xffffff, 1)
    R.xr.enabled = false
    R.autoClear = true
    // A map keeps the nearest surface, whoever comes first.
    R.sortObjects = false
    lote.children = todo ? this.escena.children : dentro.map(f => f.o)
    try {
      R.setRenderTarget(mapa)
      R.render(lote, camara)
      this.llamadas += R.info.render.calls
    } finally {
      R.xr.enabled = xr
      R.autoClear = limpia
      R.sortObjects = ordena
      R.setClearColor(this.color, alfa)
    }
  }

  /** Keeps the characters that can reach into the camera's box. */
  private elegir(c: OrthographicCamera, personajes: readonly Object3D[]): void {
    // By their numbers, here and below: an iterator leaves garbage for each of them, in every map of every frame.
    for (let i = 0; i < personajes.length; i++) {
      const o = personajes[i]
      const { x, y, z } = v.setFromMatrixPosition(o.matrixWorld).applyMatrix4(c.matrixWorldInverse)
      const borde = MEDIO + ALCANCE
      if (Math.abs(x) < borde && Math.abs(y) < borde && -z > -ALCANCE && -z < LEJOS + ALCANCE)
        this.cercanos.push(figuraDe(o, pasada))
    }
  }

  /** Works out where this map's characters throw shadows. Nobody reads the rest of the map. */
  private acotar(k: number, todo: boolean): void {
    const matriz = sombraU.uSombraMatriz.value[k]
    const { cajas } = alcances[k]
    const { dentro, mapa } = this.mapas[k]
    const { cercanos } = this
    const n = cercanos.length
    min.setScalar(todo ? 0 : 1)
    max.setScalar(todo ? 1 : 0)
    for (let j = 0; j < n; j++) {
      const f = cercanos[j]
      if (extender(f, matriz)) dentro.push(f)
      min.min(desde)
      max.max(hasta)
      if (j < CUERPOS) {
        const i = j * CAJA
        cajas[i] = (desde.x + hasta.x) / 2
        cajas[i + 1] = (desde.y + hasta.y) / 2
        cajas[i + 2] = (desde.z + hasta.z) / 2
        cajas[i + 3] = (hasta.x - desde.x) / 2
        cajas[i + 4] = (hasta.y - desde.y) / 2
        cajas[i + 5] = (hasta.z - desde.z) / 2
      }
    }
    min.max(CERO)
    max.min(UNO).max(min)

    const centro = sombraU.uSombraCentro.value[k].addVectors(min, max).multiplyScalar(0.5)
    const mitad = sombraU.uSombraMedio.value[k].subVectors(max, min).multiplyScalar(0.5).addScalar(1e-6)
    sombraU.uSombraCaja.value[k]
      .makeScale(1 / mitad.x, 1 / mitad.y, 1 / mitad.z)
      .setPosition(v.copy(centro).divide(mitad).negate())
      .multiply(matriz)
    alcances[k].n = n && n <= CUERPOS ? n : 1
    if (n !== alcances[k].n) cajas.set(ENTERA)
    else
      for (let i = 0; i < n * CAJA; i += CAJA) {
        cajas[i] = (cajas[i] - centro.x) / mitad.x
        cajas[i + 1] = (cajas[i + 1] - centro.y) / mitad.y
        cajas[i + 2] = (cajas[i + 2] - centro.z) / mitad.z
        cajas[i + 3] /= mitad.x
        cajas[i + 4] /= mitad.y
        cajas[i + 5] /= mitad.z
      }

    const tam = sombraU.uSombraTam.value.x
    const x = Math.max(0, Math.floor(min.x * tam) - MUESTRA)
    const y = Math.max(0, Math.floor(min.y * tam) - MUESTRA)
    const ancho = Math.ceil(max.x * tam) + MUESTRA - x
    mapa.scissor.set(x, y, ancho, Math.ceil(max.y * tam) + MUESTRA - y)
  }

  dispose(): void {
    for (const { mapa } of this.mapas) mapa.dispose()
    for (const u of MAPAS) u.value = null
    sombraU.uSombraN.value = 0
  }
}
