// Small pictures that the rules paint themselves, once for the page.
import { DataTexture, NearestFilter, SRGBColorSpace } from 'three'

/** `color` gives red, green, blue and opacity, 0..255, at a place measured from the middle, y upwards. */
export function pintar(
  lado: number,
  color: (x: number, y: number) => readonly [number, number, number, number],
): DataTexture {
  const datos = new Uint8Array(lado * lado * 4)
  for (let i = 0; i < lado * lado; i++) {
    datos.set(color((i % lado) + 0.5 - lado / 2, Math.floor(i / lado) + 0.5 - lado / 2), i * 4)
  }
  const t = new DataTexture(datos, lado, lado)
  t.colorSpace = SRGBColorSpace
  t.magFilter = t.minFilter = NearestFilter
  t.needsUpdate = true
  return t
}
