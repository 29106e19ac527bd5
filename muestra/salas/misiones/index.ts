// The catalogue of missions: its pages, its title, and the missions themselves.

import { escribirObjeto } from '../../mundo/objeto'
import type { Paquete } from '../../paquete'
import { numeroCancion } from '../../sonido/canciones'
import { caso } from '../caso'
import { SESIONES } from '../foto'
import { PELICULA, pelicula } from '../pelicula'
import { escribirRotulo } from '../rotulos'
import { soldadora } from '../soldadora'
import { caja, silencio } from './altillo'
import { barriles } from './barriles'
import { demostraciones } from './demostraciones'
import { minuto } from './minuto'
import { GRUPOS, type Grupo, type Mision } from './mision'
import { encabezado, flecha, LAMPARA, lampara, luz, raya, tablero } from './pizarra'
import { planta } from './planta'
import { rango } from './rango'
import { escribirMision } from './registro'

/** In the order in which the catalogue shows them. */
export const MISIONES: readonly Mision[] = [silencio, caja, rango, minuto, barriles, planta, soldadora, caso]

const CARPETA = 'vr/disco/'
/**
 * Missions and photo sessions give their limits in seconds and the catalogue holds ticks: 60
 * seconds become 1800.
 */
const TICKS = 30
const SUMA = 1

/** The lamp hangs before the middle of the board, and its light goes with it. */
const FOCO = { x: 150, px: 16, ticks: 170 } as const

/**
 * The keys of `imagenes` become the file names, and the layers and the list below name their
 * textures by those same words, so a key renamed here must be renamed there too. The heading
 * stands apart because it is written once for each language.
 */
function titulo(p: Paquete): void {
  const imagenes = { tablero: tablero(), luz: luz(), lampara: lampara(), flecha: flecha(), raya: raya() }
  for (const [n, l] of Object.entries(imagenes)) p.escribir(`${CARPETA}${n}.png`, l.png())
  escribirRotulo(
    p,
    { carpeta: CARPETA, familia: 'disco' },
    'encabezado',
    encabezado('MISSIONS'),
    encabezado('MISIONES'),
  )
  // Lamp and light share the 170 ticks, which keeps them in step; the light swings 1.7 times as
  // far, 27.2 against 16. Half of each width is taken off x 150, so the light begins at 25 and the
  // lamp at 127.
  const mece = [FOCO.px, FOCO.ticks]
  p.json(`${CARPETA}titulo.json`, {
    cancion: numeroCancion('salas', 'cajita'),
    pelicula: PELICULA.nombre,
    capas: [
      { tex: 'tablero' },
      { tex: 'encabezado', x: 40, y: 36 },
      { tex: 'luz', x: FOCO.x - imagenes.luz.w / 2, y: 6, modo: SUMA, mece: [FOCO.px * 1.7, FOCO.ticks] },
      { tex: 'lampara', x: FOCO.x - LAMPARA.w / 2, y: -14, mece, cuelga: true, delante: true },
    ],
    lista: { x: 56, y: 76, paso: 17, marca: 'flecha', raya: 'raya' },
  })
}

/**
 * A mission without `limite` is listed with 0. `menu` has an entry only for missions with `tras`,
 * so `caja` waits for `silencio` while `rango` and the sessions don't appear in it.
 */
function catalogo(p: Paquete): void {
  p.json(`${CARPETA}catalogo.json`, {
    paginas: (Object.keys(GRUPOS) as Grupo[]).map(clave => ({
      texto: GRUPOS[clave].pagina,
      grupos: [{ clave, texto: GRUPOS[clave].texto }],
    })),
    misiones: [
      ...MISIONES.map(({ clave, grupo, titulo, limite = 0, cuarto }) => ({
        ...{ clave, grupo, titulo, limite: limite * TICKS, texto: cuarto.dice.en },
        jugable: true,
      })),
      ...SESIONES.map(({ clave, titulo, tiempo }) => ({
        ...{ clave, titulo, limite: tiempo * TICKS },
        grupo: 'photo' satisfies Grupo,
        jugable: true,
      })),
    ],
    menu: Object.fromEntries(MISIONES.flatMap(m => (m.tras ? [[m.clave, m.tras]] : []))),
  })
}

export function misiones(p: Paquete): void {
  catalogo(p)
  titulo(p)
  pelicula(p)
  p.json(`${CARPETA}demos_titulo.json`, demostraciones())
  // What drops into a gap.
  escribirObjeto(p, 'sala_tablas', m => {
    // Planks 0.3 high with gaps of 0.04: the first goes from 0.02 to 0.32, the second from 0.36 to
    // 0.66.
    for (let y = 0; y < 1.7; y += 0.34)
      m.caja('tabla_lisa', -0.62, 0.62, y + 0.02, y + 0.32, -0.06, 0.06, { entera: true })
    // Two uprights begin at 0.06, just where the planks' thickness ends, so they touch without
    // overlapping.
    for (const x of [-0.5, 0.5]) m.caja('tabla_lisa', x - 0.06, x + 0.06, 0, 1.7, 0.06, 0.1)
  })
  // Each mission is written together with the one after it in the list, so reordering `MISIONES`
  // changes that too. The last one gets undefined.
  for (const [i, m] of MISIONES.entries()) escribirMision(p, m, MISIONES[i + 1])
}
