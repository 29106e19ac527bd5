// The four who speak on the radio, as sculptures.
import type { Color } from '../texturas/pintar'
import {
  aro,
  caja,
  elipse,
  girar,
  huso,
  type Luces,
  type Materia,
  par,
  quitar,
  rugoso,
  type Solido,
  unir,
  type V,
} from './busto'
import type { Persona } from './gente'

/** Shadows are green, as everything that the radio shows. */
const rampaDe = (...colores: number[]): Color[] =>
  colores.map(c => [(c >> 16) & 255, (c >> 8) & 255, c & 255])

/**
 * In these ramps the colours run from dark to light. rampaDe splits each number into red, green
 * and blue, so 0x0e1a17 becomes [14, 26, 23]. Skin gets seven steps and CANAS six; the other
 * materials make do with five.
 */
const PIEL = rampaDe(0x0e1a17, 0x2a2b25, 0x56463a, 0x8a6a52, 0xb98f70, 0xe2bd9a, 0xf8e6c8)
const PELO_OSCURO = rampaDe(0x070c0c, 0x141817, 0x262724, 0x3f3c36, 0x66605a)
const CANAS = rampaDe(0x10191a, 0x2c3836, 0x56625e, 0x8d9892, 0xc3cbc2, 0xf0f4ea)
const LANA = rampaDe(0x0a1413, 0x1b2b28, 0x33493f, 0x567059, 0x82977a)
const AZUL = rampaDe(0x080f14, 0x14232c, 0x263e4a, 0x41616d, 0x6f919a)
const ROJO = rampaDe(0x1a0c0a, 0x47180f, 0x822f1d, 0xb95336, 0xe58c64)
const CUERO = rampaDe(0x0d0d0a, 0x2a2117, 0x533c26, 0x85613b, 0xbb925c)
const LATON = rampaDe(0x1c1607, 0x57431a, 0xa07c33, 0xdcb559, 0xfff0b4)
const VIDRIO = rampaDe(0x0c1e22, 0x1c4148, 0x397780, 0x7dc1bd, 0xe4fff2)
const GORRA = rampaDe(0x0c0e0c, 0x28251f, 0x4b4236, 0x746654, 0xa08e74)
const NEGRO = rampaDe(0x050808, 0x111616, 0x222a2a, 0x3b4646, 0x657473)

/**
 * These four short ramps colour no material. Each is the `borde` in the lights of one speaker.
 */
const LUNA = rampaDe(0x35516a, 0x6f97b4, 0xc4e3f2)
const SODIO = rampaDe(0x7a4412, 0xd98a2e, 0xffd58a)
const CHISPA = rampaDe(0x1f6a66, 0x5fd0bd, 0xe2fff4)
const ALARMA = rampaDe(0x5e1610, 0xc43d26, 0xff9c74)

interface Rasgos {
  /** How much wider than Orvek's. */
  ancho?: number
  /**
   * Widens the chin only: at 1.5 its 4.6 becomes 6.9, while height and depth stay.
   */
  menton?: number
  /**
   * Moves the tip forward and thickens it, and spreads the nostrils to match: at 1.15 the tip lies
   * at z 17.48 instead of 15.2.
   */
  nariz?: number
  /**
   * Changes how wide the cheeks are, not where they sit; their place follows `ancho`.
   */
  mejillas?: number
}

