// All sound effects: resident ones for what the engine itself plays, and each stage's own from 128 on.
import { HZ } from '../../visor/spu-worklet'
import { ondaDe } from './banco'
import { F, type Fuente, instrumentoDe } from './bancos'
import { BOMBAS_DEL_FOSO, PASOS_SUELO, SONIDO, SONIDO_CASO, SONIDO_CIMA, SONIDO_VIVERO } from './nombres'
import { midi, Pista, unir } from './partitura'

export interface Efecto {
  /** Among eight channels the more important one stays. */
  pri: number
  /** 0: pan and volume of its own; 1: those that the caller asks for. */
  kind: number
  /** Effects of one group replace each other. */
  grupo: number
  pistas: Pista[]
  /** Goes on until the page stops looping effects. */
  sinFin?: boolean
}

export const efecto = (pri: number, ...pistas: Pista[]): Efecto => ({ pri, kind: 1, grupo: 0, pistas })
const enGrupo = (grupo: number, e: Efecto): Efecto => ({ ...e, grupo })

/** Guards and players say one thing at a time. */
const GRUPO_VOCES = 1
const GRUPO_ORVEK = 2
const GRUPO_MENU = 3

/** Steps a second of an effect's track. */
const RITMO = (255 / 256) * (HZ / 448)
/** Steps are written in sixteenths of this many. */
const PASOS = 6

/** One wave after the other: name, loudness 0..255, note, seconds until the next (else its own length). */
type Golpe = [fuente: Fuente, vol: number, nota?: string, seg?: number]

export function son(...golpes: Golpe[]): Pista {
  const p = new Pista().toque(127, 99)
  for (const [fuente, vol, nota = 'C4', seg] of golpes) {
    const { x, hz } = ondaDe(instrumentoDe[fuente])
    const propio = x.length / hz / 2 ** ((midi(nota) - 60) / 12)
    const largo = Math.ceil((seg ?? propio) * RITMO) / PASOS
    p.instrumento(F[fuente]).volumen(vol).notas(`${nota}:${largo}`)
  }
  return p
}

/** A second voice of the same effect, a little later. */
const luego = (seg: number, ...golpes: Golpe[]): Pista => {
  const p = son(...golpes)
  return p.antes(Math.round(seg * RITMO))
}

/** A melody on a lasting tone; lengths in sixteenths of 61 ms. */
export const tono = (fuente: Fuente, vol: number, notas: string, puerta = 92): Pista =>
  new Pista().instrumento(F[fuente]).volumen(vol).toque(127, puerta).notas(notas)

const voz = (fuente: Fuente, nota = 'C4', vol = 162): Efecto =>
  enGrupo(GRUPO_VOCES, efecto(90, son([fuente, vol, nota])))
const menu = (p: Pista): Efecto => enGrupo(GRUPO_MENU, efecto(120, p))

/** A pair of steps: two feet never sound quite alike. */
const pasos = (fuente: Fuente, vol: number, pri = 20): [Efecto, Efecto] => [
  efecto(pri, son([fuente, vol, 'C4'])),
  efecto(pri, son([fuente, vol * 0.9, 'D4'])),
]

const [pasoI, pasoD] = pasos('pasoHormigon', 205)

