// The look of every surface of the game: few colours, small textures, one entry each. Three lights
// colour the world later, so the paint itself stays pale and a little dirty.
import { ARCHIVO } from './archivo'
import { GRANERO } from './granero'
import { anchoTexto, LADO_SENAL, letra, type Senal, senal } from './letras'
import { type Color, type Pincel, type Receta, rampa, type Texel } from './pintar'
import { PLANTAS } from './plantas'
import { SALAS } from './salas'
import { VALLE } from './valle'
import { VIVOS } from './vivos'

const SAL: Color[] = [
  [128, 128, 138],
  [164, 163, 170],
  [192, 191, 194],
  [216, 214, 212],
  [238, 236, 230],
]
const HORMIGON = rampa([66, 66, 70], [156, 152, 144], 6)
const HUMEDO = rampa([36, 42, 46], [108, 114, 112], 6)
const TIERRA = rampa([54, 45, 40], [132, 112, 90], 6)
const CHAPA = rampa([52, 60, 68], [152, 162, 168], 6)
const OXIDO = rampa([50, 26, 18], [172, 96, 52], 6)
const MADERA = rampa([48, 38, 32], [148, 122, 92], 6)
const LADRILLO = rampa([66, 46, 42], [160, 118, 98], 6)
const NEGRO = rampa([12, 13, 16], [62, 64, 70])
const VERDE = rampa([24, 50, 46], [108, 150, 132], 6)
const ROJO = rampa([70, 18, 16], [196, 66, 46])
const AZUL = rampa([26, 40, 62], [104, 134, 164], 6)
const CREMA = rampa([104, 98, 84], [206, 198, 172], 6)
const AMARILLO = rampa([138, 94, 16], [242, 196, 60])
const BLANCO = rampa([150, 150, 146], [244, 242, 232])

/**
 * Whether `v` falls in the first `ancho` texels of a step. The double modulo is for negative
 * input: `hormigon` passes x - 1, and at x = 0 with a step of 64 that becomes 63, not -1, which
 * would count as a seam.
 */
const cada = (v: number, paso: number, ancho = 1) => ((v % paso) + paso) % paso < ancho

/** Concrete with stains, pores and the seams of its formwork. */
const hormigon = (x: number, y: number, p: Pincel, junta: number): number => {
  // Results may leave 0..1 here and in the other painters, since pintarTextura clamps the level
  // before it looks up a colour.
  const n = 0.22 + 0.56 * p.mancha(x, y, 24) + 0.16 * (p.grano(x, y) - 0.5)
  // The dark seam is tested before the light edge beside it, so where the two cross the seam runs
  // on unbroken.
  if (cada(x, junta) || cada(y, junta)) return n - 0.35
  if (cada(x - 1, junta) || cada(y - 1, junta)) return n + 0.1
  return p.grano(x, y, 3) > 0.988 ? n - 0.4 : n
}

/** Bricks in courses: 1 at the light upper edge of a brick, 0 in the joint. */
const hilada = (
  x: number,
  y: number,
  w: number,
  h: number,
): { junta: boolean; canto: number; cual: number } => {
  // Odd courses move by half a brick. With bricks of 16 × 8, x = 10 and y = 9 give course 1, `u` =
  // 18, `i` = 2, `j` = 1 and `cual` = 1 + 7 = 8.
  const fila = Math.floor(y / h)
  const u = x + (fila % 2 ? w / 2 : 0)
  const [i, j] = [((u % w) + w) % w, y % h]
  // The joint is the first column and the last row of a brick. `canto` is an offset to add to the
  // level: +0.16 on the top row, -0.14 on the row above the joint. `cual` is only a key for
  // `grano`, so that one brick keeps one tone.
  return {
    junta: i < 1 || j >= h - 1,
    canto: j === 0 ? 0.16 : j === h - 2 ? -0.14 : 0,
    cual: Math.floor(u / w) + fila * 7,
  }
}

/** A painted steel panel: edges, rivets and rust that runs down from them. */
const placa = (
  x: number,
  y: number,
  p: Pincel,
  lado: number,
  pintura: number,
  oxido: number,
  desgaste = 0.62,
): Texel => {
  // `pintura` and `oxido` are positions in the recipe's `rampas`, not levels. The tests go from
  // the outside in: seam, lit edge, rivets, then the surface.
  const [i, j] = [x % lado, y % lado]
  const n = 0.42 + 0.3 * p.mancha(x, y, 20) + 0.08 * (p.grano(x, y) - 0.5)
  if (i === 0 || j === lado - 1) return [pintura, 0.02]
  if (i === 1 || j === 0) return [pintura, n + 0.28]
  const remache = (i === 3 || i === lado - 3) && j % 8 === 4
  if (remache) return [pintura, 0.95]
  // One texel of rust directly under each rivet.
  if ((i === 3 || i === lado - 3) && j % 8 === 5) return [oxido, 0.2]
  // The first term depends on the column alone, which draws the rust out into vertical runs, and
  // the second breaks them up. A higher `desgaste` leaves less rust: acero_crema asks for 0.7
  // where the default is 0.62.
  const corre = p.ruido(x, 0, 3) * 0.5 + p.mancha(x, y, 14, 5) * 0.62
  return corre > desgaste ? [oxido, n * 0.9] : [pintura, n]
}

/**
 * Makes the painter of a door 64 × 128 texels in size. Only the paint's ramp is a parameter; ramps
 * 1, 2 and 3 are fixed as dark, yellow and metal, so every door recipe must list them in that
 * order.
 */