/** A head without hair; its eyes lie 2 above the middle, 5 to each side. */
function craneo({ ancho = 1, menton = 1, nariz = 1, mejillas = 1 }: Rasgos): Solido {
  // Skull, jaw, chin and cheeks. What goes into `par` is written for the side of positive x only.
  const cara = unir(
    5,
    elipse([0, 5, -2], [12.6 * ancho, 13.5, 14]),
    elipse([0, -5, 1], [10.2 * ancho, 12.5, 11]),
    elipse([0, -14, 6.5], [4.6 * menton, 3.6, 4.2]),
    par(elipse([6.6 * ancho, -3, 7], [4 * mejillas, 4.4, 4])),
  )
  // The sockets are cut before brows and nose are added. They reach up to y 4.6 and the brows
  // begin at 4.2, so a later cut would bite into the brows.
  const cuencas = quitar(2.5, cara, par(elipse([5.2, 2, 13.5], [3.7, 2.6, 3])))
  // The ears use the same 12.6 * ancho as the skull, which keeps them at its sides however wide it
  // is. Sockets, brows and mouth ignore `ancho`, so the eyes stay where they are in every face.
  return unir(
    1.6,
    cuencas,
    par(elipse([5, 5.4, 11], [4.4, 1.2, 2])),
    huso([0, 4, 11.5], [0, -3, 15.2 * nariz], 1.1, 1.9 * nariz),
    par(elipse([1.9 * nariz, -3.6, 13], [1.5, 1.3, 1.7])),
    elipse([0, -8.6, 10.8], [4.2, 2.6, 2.4]),
    par(elipse([12.6 * ancho, 0.5, -1], [1.6, 4, 2.8])),
  )
}
/**
 * Starts at y -12, inside the jaw, so that no gap shows under the chin, and leans back as it
 * widens by 1 towards the shoulders.
 */
const cuello = (r: number): Solido => huso([0, -12, -3], [0, -23, -5], r, r + 1)

/**
 * The solids of a portrait share one space: the head about the origin, y upwards, the face towards
 * positive z. Clothes and hair are placed by the measures of `craneo`, so a change there has to be
 * followed here.
 */
export interface Retrato {
  materias: readonly Materia[]
  luces: Luces
  /** Where the middle of the head lies. */
  centro: readonly [x: number, y: number]
}

/**
 * The one point about which all parts of a head turn. With a point of its own, a cap or a pair of
 * goggles would slide off the skull.
 */
const EJE: V = [0, -10, 0]

/**
 * Head, hair and cap go through `g`; scarf, coat and strap don't, so the shoulders stay square
 * while the head turns. The scarf lies about y -21.5 and covers where the turned neck, which ends
 * near -23, meets the coat.
 */
function orvek(): Retrato {
  // In all four portraits the yaw has the same sign as the x of `clave`, and `contra` has the
  // opposite one. Orvek alone has them the other way round from the rest, so turn the lights, too,
  // if you turn a head.
  const [yaw, cabeceo] = [-0.3, 0.08]
  const g = (s: Solido) => girar(s, yaw, cabeceo, EJE)
  return {
    centro: [27, 38],
    luces: { clave: [-0.55, 0.5, 0.75], contra: [0.95, 0.35, -0.5], borde: LUNA },
    materias: [
      {
        solido: g(unir(3, craneo({ nariz: 1.08 }), cuello(7))),
        rampa: PIEL,
        // Eleven years without a good razor.
        dibujo: (x, y) =>
          y < -5 && y > -19 ? ((Math.round(x * 1.2) + Math.round(y * 1.2)) % 2 ? -1 : -0.35) : 0,
      },
      {
        // Hair below the cap, and sideburns.
        solido: g(
          quitar(
            1,
            elipse([0, 4, -3.5], [13.4, 13.5, 13.5]),
            elipse([0, -2, 14], [11.6, 14, 13.5]),
            caja([0, -16, 0], [20, 12, 20]),
          ),
        ),
        rampa: PELO_OSCURO,
      },
      {
        solido: g(
          unir(
            1.5,
            quitar(1, elipse([0, 11, -1], [15, 8, 16.5]), caja([0, 0, 0], [20, 8.6, 20])),
            quitar(0.5, elipse([0, 9, 12], [11, 3, 8.5]), elipse([0, 5.6, 11], [13, 4, 11])),
          ),
        ),
        rampa: GORRA,
        // One diagonal in three gets 0.5: x 1 and y 2 add up to 3, while x 1 and y 1 give 2 and so
        // -0.1. Negative sums work as well, since -3 % 3 is -0, which equals 0.
        dibujo: (x, y) => ((Math.round(x) + Math.round(y)) % 3 === 0 ? 0.5 : -0.1),
      },
      { solido: rugoso(aro([0, -21.5, -3], 9, 3.4), 0.6, 0.7), rampa: ROJO },
      {
        solido: unir(4, elipse([0, -49, -8], [29, 24, 13]), par(elipse([18, -36, -8], [9, 8, 9]))),
        rampa: AZUL,
      },
      { solido: par(huso([5, -25, 3], [10, -35, 6], 2.4, 2.6)), rampa: AZUL },
      // The strap of the tool roll.
      { solido: huso([-16, -26, 1], [8, -54, 7.5], 2), rampa: CUERO },
    ],
  }
}

