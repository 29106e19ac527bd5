// Sharp or smooth textures. The choice belongs to the texture's own filters: whoever reads them gets the
// player's choice for every picture of the world, whenever it was made. Must load before any texture exists.
import {
  LinearFilter,
  type MagnificationTextureFilter,
  type MinificationTextureFilter,
  NearestFilter,
  SRGBColorSpace,
  Texture,
} from 'three'
import { GUARDADA } from '../comun/guardadas'
import { mensajeDe, registrarError } from '../comun/registro'

let pixel = GUARDADA.pixel.leer()

/** World textures whose filters were asked for; they don't keep a texture alive. */
const vistas = new Set<WeakRef<Texture>>()
/** Every stage brings a hundred more. */
const idas = new FinalizationRegistry<WeakRef<Texture>>(ref => vistas.delete(ref))
const oyentes = new Set<(pixel: boolean) => void>()

/** Kinds that show panels, films or the renderer's own pictures. */
const AJENAS = [
  'isCanvasTexture',
  'isHTMLTexture',
  'isVideoTexture',
  'isFramebufferTexture',
  'isDepthTexture',
  'isRenderTargetTexture',
  'isCompressedTexture',
  'isExternalTexture',
] as const

/** What is known of a texture: the renderer asks for its filters in every frame. */
interface Ficha {
  /** What was set on it. */
  mag: MagnificationTextureFilter
  min: MinificationTextureFilter
  /** Undefined until its constructor is done. */
  ajena: boolean | undefined
  anotada: boolean
}
const fichas = new WeakMap<Texture, Ficha>()

function fichaDe(t: Texture): Ficha {
  let f = fichas.get(t)
  if (!f) fichas.set(t, (f = { mag: LinearFilter, min: LinearFilter, ajena: undefined, anotada: false }))
  return f
}

/**
 * The filter that is in force, or null for textures that keep their own. Screens that are read texel by texel have
 * no colour space, or say so with `filtroFijo`.
 */
function elegido(t: Texture, f: Ficha): typeof NearestFilter | typeof LinearFilter | null {
  if (t.colorSpace !== SRGBColorSpace || t.userData.filtroFijo) return null
  f.ajena ??= AJENAS.some(marca => marca in t && Reflect.get(t, marca) === true)
  if (f.ajena) return null
  if (!f.anotada) {
    f.anotada = true
    const ref = new WeakRef(t)
    vistas.add(ref)
    idas.register(t, ref)
  }
  return pixel ? NearestFilter : LinearFilter
}

Object.defineProperties(Texture.prototype, {
  magFilter: {
    configurable: true,
    get(this: Texture) {
      const f = fichaDe(this)
      return elegido(this, f) ?? f.mag
    },
    set(this: Texture, f: MagnificationTextureFilter) {
      fichaDe(this).mag = f
    },
  },
  minFilter: {
    configurable: true,
    get(this: Texture) {
      const f = fichaDe(this)
      return elegido(this, f) ?? f.min
    },
    set(this: Texture, f: MinificationTextureFilter) {
      fichaDe(this).min = f
    },
  },
})

/** Its picture has arrived: only then can it be sent again. */
function cargada({ image }: Texture): boolean {
  if (typeof image !== 'object' || image === null) return false
  if ('complete' in image && image.complete === false) return false
  return ['width', 'data', 'videoWidth'].some(k => !!Reflect.get(image, k))
}

function enviarDeNuevo(): void {
  for (const ref of vistas) {
    const t = ref.deref()
    if (t && cargada(t)) t.needsUpdate = true
  }
}

export const texturasPixel = {
  /** True: each texel is a square, as on the console. */
  get pixel(): boolean {
    return pixel
  },

  /** How many world textures are alive; for diagnostics. */
  get cuantas(): number {
    let n = 0
    for (const ref of vistas) if (ref.deref()) n++
    return n
  },

  /** Without `recordar` the change is for the moment and leaves the player's choice alone. */
  poner(si: boolean, recordar = true): void {
    if (si === pixel) return
    pixel = si
    if (recordar) GUARDADA.pixel.guardar(si)
    enviarDeNuevo()
    for (const f of oyentes) {
      try {
        f(si)
      } catch (e) {
        registrarError('texturas', mensajeDe(e))
      }
    }
  },

  alternar(): void {
    this.poner(!pixel)
  },

  /** Takes up the stored choice again, when there is one. */
  releer(): void {
    const v = GUARDADA.pixel.elegida()
    if (v !== null) this.poner(v, false)
  },

  /** Answers a function that ends the listening. */
  alCambiar(f: (pixel: boolean) => void): () => void {
    oyentes.add(f)
    return () => void oyentes.delete(f)
  },
}