const puerta =
  (pintura: number): Receta['pintar'] =>
  (x, y, p): Texel => {
    // The metal frame has no lower bar, because the door reaches the floor.
    if (x < 3 || x > 60 || y < 3) return [3, x === 2 || x === 61 ? 0.7 : 0.4]
    const n = 0.45 + 0.25 * p.mancha(x, y, 24)
    // Warning stripes across the last 13 rows, 8 texels of yellow and 8 of dark along each row.
    if (y > 114) return (x + y) % 16 < 8 ? [2, 0.5 + n * 0.3] : [1, 0.25]
    // A window with wire, a handle, two pressed panels.
    if (x > 16 && x < 40 && y > 18 && y < 44)
      return x === 17 || y === 19
        ? [1, 0]
        : (x + y) % 8 === 0 || (x - y + 64) % 8 === 0
          ? [1, 0.75]
          : [1, 0.3]
    if (x > 49 && x < 55 && y > 62 && y < 80) return [3, y < 64 ? 1 : x === 50 ? 0.9 : 0.45]
    const panel = x > 9 && x < 46 && y > 54 && y < 106
    // A shadow on the left and top edges and light on the right and bottom ones press the panel
    // inwards. The shadow is tested first and wins at the corners they share.
    if (panel && (x === 10 || y === 55)) return [pintura, 0.06]
    if (panel && (x === 45 || y === 105)) return [pintura, 0.85]
    return [pintura, p.mancha(x, y, 10, 6) > 0.74 ? 0.15 : n]
  }

/** A lamp's glass: bright in the middle, with a dark rim. */
const vidrioFoco = (x: number, y: number, lado: number): number => {
  // Distance from the middle as a share of the radius. The half texel centres the disc between the
  // two middle columns: with side 16, x = 7 and x = 8 lie equally far out. The level falls from
  // about 1 to 0.46 and then drops to 0 at the rim.
  const d = Math.hypot(x - lado / 2 + 0.5, y - lado / 2 + 0.5) / (lado / 2)
  return d > 0.95 ? 0 : 1 - d * d * 0.6
}

/**
 * Makes the painter of a lettered board. `fondo` and `tinta` are ramp numbers. When `filas` is
 * given, `texto` plays no part, which is why cartel_salobre can pass an empty one.
 */
const cartel =
  (texto: string, zoom: number, fondo: number, tinta: number, filas: string[] = [texto]): Receta['pintar'] =>
  (x, y, p): Texel => {
    const lado = p.ancho
    if (x < 1 || y < 1 || x > lado - 2 || y > p.alto - 2) return [tinta, 0.2]
    // A line takes 6 texels times the zoom, 5 of letter and 1 of gap, and the last gap is taken
    // off. Two lines at zoom 2 make 22, so on a board 32 high they start at rows 5 and 17.
    const alto = filas.length * 6 * zoom - zoom
    const dentro = filas.some((f, i) =>
      letra(
        x,
        y,
        f,
        Math.round((lado - anchoTexto(f, zoom)) / 2),
        Math.round((p.alto - alto) / 2) + i * 6 * zoom,
        zoom,
      ),
    )
    // Worn, but nobody has to guess a letter.
    const gastado = p.mancha(x, y, 5) > 0.8
    // Wear only dims the ink from 0.9 to 0.6; it doesn't swap it for the background, and so the
    // letters keep their shape.
    return dentro ? [tinta, gastado ? 0.6 : 0.9] : [fondo, 0.55 + 0.3 * (p.mancha(x, y, 16, 3) - 0.5)]
  }

/** A sign on which one's life may depend: a picture says it, and beside it stands the valley's word. */
const aviso =
  (texto: string, que: Senal, fondo: number, tinta: number): Receta['pintar'] =>
  (x, y, p): Texel => {
    const { ancho, alto } = p
    if (x < 1 || y < 1 || x > ancho - 2 || y > alto - 2) return [tinta, 0.2]
    // On a board 16 high this gives 3, so the picture fills rows 3 to 13.
    const y0 = Math.round((alto - LADO_SENAL) / 2)
    // On long boards at both ends.
    const doble = ancho > 40
    // A short board keeps 13 columns for the picture and centres the word in what is left: PASE is
    // 15 wide, so on 32 texels it starts at 13 + 2 = 15. A long board centres the word on its
    // whole width; TENSION starts at 19 and ends at 45, before the second picture at 50.
    const izq = doble ? 0 : LADO_SENAL + 2
    const x0 = izq + Math.round((ancho - izq - anchoTexto(texto)) / 2)
    const dentro =
      letra(x, y, texto, x0, Math.round((alto - 5) / 2)) ||
      senal(x, y, que, 3, y0) ||
      (doble && senal(x, y, que, ancho - LADO_SENAL - 3, y0))
    return dentro ? [tinta, 0.9] : [fondo, 0.55 + 0.3 * (p.mancha(x, y, 16, 3) - 0.5)]
  }

const NOCHE = rampa([8, 12, 26], [52, 62, 92], 9)
/** Hills on the horizon; all panels of the sky meet at the same height. */
const lomas = (x: number, p: Pincel, capa: number) =>
  12 + Math.sin((Math.PI * x) / 128) * (p.ruido(x, 0, 40, capa) * 22 + p.ruido(x, 0, 12, capa + 1) * 5)