/**
 * The bun is roughened apart from the rest of the hair, with numbers of its own, and joined
 * afterwards. The pencil passes through it near y 20 and has to go through `g` like the bun, or it
 * would come loose when the head turns.
 */
function mirta(): Retrato {
  const [yaw, cabeceo] = [0.28, 0.05]
  const g = (s: Solido) => girar(s, yaw, cabeceo, EJE)
  return {
    centro: [24, 41],
    luces: { clave: [0.6, 0.35, 0.8], contra: [-0.95, 0.3, -0.5], borde: SODIO, ambiente: 0.16 },
    materias: [
      { solido: g(unir(3, craneo({ ancho: 0.94, menton: 0.85, nariz: 0.9 }), cuello(5.4))), rampa: PIEL },
      {
        solido: g(
          unir(
            1,
            rugoso(
              quitar(
                1.5,
                elipse([0, 4.5, -2], [14, 14.6, 15]),
                elipse([0, -3, 13], [10.4, 14, 12.5]),
                caja([0, -18, 0], [20, 12, 20]),
              ),
              0.5,
              1.2,
            ),
            rugoso(elipse([0, 20, -4], [6.4, 5.4, 6.2]), 0.5, 1.3),
          ),
        ),
        rampa: CANAS,
      },
      // The pencil that she is always looking for.
      { solido: g(huso([-10, 24, 0], [9, 16, 1], 0.9)), rampa: LATON },
      {
        solido: rugoso(unir(2, aro([0, -21, -3], 8, 3.6), elipse([4, -28, 5], [3.6, 6, 3])), 0.8, 0.8),
        rampa: ROJO,
      },
      {
        solido: unir(4, elipse([0, -49, -8], [25, 24, 12]), par(elipse([15, -37, -8], [8, 8, 8]))),
        rampa: LANA,
        // Only x counts, so the ribs of the wool run along y: 2.6 rounds to 3 and gives -0.8, 4
        // gives 0.2.
        dibujo: x => (Math.round(x) % 3 === 0 ? -0.8 : 0.2),
      },
    ],
  }
}

/**
 * The side locks join the hair before the face is cut out, so that one cut opens both. The goggles
 * sit at about y 12, well above the eyes at 2, and their glass is centred farther forward than the
 * brass ends.
 */
