// The pictures of a stage's props: each is read once, and copies of it show a frame of their own.
import { NearestFilter, SRGBColorSpace, Texture, TextureLoader } from 'three'
import { entero, mapaDe, numero, registro } from '../comun/leer'
import type { InfoLampara, InfoTextura } from './tipos'

export class Texturas {
  private readonly mapa = new Map<string, Texture>()
  /** Copies whose picture is still on its way. */
  private readonly esperan = new Map<Texture, Texture[]>()
  private suelta = false

  /** The shared texture of `assets/actores/<nombre>.png`, at once; its picture comes later. */
  tex(nombre: string): Texture {
    const hay = this.mapa.get(nombre)
    if (hay) return hay
    const t = new Texture()
    t.colorSpace = SRGBColorSpace
    t.magFilter = t.minFilter = NearestFilter
    t.generateMipmaps = false
    this.mapa.set(nombre, t)
    this.esperan.set(t, [])
    new TextureLoader().loadAsync(`assets/actores/${nombre}.png`).then(
      ({ image }) => {
        if (this.suelta) return
        t.image = image
        t.needsUpdate = true
        for (const c of this.esperan.get(t) ?? []) Object.assign(c, { version: 1 })
        this.esperan.delete(t)
      },
      // Whatever shows it shows nothing.
      () => {},
    )
    return t
  }

  /** A copy with its own offset and repeat. Whoever made it frees it, or `soltar` does with its material. */
  copia(nombre: string): Texture {
    const t = this.tex(nombre)
    const { version } = t.source
    const c = t.clone()
    // The shared picture hasn't changed: it needn't go to the graphics card again.
    Object.assign(t.source, { version })
    c.userData = { copia: true }
    const cola = this.esperan.get(t)
    if (cola) {
      Object.assign(c, { version: 0 })
      cola.push(c)
    }
    return c
  }

  soltar(): void {
    this.suelta = true
    for (const t of this.mapa.values()) t.dispose()
    this.mapa.clear()
    this.esperan.clear()
  }
}

/** No texture is larger, pixels. */
const MAYOR = 4096

function tamaño(x: unknown): { w: number; h: number } | null {
  const { w, h } = registro(x)
  const [ancho, alto] = [entero(w, 0, 1, MAYOR), entero(h, 0, 1, MAYOR)]
  return ancho && alto ? { w: ancho, h: alto } : null
}

export const leerTexturas = (datos: unknown): Map<string, InfoTextura> =>
  mapaDe(datos, x => {
    const t = tamaño(x)
    return t && { ...t, semi: entero(registro(x).semi, 1, 0, 3) }
  })

export const leerLamparas = (datos: unknown): Map<string, InfoLampara> =>
  mapaDe(datos, (x, id) => {
    const t = /^[0-9a-f]{4}$/.test(id) ? tamaño(x) : null
    const { stp, semi } = registro(x)
    return t && { ...t, stp: numero(stp, 1, 0, 1), semi: entero(semi, 0, 0, 3) }
  })