/**
 * Makes the painter of a sky panel with hills at its foot. `extra` may draw something in front: it
 * gets the height above the lower edge instead of the row, and null or undefined leaves the texel
 * to the sky.
 */
const cieloBajo =
  (extra?: (x: number, y: number) => Texel): Receta['pintar'] =>
  (x, y, p) => {
    // Counts upwards from the last row, so this painter needs a texture 128 high.
    const alto = 127 - y
    // Asked first, so that what it draws covers hills and stars alike.
    const algo = extra?.(x, alto)
    if (algo !== undefined && algo !== null) return algo
    // The near, darker hills must come before the far ones, which would otherwise cover them.
    if (alto < lomas(x, p, 9) * 0.6) return [1, 0.1]
    if (alto < lomas(x, p, 2)) return [1, 0.55]
    // The hills reach at most 12 + 22 + 5 = 39, so stars start above any ridge. Swapping x and y
    // in `grano` gives a second number, here for the brightness.
    if (alto > 40 && p.grano(x, y) > 0.9982) return [2, 0.4 + 0.6 * p.grano(y, x)]
    // Brightest behind the hills and down to 0.33 from height 120 upwards, the level that
    // cielo_alto and cielo_luna have in their last row.
    return 0.95 - Math.min(1, alto / 120) * 0.62
  }

/**
 * Gathers all recipes in one table. In a spread a later key replaces an equal earlier one without
 * a word, so names must differ between the imported groups as well. The key is more than a label:
 * pintarTextura derives the noise seed and the pack id from it, and a new name can change both the
 * pattern and the id. `satisfies` keeps the exact keys, from which NombreTextura is built.
 */
