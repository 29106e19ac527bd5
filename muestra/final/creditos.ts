// The pages of the credits, in the game's own letters and both languages: line for line, so that they are as high.
import { traducir } from '../escenas/pelicula'
import { escribir } from '../escenas/rotulo'
import { en, type Mapa } from '../hud/mapa'
import type { Paquete } from '../paquete'
import { png } from '../png'

type Color = readonly [r: number, g: number, b: number]
/**
 * Both languages share zoom, colour and spacing, so only the words can differ between the two
 * pictures of a page.
 */
interface Renglon {
  en: string
  es: string
  zoom: number
  color: Color
  /** Rows before it. */
  aire: number
}

const ANCHO = 320
const TITULO: Color = [255, 226, 170]
const CLARO: Color = [244, 240, 228]

const renglon = (en: string, es: string, color = CLARO, aire = 6, zoom = 1): Renglon => ({
  ...{ en, es, color, aire, zoom },
})
/** Who did what: the task, then the answer. */
const parte = (que: [en: string, es: string], en: string, es: string): Renglon[] => [
  renglon(...que, TITULO, 24),
  renglon(en, es),
]

/**
 * A page's place in this list gives its file name, from `pagina_1` on. `ENTRADAS` goes into the
 * same JSON in the same order, so a page added or moved here needs its time there.
 */
const PAGINAS: readonly (readonly Renglon[])[] = [
  [
    renglon('SALITRE', 'SALITRE', TITULO, 24, 4),
    renglon('A night at the salt works', 'Una noche en las salinas', CLARO, 12),
  ],
  [
    ...parte(
      ['LIGHT', 'LUZ'],
      'One moon, and lamps that nobody switched off',
      'Una luna, y lámparas que nadie apagó',
    ),
    ...parte(
      ['WATER', 'AGUA'],
      'Played itself, and later a staircase',
      'Hizo de sí misma, y después de catarata',
    ),
    ...parte(['PUMPS', 'BOMBAS'], 'Three. The loud one sends its regards', 'Tres. La ruidosa manda saludos'),
    ...parte(
      ['SOLDIERS', 'SOLDADOS'],
      'Paid until dawn. All of them can swim now',
      'Pagados hasta el alba. Ya saben nadar',
    ),
  ],
  [
    ...parte(
      ['SEEDS', 'SEMILLAS'],
      'Eight hundred jars, each with its name again',
      'Ochocientos frascos, otra vez con su nombre',
    ),
    ...parte(['THE CARDBOARD BOX', 'LA CAJA'], 'Did its own stunts', 'Sin dobles de riesgo'),
    ...parte(['GOATS', 'CABRAS'], 'None came near number 421', 'Ninguna se acercó al 421'),
    ...parte(['THEME', 'TEMA'], 'Five notes, whole at last', 'Cinco notas, por fin enteras'),
  ],
  [
    renglon(
      'For everybody who keeps old machines alive',
      'Para quienes mantienen vivas las máquinas viejas',
      CLARO,
      30,
    ),
    renglon('And for you, who walked all the way home', 'Y para ti, que caminaste hasta casa', CLARO, 30),
    renglon('Now open it up and see how it works', 'Ahora ábrelo, y mira cómo funciona', TITULO, 36),
  ],
]
/** Seconds at which the pages come: between them one sees the valley. */
const ENTRADAS = [3, 13, 28, 45]
/** Rows below a page's last line. */
const PIE = 20

/**
 * Lays out all lines first, as the buffer can only be made once the height is known, then paints
 * them.
 */
function pintar(pagina: readonly Renglon[], lengua: 'en' | 'es'): { datos: Uint8Array; h: number } {
  const lineas: { m: Mapa; y: number; r: Renglon }[] = []
  let h = 0
  for (const r of pagina) {
    const m = escribir(r[lengua], 1)
    // A line may fill the 320 pixels exactly; one more stops the build, so `x0` below is never
    // negative.
    if (m.w * r.zoom > ANCHO)
      throw new Error(`credits: "${r[lengua]}" is ${m.w * r.zoom - ANCHO} pixels too wide`)
    lineas.push({ m, y: h + r.aire, r })
    h += r.aire + m.h * r.zoom
  }
  h += PIE
  // Starts as zeros, so whatever no letter or shadow touches stays transparent.
  const rgba = new Uint8Array(ANCHO * h * 4)
  const punto = (x: number, y: number, c: Color) => {
    // Without this test a shadow left of column 0 would land at the end of the row above.
    if (x >= 0 && x < ANCHO && y >= 0 && y < h) rgba.set([...c, 255], (y * ANCHO + x) * 4)
  }
  // All shadows go down before any letter; otherwise a line's shadow could cover letters already
  // painted.
  for (const sombra of [true, false])
    for (const { m, y, r } of lineas) {
      const x0 = (ANCHO - m.w * r.zoom) >> 1
      for (let j = 0; j < m.h * r.zoom; j++)
        for (let i = 0; i < m.w * r.zoom; i++)
          if (en(m, Math.floor(i / r.zoom), Math.floor(j / r.zoom))) {
            // They stand before a bright sky.
            if (sombra)
              for (const [a, b] of [
                [1, 1],
                [0, 1],
                [1, 0],
                [-1, 0],
                [0, -1],
              ])
                punto(x0 + i + a, y + j + b, [26, 20, 34])
            else punto(x0 + i, y + j, r.color)
          }
    }
  return { datos: png(ANCHO, h, rgba), h }
}

export function escribirCreditos(p: Paquete): void {
  const credit = PAGINAS.map((pagina, i) => {
    const clave = `pagina_${i + 1}`
    const ruta = `demos/creditos/${clave}.png`
    // Only the English height is recorded, here and for `traducir`. The Spanish picture must
    // therefore come out equally high.
    const { datos, h } = pintar(pagina, 'en')
    p.escribir(ruta, datos)
    p.escribir(`idiomas/es/texturas/${clave}.png`, pintar(pagina, 'es').datos)
    traducir(p, clave, `${clave}.png`, ANCHO, h)
    return { png: ruta, h }
  })
  // Seconds become sixtieths: 3 is written as 180, 45 as 2700.
  p.json('demos/creditos/creditos.json', { archivos: { credit }, tiempos_rodillo: ENTRADAS.map(s => s * 60) })
}