function sabel(): Retrato {
  const [yaw, cabeceo] = [0.34, -0.04]
  const g = (s: Solido) => girar(s, yaw, cabeceo, EJE)
  return {
    centro: [24, 38],
    luces: { clave: [0.7, 0.25, 0.7], contra: [-0.95, 0.15, -0.5], borde: CHISPA },
    materias: [
      {
        solido: g(unir(3, craneo({ ancho: 0.95, menton: 0.9, nariz: 0.92, mejillas: 1.1 }), cuello(5.4))),
        rampa: PIEL,
      },
      {
        solido: g(
          rugoso(
            quitar(
              1.5,
              unir(3, elipse([0, 6, -3], [15, 15.5, 15]), par(elipse([13, -2, -5], [4, 7, 6]))),
              elipse([0, -3.5, 14], [11, 14.5, 13]),
            ),
            1.3,
            0.95,
          ),
        ),
        rampa: PELO_OSCURO,
      },
      // Goggles, pushed up.
      { solido: g(aro([0, 11.5, -1], 14.6, 1.5)), rampa: CUERO },
      { solido: g(par(huso([5.4, 12, 12.4], [5.4, 12, 15.6], 4.4))), rampa: LATON, brillo: 0.6 },
      { solido: g(par(elipse([5.4, 12.2, 17.5], [3.5, 3.5, 3]))), rampa: VIDRIO, brillo: 1.2 },
      { solido: unir(2, aro([0, -20, -3.5], 6, 2.8), elipse([0, -27, -1], [8, 8, 5])), rampa: LANA },
      {
        solido: unir(3, elipse([0, -46, -8], [25, 24, 12]), par(elipse([15, -34, -8], [8, 8, 8]))),
        rampa: NEGRO,
      },
      {
        solido: unir(2, caja([0, -52, 2], [11, 19, 5], 3), par(huso([8.5, -22, 0], [9, -36, 6], 1.8))),
        rampa: CUERO,
      },
    ],
  }
}

/**
 * The only one whose `clave` has a negative y, so his face is lit from below. All his factors are
 * above 1. The ring at y 10 lies where the crown of his cap is cut off, and hides that edge.
 */
function odrel(): Retrato {
  const [yaw, cabeceo] = [0.22, -0.1]
  const g = (s: Solido) => girar(s, yaw, cabeceo, EJE)
  return {
    centro: [26, 39],
    luces: { clave: [0.45, -0.35, 0.85], contra: [-0.9, 0.4, -0.5], borde: ALARMA, ambiente: 0.1 },
    materias: [
      {
        solido: g(unir(4, craneo({ ancho: 1.12, menton: 1.5, nariz: 1.15, mejillas: 1.25 }), cuello(10))),
        rampa: PIEL,
      },
      {
        solido: g(
          quitar(
            1,
            elipse([0, 3, -4], [15.4, 12.5, 13]),
            elipse([0, -2, 14], [13.4, 14, 13.8]),
            caja([0, -15, 0], [22, 12, 22]),
          ),
        ),
        rampa: CANAS,
      },
      // Moustache.
      { solido: g(rugoso(par(huso([1, -6, 14], [8.6, -8.4, 9], 2, 1)), 0.3, 2)), rampa: CANAS },
      {
        solido: g(
          unir(
            1.5,
            quitar(1, elipse([0, 13, -1], [17.5, 8.5, 17]), caja([0, 3, 0], [22, 7, 22])),
            aro([0, 10, -1], 14.5, 2),
          ),
        ),
        rampa: NEGRO,
      },
      {
        solido: g(quitar(0.5, elipse([0, 8, 12], [12, 2.6, 7.5]), elipse([0, 5, 11], [14, 3.6, 10]))),
        rampa: NEGRO,
        brillo: 0.9,
      },
      { solido: g(elipse([0, 14, 16], [2.6, 3, 1.4])), rampa: LATON, brillo: 0.8 },
      {
        solido: rugoso(
          unir(3, aro([0, -22, -4], 12.5, 5), par(huso([7, -24, 5], [4, -52, 9], 4.5, 5))),
          1.1,
          1.1,
        ),
        rampa: CUERO,
      },
      { solido: elipse([0, -33, 2], [9, 12, 6]), rampa: ROJO },
      {
        solido: unir(4, elipse([0, -48, -9], [31, 25, 14]), par(elipse([20, -33, -9], [10, 9, 9]))),
        rampa: NEGRO,
      },
    ],
  }
}

/**
 * Holds functions, so a sculpture is built only when somebody calls for it, and anew each time.
 * The type demands an entry for every Persona.
 */
export const RETRATOS: Record<Persona, () => Retrato> = { orvek, mirta, sabel, odrel }