export const RESIDENTES: Record<number, Efecto> = {
  // --- weapons ---
  1: efecto(100, son(['disparo', 180])),
  4: efecto(60, son(['clic', 170, 'A3'])),
  9: efecto(50, son(['tela', 90, 'E4', 0.1], ['clic', 120, 'E4'])),
  27: efecto(110, son(['rifle', 215])),
  37: efecto(70, son(['chapa', 190])),
  40: efecto(60, son(['silbidoBala', 170])),
  41: efecto(200, son(['explosion', 165])),
  43: efecto(60, son(['lata', 165])),
  44: efecto(60, son(['clic', 130, 'C4', 0.06], ['tintineo', 150])),
  45: efecto(95, son(['tiroEnemigo', 135])),
  46: efecto(95, son(['tiroEnemigo', 135, 'D#4'])),
  47: efecto(
    60,
    son(
      ['clic', 165, 'G3', 0.14],
      ['corredera', 165, 'C4', 0.34],
      ['corredera', 185, 'F4', 0.2],
      ['clic', 190],
    ),
  ),
  48: efecto(100, son(['rafaga', 225])),
  49: efecto(60, son(['lata', 130, 'G3', 0.12], ['pitido', 90, 'C5', 0.06])),
  50: efecto(80, son(['clic', 180, 'C4', 0.07], ['pitido', 100, 'G4', 0.09])),
  58: efecto(
    40,
    new Pista()
      .instrumento(F.aire)
      .volumen(0)
      .hasta(110, 3)
      .toque(127, 99)
      .notas('C4:4')
      .hasta(0, 9)
      .notas('_:9'),
  ),
  66: efecto(150, son(['rifle', 200, 'F4']), luego(0.08, ['aire', 130, 'C5', 0.9])),
  72: efecto(60, son(['corredera', 170, 'C4', 0.18], ['clic', 170])),
  76: efecto(150, son(['explosion', 190, 'E5']), tono('soplo', 220, 'C5:18')),
  77: efecto(120, new Pista().instrumento(F.soplo).volumen(210).toque(127, 99).desliza(9, 40).notas('A5:14')),
  79: efecto(80, tono('pitido', 80, 'C4:0.7 -:0.5 C4:0.7 -:0.5 E4:1.6')),
  82: efecto(80, son(['sordo', 190])),
  101: efecto(80, son(['sordo', 185, 'E4'])),

  // --- Orvek ---
  2: pasoI,
  3: pasoD,
  5: efecto(30, son(['tela', 110, 'A3', 0.12], ['lata', 70, 'C3'])),
  6: efecto(30, son(['tela', 100, 'B3', 0.12], ['lata', 62, 'D3'])),
  7: efecto(40, son(['tela', 130, 'F4', 0.1], ['pasoHormigon', 105, 'G3'])),
  8: efecto(40, son(['tela', 150])),
  10: efecto(50, son(['latido', 255, 'C4', 0.22], ['latido', 190, 'A3'])),
  19: enGrupo(GRUPO_ORVEK, efecto(110, son(['orvekEstornuda', 240]))),
  24: enGrupo(GRUPO_ORVEK, efecto(120, son(['orvekAy', 150]), son(['punio', 95]))),
  25: enGrupo(GRUPO_ORVEK, efecto(130, son(['orvekGrita', 160]), son(['punio', 115, 'A3']))),
  26: enGrupo(GRUPO_ORVEK, efecto(210, son(['orvekMuere', 200]))),
  38: efecto(90, son(['golpeado', 220])),
  39: efecto(110, son(['hueso', 240])),
  51: efecto(80, son(['caida', 180])),
  52: efecto(85, son(['punio', 235])),
  53: efecto(85, son(['punio', 255, 'G3'])),
  55: efecto(80, son(['hueco', 215])),
  56: efecto(40, son(['barrido', 160])),
  57: efecto(40, son(['barrido', 175, 'A3'])),

  // --- what one carries ---
  11: menu(tono('zumbador', 105, 'F3:1.2 -:0.6 F3:1.6')),
  12: efecto(90, tono('kalimba', 255, 'D5:1.2 F5 A5 D6:8', 99)),
  13: efecto(70, tono('kalimba', 240, 'A5:0.8 E6:5', 99)),
  17: efecto(90, son(['clic', 190, 'C4', 0.05], ['corredera', 140, 'G4', 0.1], ['clic', 130, 'E4'])),
  20: menu(son(['clic', 130, 'D4', 0.05], ['tela', 100])),
  21: menu(tono('timbre', 100, 'D5:0.7 A5:1.6')),
  22: efecto(95, tono('kalimba', 255, 'D5:0.9 A5:0.9 D6:6', 99), tono('timbre', 90, 'D5:0.9 A5:0.9 D6:2')),
  23: menu(tono('timbre', 78, 'A5:0.8')),
  34: efecto(90, son(['tintineo', 90, 'G4', 0.12], ['gotaSuelta', 170, 'C4'])),
  36: efecto(50, son(['clic', 80, 'G4'])),
  54: menu(tono('pitido', 85, 'E5:0.7')),
  115: menu(son(['raja', 120, 'G4', 0.12], ['zumbador', 85, 'E3', 0.16])),
  117: efecto(90, tono('pitido', 120, 'A5:0.7')),
  119: efecto(70, son(['gotaSuelta', 150, 'C4', 0.15], ['gotaSuelta', 130, 'E4'])),
  126: efecto(100, tono('kalimba', 255, 'D5:0.7 E5 F5 G5 A5 C6 D6:5', 99)),

  // --- menus and the radio ---
  16: efecto(150, tono('timbre', 100, 'D5:0.7 F5 D5 F5 D5 F5 -:6 D5:0.7 F5 D5 F5 D5 F5')),
  31: menu(tono('timbre', 88, 'D6:0.7')),
  32: menu(tono('timbre', 130, 'D5:0.8 A5:2')),
  33: menu(tono('timbre', 115, 'A5:0.8 D5:2')),
  35: menu(tono('zumbador', 130, 'C3:1.5 -:0.5 C3:3')),
  74: menu(son(['radio', 60, 'C4', 0.05])),
  84: efecto(110, son(['radio', 120, 'C4', 0.12]), tono('timbre', 110, '-:1.5 A5:0.8 D6:2')),
  85: menu(tono('timbre', 110, 'F5:0.8 A5:1.4')),
  86: efecto(110, tono('pitido', 90, 'D5:0.8 -:0.3 F5:0.8 -:0.3 A5:0.8')),
  // Both portraits close with it at once: on one track the second takes the first one's place.
  87: efecto(
    110,
    son(['radio', 100, 'C4', 0.07]).instrumento(F.timbre).volumen(95).toque(127, 92).notas('D6:0.8 A5:1.5'),
  ),
  102: menu(tono('campana', 255, 'D5:14', 99)),
  103: menu(son(['clic', 85, 'E4', 0.03], ['radio', 45, 'E4', 0.06])),
  104: menu(tono('timbre', 105, 'F5:0.8 D5:1.4')),
  105: menu(tono('timbre', 80, 'C6:0.7')),
  108: efecto(
    90,
    new Pista().instrumento(F.radio).volumen(130).toque(127, 95).hasta(10, 8).notas('C4:3 F4:2 C4:4'),
  ),
  125: menu(tono('campana', 230, 'A4:1.5 D5:12', 99)),

  // --- alarms and what watches ---
  14: efecto(140, tono('campana', 255, 'D5:2.5 A5:16', 99)),
  // The theme backwards and slow: it was all for nothing.
  15: efecto(220, tono('campana', 255, 'G4:7 A4 E4 F4 D4:30', 99), tono('contrabajo', 200, 'D2:54')),
  // From ear to ear, whoever is where.
  42: {
    pri: 180,
    kind: 0,
    grupo: 0,
    pistas: [
      new Pista()
        .instrumento(F.sirena)
        .volumen(60)
        .pan(-14)
        .panHasta(14, 36)
        .toque(120, 100)
        .notas('D5:1')
        .portamento(14)
        .notas('A5:8 D5:8 A5:8 D5:8')
        .hasta(0, 6)
        .notas('_:6'),
    ],
  },
  83: efecto(190, son(['sorpresa', 190])),
  94: efecto(30, new Pista().instrumento(F.motor).volumen(105).toque(127, 90).notas('C6:6')),
  95: efecto(
    60,
    son(['clic', 110, 'C4', 0.05]),
    new Pista().instrumento(F.motor).volumen(110).toque(127, 90).desliza(7, 20).notas('G6:4'),
  ),
  96: menu(son(['clic', 150, 'G3', 0.05], ['timbre', 75, 'D5', 0.08])),
  106: efecto(120, tono('pitido', 100, 'E4:1 -:0.5 E4:1')),
  109: efecto(
    70,
    new Pista().instrumento(F.radio).volumen(120).toque(127, 95).tiembla(90, 0x3ff).notas('C4:2 G4 D4 A4'),
  ),
  114: efecto(
    50,
    new Pista()
      .instrumento(F.soplo)
      .volumen(10)
      .hasta(150, 6)
      .toque(127, 98)
      .notas('E4:6')
      .hasta(0, 5)
      .notas('_:5 -:2')
      .hasta(110, 5)
      .notas('A3:6')
      .hasta(0, 6)
      .notas('_:6'),
  ),
  120: efecto(100, son(['radio', 140, 'C4', 0.25]), tono('zumbador', 75, 'A3:1 F3 A3 F3')),

  // --- things that break ---
  29: efecto(30, tono('pitido', 60, 'A7:0.6 -:0.4 B7:0.6')),
  59: efecto(50, son(['chispa', 200])),
  60: efecto(80, son(['vidrioRoto', 190, 'G3']), son(['chispa', 180])),
  61: efecto(60, son(['madera', 200])),
  62: efecto(70, son(['raja', 205])),
  63: efecto(90, son(['vidrioRoto', 235])),
  64: efecto(40, son(['papel', 190])),
}