export const RECETAS = {
  ...ARCHIVO,
  ...PLANTAS,
  ...VIVOS,
  ...VALLE,
  ...SALAS,
  ...GRANERO,
  // --- ground
  sal: {
    lado: 128,
    metros: 4,
    rampas: [SAL],
    pintar: (x, y, p) => {
      const { borde, celda } = p.celdas(x, y, 21)
      const n = 0.42 + 0.4 * p.mancha(x, y, 22) + 0.22 * (celda - 0.5) + 0.1 * (p.grano(x, y) - 0.5)
      // Each cell border is a light ridge with a dark ring round it; the narrower test has to come
      // first.
      return borde < 1 ? n + 0.3 : borde < 2.2 ? n - 0.28 : n
    },
  },
  sal_suelta: {
    lado: 64,
    rampas: [SAL],
    pintar: (x, y, p) => {
      // Small slides down the slope.
      const n = p.mancha(x, y * 0.5, 14)
      // Dividing y by 4 stretches this noise downwards into long, slightly darker tracks.
      return 0.42 + 0.6 * n + 0.22 * (p.grano(x, y) - 0.5) - (p.ruido(x, y / 4, 5, 4) > 0.72 ? 0.2 : 0)
    },
  },
  sal_gris: {
    lado: 128,
    metros: 4,
    rampas: [SAL, rampa([92, 82, 76], [146, 134, 124], 4)],
    pintar: (x, y, p) => {
      const n = p.mancha(x, y, 26)
      const { borde } = p.celdas(x, y, 26)
      // The threshold itself wanders between 0.4 and 0.5, so the bare ground doesn't follow one
      // contour of the noise. Cracks are drawn on the salt alone, in the line below.
      if (n < 0.4 + 0.1 * p.ruido(x, y, 64, 7)) return [1, 0.2 + n * 1.4 + 0.2 * (p.grano(x, y) - 0.5)]
      return n * 0.72 + 0.12 * (p.grano(x, y) - 0.5) - (borde < 0.9 ? 0.2 : 0)
    },
  },
  salmuera: {
    rampas: [rampa([30, 34, 40], [116, 118, 122], 6), SAL],
    pintar: (x, y, p) => {
      const { borde } = p.celdas(x, y, 12)
      const n = 0.2 + 0.5 * p.mancha(x, y, 16)
      // The second noise interrupts the salt along the cell borders, leaving pieces of crust
      // instead of a closed net.
      return borde < 0.8 && p.ruido(x, y, 12, 3) > 0.45 ? [1, 0.1 + n * 0.4] : n
    },
  },
  tierra: {
    rampas: [TIERRA, SAL],
    pintar: (x, y, p) => {
      const n = p.mancha(x, y, 16)
      // Within the lighter spots about half of the texels turn to salt, which reads as a
      // sprinkling and not as a patch.
      return n > 0.64 && p.grano(x, y) > 0.5 ? [1, 0.25] : 0.1 + n * 0.8 + 0.2 * (p.grano(x, y, 1) - 0.5)
    },
  },
  ripio: {
    rampas: [rampa([56, 54, 54], [154, 148, 140], 6)],
    pintar: (x, y, p) => {
      const { borde, celda } = p.celdas(x, y, 5)
      // Dark gaps, one tone per stone from its cell number, and a lighter middle where the border
      // is more than 1.6 texels away.
      return borde < 0.7 ? 0.08 : 0.3 + 0.5 * celda + (borde > 1.6 ? 0.16 : 0)
    },
  },
  tablones: {
    lado: 64,
    rampas: [MADERA],
    pintar: (x, y, p) => {
      const tabla = Math.floor(y / 8)
      if (y % 8 === 0) return 0.02
      // The offset by `tabla` gives neighbouring boards different grain, and y * 6 flattens that
      // grain along the board.
      const n = 0.34 + 0.35 * p.ruido(x + tabla * 13, y * 6, 10) + 0.2 * (p.grano(0, tabla) - 0.5)
      // Two nail heads per board, at columns 5 and 27 on odd boards and 37 and 59 on even ones.
      if ((x === (tabla % 2 ? 5 : 37) || x === (tabla % 2 ? 27 : 59)) && y % 8 === 4) return 0
      return y % 8 === 1 ? n + 0.18 : n
    },
  },
  // --- walls and floors of buildings
  hormigon: { rampas: [HORMIGON], pintar: (x, y, p) => hormigon(x, y, p, 64) },
  losas: { rampas: [HORMIGON], pintar: (x, y, p) => hormigon(x, y, p, 32) },
  mojado: {
    rampas: [HUMEDO],
    pintar: (x, y, p) => {
      const n = hormigon(x, y, p, 64)
      // Wet patches lose half their contrast and get lighter: 0.2 becomes 0.52, while 0.8 only
      // becomes 0.82.
      return p.mancha(x, y, 20, 8) > 0.56 ? n * 0.5 + 0.42 : n
    },
  },
  hormigon_marea: {
    rampas: [HORMIGON, HUMEDO, SAL],
    pintar: (x, y, p) => {
      // Dark and wet below, with a line of salt where the water stood.
      const orilla = 24 + 5 * p.ruido(x, 0, 12)
      // The salt line is tested before the split, so it lies over both sides. Rows grow downwards,
      // hence `y > orilla` is the wet part.
      if (Math.abs(y - orilla) < 1.4) return [2, 0.3 + 0.5 * p.grano(x, y)]
      return [y > orilla ? 1 : 0, hormigon(x, y, p, 64)]
    },
  },
  ladrillo: {
    lado: 128,
    rampas: [LADRILLO, HORMIGON],
    pintar: (x, y, p) => {
      const h = hilada(x, y, 16, 8)
      if (h.junta) return [1, 0.2 + 0.25 * p.grano(x, y)]
      // The tone hangs on the brick's own number, so it changes from brick to brick and not inside
      // one; the broad stain runs across the joints' grid.
      const n = 0.3 + 0.42 * p.grano(h.cual, 1) + 0.35 * (p.mancha(x, y, 44) - 0.5) + h.canto
      // About one brick in twenty-five is painted from the concrete ramp, like a repair.
      return p.grano(h.cual, 9) > 0.96 ? [1, n * 0.8] : n
    },
  },
  vidriado: {
    lado: 128,
    rampas: [VERDE, CREMA],
    pintar: (x, y, p) => {
      const h = hilada(x, y, 16, 8)
      if (h.junta) return [1, 0.08]
      // Repeats the half-brick shift of `hilada`, so that the glint sits at the left of each
      // brick. If the brick size passed above changes, these numbers must follow.
      const brillo = (x + (Math.floor(y / 8) % 2) * 8) % 16 < 6 && y % 8 === 1 ? 0.34 : 0
      if (p.grano(h.cual, 5) > 0.985) return [1, 0.4]
      return 0.3 + 0.2 * p.grano(h.cual, 2) + brillo + h.canto - (p.mancha(x, y, 30) > 0.66 ? 0.2 : 0)
    },
  },
  vidriado_borde: {
    lado: 64,
    alto: 16,
    rampas: [CREMA, VERDE, NEGRO],
    // Bands from top to bottom: two dark rows, cream down to row 12 with its three lightest rows
    // first, then three rows of green.
    pintar: (x, y) =>
      y < 2
        ? [2, 0.3]
        : y > 12
          ? [1, y === 15 ? 0.1 : 0.7]
          : x % 16 === 0
            ? [0, 0.1]
            : [0, y < 5 ? 0.95 : 0.7],
  },
  revoque: {
    lado: 128,
    metros: 4,
    rampas: [CREMA, LADRILLO],
    pintar: (x, y, p) => {
      const n = 0.4 + 0.45 * p.mancha(x, y, 40) + 0.08 * (p.grano(x, y) - 0.5)
      const caido = p.mancha(x, y, 24, 6)
      if (caido > 0.74) return [1, hilada(x, y, 16, 8).junta ? 0.1 : 0.4]
      // The narrow band from 0.725 to 0.74 round each bare patch is dark: the broken edge of the
      // plaster. At 0.73 the level is 0.1, at 0.75 the bricks show.
      return caido > 0.725 ? 0.1 : n
    },
  },
  baldosa: {
    rampas: [CREMA, VERDE],
    pintar: (x, y, p) => {
      if (x % 16 === 0 || y % 16 === 0) return [1, 0.02]
      // Column and row of the tile are added, and an even sum is cream: that gives a chequerboard.
      const clara = (Math.floor(x / 16) + Math.floor(y / 16)) % 2 === 0
      const n = 0.3 + 0.4 * p.mancha(x, y, 20) + (x % 16 === 1 || y % 16 === 1 ? 0.12 : 0)
      return [clara ? 0 : 1, clara ? n : n * 0.8]
    },
  },
  piso_metal: {
    lado: 64,
    rampas: [CHAPA, OXIDO],
    pintar: (x, y, p) => {
      if (x === 0 || y === 0) return 0.02
      const n = 0.24 + 0.22 * p.mancha(x, y, 26)
      // Raised lozenges, turned every other one.
      const [i, j] = [x % 4, y % 4]
      // Odd cells take one diagonal and even cells the other. At x = 5, y = 1 the cell is odd and
      // i = j = 1, so the texel is raised. The next line trims each stroke to its two middle
      // texels.
      const rombo = (Math.floor(x / 4) + Math.floor(y / 4)) % 2 ? i === j : i + j === 3
      if (rombo && i > 0 && i < 3) return n + 0.34
      return p.mancha(x, y, 22, 4) > 0.7 ? [1, n * 0.8] : n
    },
  },
  // --- sheet and steel
  chapa: {
    rampas: [CHAPA, OXIDO],
    pintar: (x, y, p) => {
      // One corrugation is eight texels wide, lit off centre. `x & 7` stays within the eight
      // entries, and the width of 64 holds whole waves, so the sheet joins up with itself.
      const onda = [0.12, 0.3, 0.6, 0.88, 0.76, 0.56, 0.34, 0.18][x & 7]!
      const corre = p.mancha(x, y / 2, 20) * 0.75 + 0.25 * p.ruido(x, 0, 4)
      // The two top rows are darkened before rust is considered, like the shadow where another
      // sheet overlaps.
      if (y === 0 || y === 1) return onda * 0.4
      return corre > 0.62 ? [1, onda * 0.8 + 0.1] : onda
    },
  },
  chapa_roja: {
    rampas: [OXIDO, LADRILLO],
    pintar: (x, y, p) => {
      const onda = [0.1, 0.3, 0.6, 0.85, 0.74, 0.54, 0.32, 0.16][x & 7]!
      // More than a change of colour is avoided here: the level stays that of the wave, so patches
      // of the second ramp keep the corrugation.
      return p.mancha(x, y, 24) > 0.52 ? [1, onda] : onda
    },
  },
  acero_verde: { rampas: [VERDE, OXIDO], pintar: (x, y, p) => placa(x, y, p, 32, 0, 1) },
  acero_azul: { rampas: [AZUL, OXIDO], pintar: (x, y, p) => placa(x, y, p, 64, 0, 1, 0.68) },
  acero_crema: { rampas: [CREMA, OXIDO], pintar: (x, y, p) => placa(x, y, p, 32, 0, 1, 0.7) },
  oxido: {
    rampas: [OXIDO],
    pintar: (x, y, p) => 0.15 + 0.75 * p.mancha(x, y, 16) + 0.1 * (p.grano(x, y) - 0.5),
  },
  cano: {
    lado: 32,
    metros: 1,
    rampas: [CREMA, OXIDO],
    pintar: (x, y, p) => {
      // Two rust-coloured columns at the left, the first darker, form the pipe's seam and run its
      // full length.
      if (x < 2) return [1, x === 0 ? 0.1 : 0.5]
      return p.mancha(x, y, 10) > 0.64 ? [1, 0.4 + 0.3 * p.grano(x, y)] : 0.45 + 0.3 * p.mancha(x, y, 16, 3)
    },
  },
  cano_verde: {
    lado: 32,
    metros: 1,
    rampas: [VERDE, OXIDO],
    pintar: (x, y, p) => {
      if (x < 2) return [1, x === 0 ? 0.1 : 0.6]
      // Stains have one flat level here, where `cano` varies it texel by texel.
      return p.mancha(x, y, 8) > 0.68 ? [1, 0.4] : 0.5 + 0.3 * p.mancha(x, y, 16, 3)
    },
  },
  rejilla: {
    lado: 32,
    metros: 1,
    transparencia: 'recorte',
    rampas: [CHAPA],
    pintar: (x, y) => (y % 4 === 0 ? 0.75 : x % 16 < 2 ? 0.45 : y % 4 === 1 && x % 2 ? null : null),
  },
  alambrado: {
    lado: 32,
    metros: 1,
    transparencia: 'recorte',
    rampas: [rampa([92, 100, 104], [190, 196, 196])],
    // Two sets of diagonals, 8 texels apart, cross into diamonds. Adding 32 keeps the difference
    // positive, and as a multiple of 8 it doesn't move the wires.
    pintar: (x, y) => ((x + y) % 8 === 0 || (x - y + 32) % 8 === 0 ? 0.3 + ((x >> 1) % 2) * 0.4 : null),
  },
  baranda: {
    lado: 64,
    alto: 32,
    transparencia: 'recorte',
    rampas: [AMARILLO, OXIDO],
    pintar: (x, y, p) => {
      // Two rails, rows 0 to 2 and 15 to 16, and a post at the left edge only: the next repetition
      // supplies the post on the right.
      const hierro = y < 3 || (y > 14 && y < 17) || x < 3
      if (!hierro) return null
      const n = y === 0 || y === 15 || x === 0 ? 0.95 : 0.45
      return p.mancha(x, y, 9) > 0.66 ? [1, n] : n * 0.8
    },
  },
  franja: {
    lado: 32,
    metros: 1,
    rampas: [AMARILLO, NEGRO],
    pintar: (x, y, p) => {
      // One negative number serves both colours. Worn yellow sinks from 0.75 to 0.35, and worn
      // black rises from 0.4 to 0.6, since it is subtracted there.
      const gasto = p.mancha(x, y, 8) > 0.66 ? -0.4 : 0
      return (x + y) % 16 < 8 ? 0.75 + gasto : [1, 0.4 - gasto * 0.5]
    },
  },
  // --- things
  cajon: {
    lado: 32,
    metros: 1,
    rampas: [MADERA],
    pintar: (x, y, p) => {
      const marco = x < 4 || x > 27 || y < 4 || y > 27
      const n = 0.4 + 0.3 * p.ruido(x, y * 4, 8) + 0.12 * (p.grano(x, y) - 0.5)
      // The groove inside the frame is drawn before the brace, which therefore stops short of it.
      if (x === 4 || x === 27 || y === 4 || y === 27) return 0.04
      if (marco) return x === 0 || y === 0 ? n + 0.4 : n + 0.22
      // A diagonal brace three texels wide, with a dark line on either side from the next test.
      if (Math.abs(x - y) < 2) return n + 0.2
      if (Math.abs(x - y) === 2) return 0.06
      return cada(y, 6) ? 0.1 : n - 0.05
    },
  },
  cajon_verde: {
    lado: 32,
    metros: 1,
    rampas: [VERDE, BLANCO],
    pintar: (x, y, p) => {
      if (x < 2 || x > 29 || y < 2 || y > 29) return x === 0 || y === 0 ? 0.9 : 0.2
      // Tested before the grooves, because the top row of the digits falls on the groove at row
      // 20.
      if (letra(x, y, 'CS', 12, 13, 1) || letra(x, y, '14', 12, 20, 1)) return [1, 0.7]
      return y % 10 === 0 ? 0.1 : 0.42 + 0.2 * p.mancha(x, y, 10)
    },
  },
  barril: {
    lado: 32,
    metros: 1,
    rampas: [AZUL, OXIDO],
    pintar: (x, y, p) => {
      const aro = y < 2 || y > 29 || y === 10 || y === 20
      // A shadow under each middle hoop, drawn ahead of the rust so that it stays whole.
      if (y === 11 || y === 21) return 0.05
      const n = 0.4 + 0.2 * p.mancha(x, y, 10)
      return p.mancha(x, y, 8, 4) > 0.68 ? [1, n] : aro ? n + 0.35 : n
    },
  },
  bolsa: {
    lado: 32,
    metros: 1,
    rampas: [CREMA, VERDE],
    pintar: (x, y, p) => {
      const costura = y < 3 || y > 28
      // The alternating 0.05 is the weave of the cloth.
      const n = 0.5 + 0.35 * p.mancha(x, y, 12) + ((x + y) % 2 ? 0.05 : -0.05)
      return letra(x, y, 'SAL', 10, 13, 1) ? [1, 0.4] : costura ? n - 0.25 : n
    },
  },
  puerta: { lado: 64, alto: 128, rampas: [VERDE, NEGRO, AMARILLO, CHAPA], pintar: puerta(0) },
  puerta_roja: { lado: 64, alto: 128, rampas: [ROJO, NEGRO, AMARILLO, CHAPA], pintar: puerta(0) },
  puerta_azul: { lado: 64, alto: 128, rampas: [AZUL, NEGRO, AMARILLO, CHAPA], pintar: puerta(0) },
  persiana: {
    lado: 32,
    metros: 1,
    rampas: [CHAPA, OXIDO],
    pintar: (x, y, p) => {
      // Each slat takes four rows, from its lit upper edge to the gap beneath.
      const n = [0.9, 0.62, 0.4, 0.06][y % 4]!
      return p.mancha(x, y, 14) > 0.64 ? [1, n * 0.8] : n
    },
  },
  armario: {
    lado: 32,
    alto: 64,
    metros: 0.5,
    rampas: [VERDE, NEGRO],
    pintar: (x, y, p) => {
      if (x < 1 || y < 1 || x > 30 || y > 62) return [1, 0.1]
      if (x === 1 || y === 1) return 0.95
      // Two groups of ventilation slots: `y % 2` cuts odd rows only, 9 to 15 above and 49 to 53
      // below.
      if (x > 9 && x < 22 && ((y > 7 && y < 16) || (y > 48 && y < 55)) && y % 2) return [1, 0]
      if (x > 24 && x < 28 && y > 28 && y < 35) return [1, y === 29 ? 1 : 0.6]
      return 0.5 + 0.22 * p.mancha(x, y, 16)
    },
  },
  tablero: {
    lado: 64,
    metros: 1,
    rampas: [CREMA, NEGRO, ROJO, VERDE, AMARILLO],
    pintar: (x, y, p): Texel => {
      if (x < 2 || y < 2 || x > 61 || y > 61) return [1, 0.5]
      // Two rows of dials, a row of switches, a plate.
      if (y < 40) {
        // Dials repeat every 20 texels, so their centres lie at columns 10, 30 and 50 and rows 10
        // and 30. `i` and `j` count from the centre.
        const [i, j] = [(x % 20) - 10, (y % 20) - 10]
        const d = Math.hypot(i, j)
        // The needle is a line through the centre, drawn upwards from it. Five texels up it stands
        // about 2 to the left on the middle dial and 4 to the right on the outer ones.
        if (d < 7)
          return Math.abs(i - j * (Math.floor(x / 20) % 2 ? 0.4 : -0.8)) < 1 && j < 1 ? [2, 0.6] : [0, 0.95]
        if (d < 8.4) return [1, 0.2]
      } else if (y < 54) {
        // Six switches, one per 10 columns, each with its ramp from the table. Columns 60 and 61
        // would ask for a seventh entry, but `i` is 0 or 1 there and fails the test.
        const i = x % 10
        if (i > 2 && i < 8 && y > 43 && y < 51)
          return [[2, 3, 4, 3, 1, 2][Math.floor(x / 10)]!, y < 47 ? 0.85 : 0.3]
      }
      return [0, 0.3 + 0.2 * p.mancha(x, y, 18)]
    },
  },
  maquina: {
    lado: 64,
    rampas: [VERDE, NEGRO, OXIDO],
    pintar: (x, y, p): Texel => {
      const [i, j] = [x % 32, y]
      if (i === 0 || j === 0) return 0.02
      if (i === 1 || j === 1) return 0.85
      // Louvres in groups of four rows: a dark slot, a lit edge and two rows of shade.
      if (i > 5 && i < 27 && j > 12 && j < 40) return j % 4 === 0 ? [1, 0] : j % 4 === 1 ? 0.8 : 0.35
      const n = 0.4 + 0.25 * p.mancha(x, y, 16)
      // Rust is allowed only below row 48, near the floor.
      return j > 48 && p.mancha(x, y, 10, 4) > 0.5 ? [2, n] : n
    },
  },
  ventana: {
    lado: 32,
    metros: 1,
    rampas: [rampa([26, 34, 46], [92, 116, 140]), NEGRO],
    // Bars every 16 texels, and on the glass a slanted glint: each row down moves it half a texel
    // to the left.
    pintar: (x, y) => (x % 16 < 2 || y % 16 < 2 ? [1, 0.7] : (x * 2 + y) % 32 < 6 ? 0.9 : 0.3),
  },
  ventana_luz: {
    lado: 32,
    metros: 1,
    brillo: 1.25,
    rampas: [rampa([206, 134, 52], [255, 224, 150]), NEGRO],
    pintar: (x, y, p) => (x % 16 < 2 || y % 16 < 2 ? [1, 0.5] : 0.4 + 0.5 * p.mancha(x, y, 16)),
  },
  // --- lamps: they shine by themselves
  foco_sodio: {
    lado: 16,
    brillo: 1.7,
    rampas: [rampa([190, 96, 24], [255, 226, 150])],
    pintar: (x, y) => vidrioFoco(x, y, 16),
  },
  foco_frio: {
    lado: 16,
    brillo: 1.7,
    rampas: [rampa([120, 140, 170], [240, 248, 255])],
    pintar: (x, y) => vidrioFoco(x, y, 16),
  },
  foco_verde: {
    lado: 16,
    brillo: 1.6,
    rampas: [rampa([16, 110, 56], [150, 255, 180])],
    pintar: (x, y) => vidrioFoco(x, y, 16),
  },
  foco_rojo: {
    lado: 16,
    brillo: 1.6,
    rampas: [rampa([130, 16, 12], [255, 130, 96])],
    pintar: (x, y) => vidrioFoco(x, y, 16),
  },
  haz: {
    lado: 32,
    brillo: 1,
    transparencia: 't1',
    rampas: [rampa([0, 0, 0], [42, 26, 12], 8)],
    // Squaring the sine softens the sides of the beam. It is full in the first row and reaches 0
    // in row 31; that base doesn't go below 0, so the fractional power stays defined.
    pintar: (x, y) => Math.sin((Math.PI * (x + 0.5)) / 32) ** 2 * ((31 - y) / 31) ** 1.6,
  },
  haz_frio: {
    lado: 32,
    brillo: 1,
    transparencia: 't1',
    rampas: [rampa([0, 0, 0], [30, 36, 46], 8)],
    // The smaller exponent lets this beam reach further: halfway down it keeps about 0.38 of its
    // strength, against 0.33 in `haz`.
    pintar: (x, y) => Math.sin((Math.PI * (x + 0.5)) / 32) ** 2 * ((31 - y) / 31) ** 1.4,
  },
  /** Steam over something that glows. */
  vapor: {
    lado: 64,
    brillo: 1,
    transparencia: 't1',
    rampas: [rampa([0, 0, 0], [216, 150, 120], 12)],
    // The last factor runs from below 0 to above 1, so thin spots vanish and dense ones saturate
    // once the level is clamped. The steam is gone in the last row.
    pintar: (x, y, p) =>
      Math.sin((Math.PI * (x + 0.5)) / 64) ** 2 * ((63 - y) / 63) * (1.5 * p.mancha(x, y, 22) - 0.15),
  },
  rayos: {
    lado: 64,
    brillo: 1,
    transparencia: 't1',
    rampas: [rampa([0, 0, 0], [150, 200, 255], 8)],
    pintar: (x, y, p) => {
      // Noise crosses 0.5 along winding lines, and only values within 0.1 of it light up. A value
      // of 0.53 gives `v` = 0.3 and adds 0.63 to the level; `w` adds finer, fainter threads.
      const v = Math.abs(p.ruido(x, y, 16) - 0.5) * 10
      const w = Math.abs(p.ruido(x, y, 9, 3) - 0.5) * 12
      return Math.max(0, 1 - v) * 0.9 + Math.max(0, 1 - w) * 0.4 + 0.06
    },
  },
  // --- signs
  cartel_salobre: {
    lado: 64,
    alto: 32,
    rampas: [VERDE, BLANCO],
    pintar: cartel('', 2, 0, 1, ['SALOBRE', 'CIA']),
  },
  cartel_bombas: { lado: 64, alto: 16, rampas: [NEGRO, AMARILLO], pintar: cartel('BOMBAS', 2, 0, 1) },
  cartel_salina: { lado: 64, alto: 16, rampas: [NEGRO, AMARILLO], pintar: cartel('SALINA', 2, 0, 1) },
  cartel_vivero: { lado: 64, alto: 16, rampas: [NEGRO, AMARILLO], pintar: cartel('VIVERO', 2, 0, 1) },
  cartel_torre: { lado: 64, alto: 16, rampas: [NEGRO, AMARILLO], pintar: cartel('TORRE', 2, 0, 1) },
  cartel_pase: { lado: 32, alto: 16, rampas: [AZUL, BLANCO], pintar: aviso('PASE', 'carta', 0, 1) },
  cartel_frio: { lado: 32, alto: 16, rampas: [AZUL, BLANCO], pintar: aviso('FRIO', 'copo', 0, 1) },
  cartel_archivo: { lado: 64, alto: 16, rampas: [NEGRO, BLANCO], pintar: cartel('ARCHIVO', 2, 0, 1) },
  cartel_camara: { lado: 64, alto: 16, rampas: [AZUL, BLANCO], pintar: aviso('CAMARA', 'ojo', 0, 1) },
  cartel_gas: { lado: 32, alto: 16, rampas: [AMARILLO, NEGRO], pintar: aviso('GAS', 'calavera', 0, 1) },
  cartel_caldera: { lado: 64, alto: 16, rampas: [AMARILLO, NEGRO], pintar: cartel('CALDERA', 2, 0, 1) },
  cartel_tension: { lado: 64, alto: 16, rampas: [AMARILLO, NEGRO], pintar: aviso('TENSION', 'rayo', 0, 1) },
  cartel_minas: { lado: 64, alto: 16, rampas: [AMARILLO, NEGRO], pintar: aviso('MINAS', 'calavera', 0, 1) },
  // --- the night round the works
  cielo: { lado: 128, rampas: [NOCHE, rampa([6, 8, 16], [20, 26, 42], 4), BLANCO], pintar: cieloBajo() },
  cielo_torre: {
    lado: 128,
    rampas: [NOCHE, rampa([6, 8, 16], [20, 26, 42], 4), BLANCO, ROJO, AMARILLO],
    pintar: cieloBajo((x, y) => {
      // The old water tower, where the night ends: a tank on its square shaft, one red lamp, one lit window.
      const d = Math.abs(x - 64)
      if (y >= 68 && y < 70 && d < 1) return [3, 1]
      // Here y is the height above the panel's foot. The tank is nearly 11 texels to each side and
      // tapers above 60: at height 64 only 5 are left. The window takes two texels at height 51.
      if (y > 46 && y < 66 && d < 11 - (y > 60 ? (y - 60) * 1.5 : 0))
        return y === 51 && x > 66 && x < 69 ? [4, 0.9] : [1, 0.2]
      // The shaft goes down to the lower edge in front of the hills, its left half a little
      // lighter.
      if (y <= 46 && d < 8) return [1, x < 64 ? 0.2 : 0.1]
      return null
    }),
  },
  cielo_alto: {
    lado: 128,
    rampas: [NOCHE, BLANCO],
    // Squaring the second number makes most stars faint: 0.5 becomes 0.225 of the ramp. The sky
    // darkens from 0.33 in the last row to 0 in the first.
    pintar: (x, y, p) =>
      p.grano(x, y) > 0.998 ? [1, 0.9 * p.grano(y, x) ** 2] : 0.33 - ((127 - y) / 127) * 0.33,
  },
  cielo_luna: {
    lado: 128,
    rampas: [NOCHE, BLANCO, rampa([60, 72, 104], [116, 130, 160], 4)],
    pintar: (x, y, p) => {
      const d = Math.hypot(x - 64, y - 62)
      const n = 0.33 - ((127 - y) / 127) * 0.33
      if (d < 9) return [1, 0.72 + 0.28 * (p.mancha(x, y, 8) > 0.5 ? 1 : 0)]
      // The glow is 1 at the moon's rim, 9 texels out, and 0 at 35.
      const halo = Math.max(0, 1 - (d - 9) / 26)
      // A ring up to 13 texels has its own ramp. Beyond it the glow is squared before it is added
      // to the sky, so it fades without an edge: at 22 texels it adds 0.125.
      return d < 13 ? [2, halo * 0.8] : p.grano(x, y) > 0.9965 ? [1, 0.5] : n + halo * halo * 0.5
    },
  },
  // --- water
  /** Brine that boils: crusts drift on it, and between them it glows. */
  hirviente: {
    lado: 64,
    metros: 2,
    brillo: 1.1,
    rampas: [rampa([54, 6, 4], [255, 176, 90], 8)],
    pintar: (x, y, p) => {
      // Two noises of different size are equal along winding lines; where they differ by less than
      // 0.06 the level rises by 0.5 and draws bright veins.
      const costra = Math.abs(p.ruido(x, y, 16) - p.ruido(x, y, 11, 5))
      return 0.24 + 0.3 * p.mancha(x, y, 24) + (costra < 0.06 ? 0.5 : 0)
    },
  },
  agua: {
    rampas: [rampa([22, 52, 66], [120, 164, 172], 6)],
    transparencia: 't0',
    opacidad: 0.66,
    pintar: (x, y, p) => {
      // The same method as in `hirviente`, with a narrower limit, which makes the crests thinner
      // than the veins there.
      const cresta = Math.abs(p.ruido(x, y, 16) - p.ruido(x, y, 9, 5))
      return 0.16 + 0.4 * p.mancha(x, y, 20) + (cresta < 0.045 ? 0.5 : 0)
    },
  },
} satisfies Record<string, Receta>
