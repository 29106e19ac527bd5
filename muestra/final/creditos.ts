// The pages of the credits, in the game's own letters: English, and below it, softer, Spanish.
import { escribir } from '../escenas/rotulo'
import { en, type Mapa } from '../hud/mapa'
import type { Paquete } from '../paquete'
import { png } from '../png'

type Color = readonly [r: number, g: number, b: number]
interface Renglon {
  t: string
  zoom: number
  color: Color
  /** Rows before it. */
  aire: number
}

const ANCHO = 320
const TITULO: Color = [255, 226, 170]
const CLARO: Color = [244, 240, 228]
const SUAVE: Color = [186, 178, 196]

const renglon = (t: string, color = CLARO, aire = 3, zoom = 1): Renglon => ({ t, color, aire, zoom })
/** Who did what: the task, then the answer in both languages. */
const parte = (que: string, ing: string, esp: string): Renglon[] => [
  renglon(que, TITULO, 16),
  renglon(ing),
  renglon(esp, SUAVE),
]

const PAGINAS: readonly (readonly Renglon[])[] = [
  [
    renglon('SALITRE', TITULO, 24, 4),
    renglon('A night at the salt works', CLARO, 10),
    renglon('Una noche en las salinas', SUAVE),
  ],
  [
    ...parte(
      'LIGHT · LUZ',
      'One moon, and lamps that nobody switched off',
      'Una luna, y lámparas que nadie apagó',
    ),
    ...parte(
      'WATER · AGUA',
      'Played itself, and later a staircase',
      'Hizo de sí misma, y después de catarata',
    ),
    ...parte('PUMPS · BOMBAS', 'Three. The loud one sends its regards', 'Tres. La ruidosa manda saludos'),
    ...parte(
      'SOLDIERS · SOLDADOS',
      'Paid until dawn. All of them can swim now',
      'Pagados hasta el alba. Ya saben nadar',
    ),
  ],
  [
    ...parte(
      'SEEDS · SEMILLAS',
      'Eight hundred jars, each with its name again',
      'Ochocientos frascos, otra vez con su nombre',
    ),
    ...parte('THE CARDBOARD BOX · LA CAJA', 'Did its own stunts', 'Sin dobles de riesgo'),
    ...parte('GOATS · CABRAS', 'None came near number 421', 'Ninguna se acercó al 421'),
    ...parte('THEME · TEMA', 'Five notes, whole at last', 'Cinco notas, por fin enteras'),
  ],
  [
    renglon('For everybody who keeps old machines alive', CLARO, 30),
    renglon('Para quienes mantienen vivas las máquinas viejas', SUAVE),
    renglon('And for you, who walked all the way home', CLARO, 24),
    renglon('Y para ti, que caminaste hasta casa', SUAVE),
    renglon('Now open it up and see how it works', TITULO, 30),
    renglon('Ahora ábrelo, y mira cómo funciona', SUAVE),
  ],
]
/** Seconds at which the pages come: between them one sees the valley. */
const ENTRADAS = [3, 13, 28, 45]
/** Rows below a page's last line. */
const PIE = 20

function pintar(pagina: readonly Renglon[]): { datos: Uint8Array; h: number } {
  const lineas: { m: Mapa; y: number; r: Renglon }[] = []
  let h = 0
  for (const r of pagina) {
    const m = escribir(r.t, 1)
    if (m.w * r.zoom > ANCHO) throw new Error(`credits: "${r.t}" is ${m.w * r.zoom - ANCHO} pixels too wide`)
    lineas.push({ m, y: h + r.aire, r })
    h += r.aire + m.h * r.zoom
  }
  h += PIE
  const rgba = new Uint8Array(ANCHO * h * 4)
  const punto = (x: number, y: number, c: Color) => {
    if (x >= 0 && x < ANCHO && y >= 0 && y < h) rgba.set([...c, 255], (y * ANCHO + x) * 4)
  }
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
    const ruta = `demos/creditos/pagina_${i + 1}.png`
    const { datos, h } = pintar(pagina)
    p.escribir(ruta, datos)
    return { png: ruta, h }
  })
  p.json('demos/creditos/creditos.json', { archivos: { credit }, tiempos_rodillo: ENTRADAS.map(s => s * 60) })
}