// --- each stage's own effects ---

const parDe = ([i, d]: readonly [number, number], [a, b]: [Efecto, Efecto]): Record<number, Efecto> => ({
  [i]: a,
  [d]: b,
})

/** Left and right boot of the four soldiers, by their turn: one knows them apart, and small speakers play them all. */
const ANDARES = [
  ['C4', 'D4'],
  ['A#3', 'B3'],
  ['D#4', 'F4'],
  ['A3', 'C4'],
] as const

const botas = (fuente: Fuente, vol: number): Record<number, Efecto> =>
  Object.fromEntries(
    ANDARES.flat().map((nota, i) => [0xa0 + i, efecto(15, son([fuente, i % 2 ? vol * 0.93 : vol, nota]))]),
  )

export const COMUNES: Record<number, Efecto> = {
  128: voz('quien'),
  129: voz('aca'),
  130: voz('ahi'),
  131: voz('granada'),
  132: voz('eh', 'D4'),
  133: voz('vuelvan'),
  134: voz('nada'),
  135: voz('ruido'),
  136: voz('oh'),
  138: voz('huellas'),
  139: voz('caja'),
  140: voz('patea'),
  141: voz('golpeado', 'B3'),
  142: voz('tirado'),
  143: voz('agarrado'),
  144: voz('cuello'),
  145: voz('muere', 'C4', 135),
  146: voz('bosteza'),
  147: voz('ronca'),
  148: voz('estornudo'),
  149: voz('eh', 'B3'),
  150: voz('eh'),
  ...botas('bota', 255),
  ...parDe(PASOS_SUELO.hormigon, pasos('pasoHormigon', 205)),
  ...parDe(PASOS_SUELO.sal, pasos('pasoSal', 76)),
  ...parDe(PASOS_SUELO.metal, pasos('pasoMetal', 200)),
  ...parDe(PASOS_SUELO.agua, pasos('pasoAgua', 75)),
  ...parDe(PASOS_SUELO.madera, pasos('pasoMadera', 215)),
  ...parDe(PASOS_SUELO.tierra, pasos('pasoTierra', 150)),
  ...parDe(PASOS_SUELO.loza, pasos('pasoLoza', 210)),
  [SONIDO.puertaAbre]: efecto(70, son(['clic', 120, 'C4', 0.06], ['riel', 200])),
  [SONIDO.puertaCierra]: efecto(70, son(['riel', 200, 'A3'])),
  [SONIDO.ascensorArranca]: efecto(80, son(['lata', 170, 'C3', 0.1], ['motor', 200, 'C4', 0.7])),
  [SONIDO.ascensorMarcha]: efecto(60, tono('motor', 190, 'D4:9', 99)),
  [SONIDO.ascensorPara]: efecto(80, son(['motor', 170, 'A3', 0.3], ['caida', 200, 'D4'])),
  [SONIDO.persiana]: efecto(80, son(['riel', 170, 'G4', 0.3], ['riel', 170, 'A4', 0.3], ['lata', 220, 'G2'])),
  [SONIDO.valvula]: efecto(80, son(['valvula', 145])),
  [SONIDO.bocina]: efecto(110, tono('bocina', 110, 'D3:9')),
  [SONIDO.maquina]: marcha('G3'),
  [SONIDO.transformador]: efecto(
    15,
    new Pista()
      .instrumento(F.red)
      .volumen(0)
      .hasta(60, 12)
      .toque(127, 99)
      .notas('C4:14')
      .hasta(0, 18)
      .notas('_:20'),
  ),
  [SONIDO.gota]: efecto(15, son(['gotaSuelta', 120, 'C4', 0.3], ['gotaSuelta', 50, 'C4'])),
  [SONIDO.rafagaViento]: efecto(
    15,
    new Pista()
      .instrumento(F.viento)
      .volumen(0)
      .hasta(150, 20)
      .toque(127, 99)
      .notas('D4:22')
      .hasta(0, 36)
      .notas('_:38'),
  ),
  [SONIDO.vapor]: efecto(
    40,
    new Pista().instrumento(F.aire).volumen(110).toque(127, 99).hasta(0, 16).notas('C4:17'),
  ),
  [SONIDO.zumbidoElectrico]: zumbar(40, 'red', 100, 'C4:16'),
}

