// What security devices look like: cameras, guns, mines, and the light and shadow of searchlights.
import { mina } from '../armas/explosivos'
import { acero, chapa_oliva, estrias, lata, tubo_crema, vidrio } from '../armas/pinturas'
import { bloque, modelo, mover, type Pieza, pieza, poste } from '../armas/taller'
import type { Paquete } from '../paquete'
import { png } from '../png'

type Filas = Parameters<typeof poste>[1]

/** Plate on the wall, then a rod out to the joint. */
const placa = (p: Pieza, medio: number) => bloque(p, medio, [-medio * 1.2, medio * 1.2], [0, 0.03])

/** What devices are made of, in metres about the joint on which they turn. They look along +z, their top is +y. */
const MODELOS: Record<string, () => Pieza[]> = {
  camara_cuerpo: () => [
    pieza(tubo_crema, p => bloque(p, 0.08, [0.03, 0.21], [-0.22, 0.24])),
    pieza(chapa_oliva, p => {
      // Its roof reaches over the lens and carries the lamp.
      bloque(p, 0.1, [0.21, 0.235], [-0.24, 0.4])
      for (const x of [-0.094, 0.094]) bloque(p, 0.006, [0.13, 0.21], [0.1, 0.4], x)
    }),
    pieza(acero, p => {
      bloque(p, 0.03, [-0.06, 0.03], [-0.04, 0.04])
      poste(p, lente(0.24, 0.34, 0.062), [0, 0.115], 10)
      bloque(p, 0.02, [0.235, 0.27], [0.33, 0.37], 0.05)
    }),
    pieza(vidrio, p => poste(p, lente(0.34, 0.352, 0.05), [0, 0.115], 10)),
  ],
  camara_brazo: () => [
    pieza(acero, p => {
      placa(p, 0.09)
      poste(p, lente(0.03, 0.47, 0.026), [0, -0.05], 6)
    }),
  ],
  /** A machine gun in a cradle, with a drum on its side and an eye beside the barrel. */
  guncam_cuerpo: () => [
    pieza(chapa_oliva, p => {
      bloque(p, 0.075, [0.1, 0.29], [-0.34, 0.34])
      bloque(p, 0.05, [0.29, 0.315], [-0.22, 0.26])
    }),
    pieza(acero, p => {
      for (const x of [-0.1, 0.1]) bloque(p, 0.015, [0, 0.24], [-0.07, 0.09], x)
      bloque(p, 0.11, [-0.04, 0.02], [-0.07, 0.09])
      poste(p, lente(0.66, 0.9, 0.022), [0, 0.2], 8)
      poste(p, lente(0.8, 0.9, 0.038), [0, 0.2], 8)
      poste(p, lente(0.3, 0.38, 0.045), [-0.1, 0.21], 8)
      bloque(p, 0.018, [0.255, 0.29], [0.32, 0.37], -0.09)
    }),
    // The sleeve that keeps the barrel cool, striped so that nobody takes it for a camera.
    pieza(estrias, p => poste(p, lente(0.34, 0.68, 0.05), [0, 0.2], 10)),
    pieza(vidrio, p => poste(p, lente(0.38, 0.39, 0.036), [-0.1, 0.21], 8)),
    pieza(lata, p => {
      bloque(p, 0.06, [0.02, 0.24], [-0.22, 0.06], 0.16)
    }),
  ],
  guncam_brazo: () => [
    pieza(acero, p => {
      placa(p, 0.13)
      poste(p, lente(0.03, 0.4, 0.04), [0, 0.02], 8)
      bloque(p, 0.05, [0, 0.12], [0.35, 0.45])
    }),
  ],
  // The engine lays a mine on its back and turns it: its top is +z there, its front −x.
  fennick: () => mover(mina(), ([x, y, z]) => [-z, -x, y + 0.16]),
}

/** A round part from here to there. */
function lente(desde: number, hasta: number, r: number): Filas {
  return [
    [desde, r],
    [hasta, r],
  ]
}

/** A quarter of a round light: its middle is the last texel of the last row. */
function luz(): Uint8Array {
  const lado = 64
  const rgba = new Uint8Array(lado * lado * 4)
  for (let y = 0; y < lado; y++)
    for (let x = 0; x < lado; x++) {
      const d = Math.hypot(lado - x - 0.5, lado - y - 0.5) / lado
      // As even as a great mirror throws it, with a soft edge.
      const v = d > 0.98 ? 0 : d > 0.84 ? Math.sqrt((0.98 - d) / 0.14) : 1
      const n = Math.min(1, Math.floor(v * 6 + BAYER[(y & 3) * 4 + (x & 3)]! / 16) / 6)
      rgba.set([255 * n, 255 * n, 255 * n, 255], (y * lado + x) * 4)
    }
  return png(lado, lado, rgba)
}
const BAYER = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5]

/** Somebody's shadow, drawn in light that is taken away. His head lies at the first texel, his feet at the last. */
function sombra(): Uint8Array {
  const lado = 32
  const rgba = new Uint8Array(lado * lado * 4)
  const r2 = Math.SQRT2
  for (let y = 0; y < lado; y++)
    for (let x = 0; x < lado; x++) {
      // Along him, from head to feet, and across.
      const a = (x + y + 1) / (2 * lado)
      const b = Math.abs(x - y) / lado / r2
      const ancho = a < 0.2 ? 0.09 * Math.sqrt(Math.max(0, 1 - ((a - 0.13) / 0.08) ** 2)) : a < 0.9 ? 0.17 : 0
      const n = b < ancho ? 1 : b < ancho + 0.04 ? 0.5 : 0
      rgba.set([255 * n, 255 * n, 255 * n, 255], (y * lado + x) * 4)
    }
  return png(lado, lado, rgba)
}

export function aparatos(p: Paquete): void {
  for (const [n, hacer] of Object.entries(MODELOS))
    p.escribir(`actores/${n}.glb`, modelo(n, hacer(), n === 'fennick' ? 2 : 1))
  p.escribir('hud/lit_59fc.png', luz())
  p.escribir('hud/shadow.png', sombra())
}