/** A lasting sound that goes on until the page stops looping effects. */
function zumbar(pri: number, fuente: Fuente, vol: number, notas: string): Efecto {
  const pista = new Pista()
    .instrumento(F[fuente])
    .volumen(0)
    .hasta(vol, 10)
    .toque(127, 100)
    .zumba(p => p.notas(notas))
    .hasta(0, 10)
    .notas('_:10')
  return { ...efecto(pri, pista), sinFin: true }
}

/** A machine's breath: it swells and sinks, and the next one begins before it has gone. */
function marcha(nota: string): Efecto {
  const pista = new Pista()
    .instrumento(F.motor)
    .volumen(0)
    .hasta(125, 12)
    .toque(127, 99)
    .notas(`${nota}:14`)
    .hasta(0, 18)
    .notas('_:20')
  return efecto(15, pista)
}

const HORNO = efecto(150, son(['explosion', 160, 'G4']), tono('aire', 160, 'C3:16'))

const AGUA: Record<number, Efecto> = {
  176: efecto(80, son(['zambullida', 230])),
  177: efecto(70, son(['zambullida', 170, 'E4'])),
  178: zumbar(60, 'hondo', 220, 'C4:32'),
  179: efecto(60, son(['burbujas', 210])),
  181: efecto(110, tono('bocina', 100, 'D3:9')),
  182: efecto(40, son(['pasoAgua', 175, 'A3'])),
  183: efecto(40, son(['pasoAgua', 160])),
  186: HORNO,
}

/** Steam, live floors and furnaces. */
const MAQUINAS: Record<number, Efecto> = {
  ...AGUA,
  176: efecto(60, son(['zambullida', 70, 'G4']), son(['aire', 90, 'C4', 0.35])),
  177: efecto(70, new Pista().instrumento(F.aire).volumen(100).toque(127, 99).hasta(0, 13).notas('E4:14')),
  179: efecto(60, son(['arco', 200])),
  180: efecto(40, son(['red', 130, 'C4', 0.28])),
  /** Under the player's feet. */
  183: efecto(80, son(['arco', 235, 'G3'])),
}

const FOSO: Record<number, Efecto> = Object.fromEntries(
  BOMBAS_DEL_FOSO.map(({ efecto, nota }) => [efecto, marcha(nota)]),
)

/** They are heard in every room and never rest: far below the song and the guards' boots. */
const AVES = [
  ...['C4', 'D4', 'A#3'].map(nota => efecto(10, son(['graznido', 36, nota]))),
  efecto(60, son(['graznido', 160, 'F4'])),
  ...['C4', 'D4', 'A3', 'E4'].map(nota => efecto(10, son(['ala', 40, nota]))),
]
const DESPIERTAN = efecto(
  60,
  son(
    ['graznido', 150, 'C4', 0.25],
    ['graznido', 145, 'D4', 0.3],
    ['graznido', 180, 'F4', 0.45],
    ['graznido', 140, 'C4', 0.5],
    ['graznido', 100, 'A#3'],
  ),
  son(...['C4', 'D4', 'A3', 'E4', 'C4', 'D4'].map((nota, i): Golpe => ['ala', 190 - 20 * i, nota, 0.16])),
)

const PLANTAS: Record<number, Efecto> = {
  176: AGUA[0xb0]!,
  177: AGUA[0xb1]!,
  178: AGUA[0xb2]!,
  179: AGUA[0xb3]!,
  /** The folding door: shut, on its way, folded up. */
  182: efecto(70, son(['clic', 130, 'E3', 0.04], ['sordo', 170, 'E4'])),
  183: efecto(70, son(['corredera', 130, 'F3', 0.14], ['corredera', 150, 'G3', 0.14], ['tela', 150, 'A3'])),
  184: efecto(70, son(['lata', 110, 'A3', 0.05], ['clic', 150, 'G3'])),
  186: HORNO,
  ...Object.fromEntries(AVES.map((e, i) => [SONIDO_VIVERO.cuervos + i, e])),
  [SONIDO_VIVERO.despiertan]: DESPIERTAN,
  [SONIDO_VIVERO.raton]: efecto(30, son(['chillido', 60, 'C4', 0.09], ['chillido', 80, 'E4'])),
}

const CAPATAZ: Record<number, Efecto> = {
  /** Whoever doesn't hear it is hit. */
  [SONIDO.bocina]: efecto(110, tono('bocina', 230, 'D3:9')),
  [SONIDO.valvula]: efecto(80, son(['valvula', 120])),
  [SONIDO_CIMA.silba]: efecto(
    120,
    new Pista().instrumento(F.soplo).volumen(30).hasta(165, 18).toque(127, 99).desliza(7, 90).notas('F5:19'),
    son(['clic', 110, 'G3', 0.08], ['valvula', 60]),
  ),
  [SONIDO_CIMA.chorro]: efecto(
    110,
    new Pista().instrumento(F.aire).volumen(150).toque(127, 99).hasta(0, 24).notas('A3:25'),
    son(['explosion', 50, 'A4']),
  ),
  [SONIDO_CIMA.torrente]: efecto(
    110,
    son(['zambullida', 225, 'G3'], ['zambullida', 190, 'C4']),
    new Pista().instrumento(F.aire).volumen(190).toque(127, 99).hasta(0, 34).notas('D3:36'),
  ),
  [SONIDO_CIMA.raspa]: efecto(130, son(['riel', 235, 'C5', 0.3], ['riel', 255, 'F5', 0.5])),
  [SONIDO_CIMA.llavazo]: efecto(120, son(['chapa', 230, 'G3']), son(['explosion', 120, 'C5'])),
  [SONIDO_CIMA.trabada]: efecto(80, son(['lata', 190, 'G2', 0.1], ['lata', 150, 'E2'])),
  [SONIDO_CIMA.presion]: efecto(
    100,
    tono('campana', 190, 'D6:1.6 D6:1.6 D6:8', 99),
    son(['valvula', 110, 'E4']),
  ),
  [SONIDO_CIMA.apagon]: efecto(
    140,
    son(['corredera', 235, 'G2', 0.32], ['corredera', 235, 'F2', 0.32], ['corredera', 250, 'D2']),
    new Pista().instrumento(F.red).volumen(150).toque(127, 99).hasta(0, 26).desliza(-12, 90).notas('C4:26'),
  ),
  [SONIDO_CIMA.botaOdrel]: efecto(60, son(['pasoMetal', 160, 'F3']), luego(0.07, ['lata', 70, 'C3'])),
}

/** The practice rooms: the engine's own numbers, over the doors and machines that no room has. */
const SALAS: Record<number, Efecto> = {
  /** A page of the menu turns. */
  177: menu(son(['papel', 150, 'E4', 0.12], ['clic', 90, 'E4'])),
  /** Chalk on a board, letter by letter; and back in the menu. */
  179: menu(son(['clic', 120, 'G4', 0.03], ['raja', 44, 'C5', 0.04])),
  /** One more of what has to be counted. */
  180: efecto(110, tono('kalimba', 240, 'A5:0.8 D6:4', 99)),
  /** The way is open. */
  184: efecto(120, tono('kalimba', 255, 'D5:0.8 F5 E5 A5 G5:6', 99), tono('timbre', 80, '-:3.2 G5:2')),
  185: efecto(120, tono('pitido', 110, 'A4:0.8')),
  186: efecto(150, tono('zumbador', 120, 'D3:7'), tono('campana', 200, 'D5:8', 99)),
  /** A bullet is taken off the time. */
  187: efecto(110, son(['clic', 170, 'E4', 0.04], ['tintineo', 130, 'E4', 0.12])),
  /** He stands there; he goes. */
  188: efecto(110, tono('timbre', 105, 'D5:0.7 A5:2.4'), son(['aire', 70, 'E5', 0.3])),
  189: efecto(110, tono('timbre', 100, 'A5:0.7 D5:2.4'), son(['aire', 70, 'C5', 0.35])),
  /** Light gathers where he will stand. */
  190: efecto(
    110,
    new Pista()
      .instrumento(F.soplo)
      .volumen(10)
      .hasta(150, 18)
      .toque(127, 99)
      .desliza(7, 90)
      .notas('D5:19')
      .hasta(0, 6)
      .notas('_:6'),
    tono('kalimba', 130, 'D6:1.5 F6 E6 A6 G6:4', 99),
  ),
  191: menu(son(['clic', 90, 'A4', 0.03])),
  /** The new time blinks in the list. */
  192: menu(tono('timbre', 84, 'D6:0.8')),
  /** The results: chalk struck along a board, then the theme's first notes. */
  195: efecto(130, son(['barrido', 140, 'E4']), tono('campana', 240, '-:1.5 D5:1.5 F5 A5:12', 99)),
  /** Suspects: one is pushed against a wall, drops his disguise, gets up at a knock. */
  212: efecto(80, son(['tela', 150, 'A3', 0.06], ['sordo', 200])),
  217: efecto(70, son(['tela', 190, 'E4', 0.14], ['tela', 150, 'A3'])),
  222: efecto(90, son(['tela', 170, 'C4', 0.2], ['sordo', 120, 'E4'])),
  [SONIDO_CASO.hueco]: efecto(90, son(['lata', 200, 'E3', 0.12], ['hueco', 190])),
  [SONIDO_CASO.mojado]: efecto(90, son(['sordo', 190, 'G3', 0.08], ['zambullida', 200, 'E4'])),
  [SONIDO_CASO.gotea]: efecto(60, son(['gotaSuelta', 220, 'C4', 0.16], ['gotaSuelta', 170, 'E4'])),
  /** A blow on straw, and wet clothes on somebody who shivers. */
  213: efecto(80, son(['tela', 200, 'G3', 0.08], ['sordo', 170, 'E4'])),
}

/** Effect banks by name. */
export const DE_ESCENARIO = {
  /** Most of its ground is salt. */
  salina: { ...COMUNES, ...AGUA, ...botas('pasoSal', 120) },
  bombas: { ...COMUNES, ...MAQUINAS, ...FOSO },
  vivero: { ...COMUNES, ...PLANTAS },
  torre: { ...COMUNES, ...AGUA },
  cima: { ...COMUNES, ...MAQUINAS, ...CAPATAZ },
  salas: { ...COMUNES, ...AGUA, ...SALAS },
} satisfies Record<string, Record<number, Efecto>>

const QTN_PROGRAMAS = 0x800

/** An effect bank: a record for each id from 128 on, then the programs. */
export function qtn(efectos: Record<number, Efecto>): Uint8Array {
  const fichas = new Uint8Array(QTN_PROGRAMAS)
  const programas: Uint8Array[] = []
  let fin = 0
  for (const [id, e] of Object.entries(efectos)) {
    const p = (Number(id) - 128) * 16
    fichas.set([e.pri, e.pistas.length, e.kind, e.grupo], p)
    e.pistas.forEach((pista, k) => {
      const bytes = pista.programa()
      fichas.set([fin & 0xff, (fin >> 8) & 0xff, fin >> 16], p + 4 + k * 4)
      programas.push(bytes)
      fin += bytes.length
    })
  }
  return unir([fichas, ...programas])
}

/** The resident table, as the pack holds it. */
export const tablaResidente = () =>
  Object.fromEntries(
    Object.entries(RESIDENTES).map(([id, e]) => [
      id,
      { pri: e.pri, kind: e.kind, character: e.grupo, pistas: e.pistas.map(p => [...p.programa()]) },
    ]),
  )
