// The score. One theme of five notes runs through every song: D F E A G. Calm songs carry it on slow bells
// over a drone, alerts double its speed over drums.

import { cajita, perdida, sala } from './canciones_salas'
import { I, T } from './instrumentos'
import { type Cancion, cancion, type Pista } from './partitura'
import { RESPUESTA, TEMA, TEMA_RAPIDO } from './tema'

/**
 * A part as a function: it takes a track to which the caller has already given volume and pan,
 * writes its notes on it and hands it back. So one part can stand twice in a song, once plain and
 * once through eco. A part meant for that sets neither volume nor pan itself, because its own
 * setting would come after that of eco and undo it.
 */
type Voz = (p: Pista) => Pista

/** The same part once more, later, softer and from the other side. */
const eco =
  (parte: Voz, semicorcheas: number, volumen: number, pan: number): Voz =>
  p =>
    parte(p.silencio(semicorcheas).volumen(volumen).pan(pan))

// --- salina: ponds under the moon ---

const salina = (): Cancion => {
  // The instrument and the touch stand before desdeAqui, outside the loop, and so does the rest
  // that eco puts in front: the echo waits once and then stays three sixteenths behind. Within the
  // loop, that rest would make each pass three sixteenths longer than those of the other tracks,
  // and the echo would drift away. The row after the theme lasts 16 + 8 + 8 + 32 = 64; a note
  // without a number keeps the length of the one before it.
  const campanas: Voz = p =>
    p
      .instrumento(I.campana)
      .toque(104, 99)
      .desdeAqui()
      .notas(TEMA)
      .notas('-:16 D5:8? A4? -:32')
      .notas(RESPUESTA)
      .notas('-:32 A5:8? G5:8? D5:16?')
      .sinFin()
  // Each track loops by itself, so they stay together only through their lengths: 16 bars, 256
  // sixteenths. The bass has 64 + 32 + 32 + 64 + 32 + 32, the water two rows of 42 + 4 + 82 and 70
  // + 8 + 50. In the strings and the wind the first volume is set after desdeAqui and so belongs
  // to the loop: each pass starts soft again instead of where the last one ended.
  return cancion(
    62,
    p => campanas(p.volumen(190).pan(-4)),
    eco(campanas, 3, 62, 11),
    p =>
      p
        .instrumento(I.contrabajo)
        .volumen(205)
        .toque(112, 98)
        .desdeAqui()
        .notas('D2:64 Bb1:32 C2:32 A1:64 Bb1:32 C2:32')
        .sinFin(),
    p =>
      p
        .instrumento(I.cuerdas)
        .pan(-9)
        .toque(74, 97)
        .desdeAqui()
        .volumen(60)
        .notas('-:32')
        .hasta(150, 40)
        .notas('A3:32 F3:32')
        .hasta(60, 30)
        .notas('G3:32')
        .hasta(140, 40)
        .notas('E3:32 C4:32 D4:32 E4:32')
        .sinFin(),
    p =>
      p
        .instrumento(I.cuerdas)
        .pan(9)
        .toque(66, 97)
        .desdeAqui()
        .volumen(50)
        .notas('-:64')
        .hasta(130, 40)
        .notas('D4:32 E4:32 A3:64 F4:32 G4:32')
        .sinFin(),
    // Wind over the dykes.
    p =>
      p
        .instrumento(I.viento)
        .toque(90, 99)
        .desdeAqui()
        .volumen(20)
        .pan(-12)
        .panHasta(12, 40)
        .hasta(120, 40)
        .notas('C4:40')
        .hasta(20, 40)
        .notas('_:40 -:24')
        .panHasta(-10, 40)
        .hasta(95, 36)
        .notas('G3:40')
        .hasta(15, 40)
        .notas('_:40 -:72')
        .sinFin(),
    // Water, seldom.
    p =>
      p
        .volumen(120)
        .pan(7)
        .toque(70)
        .desdeAqui()
        .golpes(`${'.'.repeat(42)}g..g${'.'.repeat(82)}`, T)
        .golpes(`${'.'.repeat(70)}G......g${'.'.repeat(50)}`, T)
        .sinFin(),
  )
}

/**
 * Eight bars, 128 sixteenths. Some tracks are shorter: the bass and the row of H have one bar of
 * 16, the row of T has 3 x 16 + 16 = 64. As these divide 128, all meet again at the start of the
 * theme. In the drum rows each letter or dot is a sixteenth, and the upright bars take no time.
 * ostinato is a const further down, so this function can't be called before the module has been
 * evaluated.
 */
const salinaAlerta = (): Cancion =>
  cancion(
    137,
    p => ostinato(p, 'D2:2 D2 D3! D2 F2 D2 C3! A1'),
    p =>
      p
        .volumen(172)
        .toque(118)
        .desdeAqui()
        .veces(7, q => q.golpes('K...|..K.|K...|....', T))
        .golpes('K...|..K.|K.K.|KKKK', T)
        .sinFin(),
    p =>
      p
        .volumen(145)
        .pan(3)
        .toque(110)
        .desdeAqui()
        .veces(7, q => q.golpes('....|S...|....|S..s', T))
        .golpes('....|S...|..s.|SsSS', T)
        .sinFin(),
    p => p.volumen(92).pan(-6).toque(92).desdeAqui().golpes('H.h.|H.hh|H.h.|H.o.', T).sinFin(),
    p =>
      p
        .volumen(142)
        .pan(8)
        .toque(110)
        .desdeAqui()
        .veces(3, q => q.golpes('T..t|..T.|....|T.t.', T))
        .golpes('T..t|..T.|tttt|TTtt', T)
        .sinFin(),
    // The theme, doubled in speed, on strings in octaves with a bell on top.
    p =>
      p
        .instrumento(I.arcos)
        .volumen(137)
        .pan(-5)
        .toque(112, 88)
        .desdeAqui()
        .notas(`${TEMA_RAPIDO} ${TEMA_RAPIDO}`)
        .notas('A4:2 C5 E5:4 D5:3 C5:1 _:4 D5:2 E5 F5:4 G5:8')
        .notas(`${TEMA_RAPIDO} ${TEMA_RAPIDO}`)
        .notas('Bb5:4 A5 G5 F5 E5:4 C5 D5:8')
        .sinFin(),
    p =>
      p
        .instrumento(I.arcos)
        .volumen(115)
        .pan(6)
        .toque(104, 88)
        .sube(-12)
        .desdeAqui()
        .notas(`${TEMA_RAPIDO} ${TEMA_RAPIDO}`)
        .notas('A4:2 C5 E5:4 D5:3 C5:1 _:4 D5:2 E5 F5:4 G5:8')
        .notas(`${TEMA_RAPIDO} ${TEMA_RAPIDO}`)
        .notas('D5:4 D5 Bb4 Bb4 C5:4 C5 A4:8')
        .sinFin(),
    p =>
      p
        .instrumento(I.metales)
        .volumen(126)
        .toque(112, 80)
        .desdeAqui()
        .notas('D3:6! -:10 -:16 C3:6! -:10 -:8 C3:4 E3')
        .notas('D3:6! -:10 -:16 Bb2:12! C3:4 A2:8 C3:8')
        .sinFin(),
    p =>
      p
        .instrumento(I.campana)
        .volumen(115)
        .pan(10)
        .toque(96, 99)
        .desdeAqui()
        .notas('D6:32 A5:32 D6:32 -:16 E6:16')
        .sinFin(),
  )

/** A driving bass line of one bar, repeated for ever. */
const ostinato = (p: Pista, compas: string, volumen = 215): Pista =>
  p.instrumento(I.bajo).volumen(volumen).toque(108, 78).desdeAqui().notas(compas).sinFin()

// --- bombas: a house that breathes ---

const bombas = (): Cancion =>
  cancion(
    83,
    // The great pump: down, hiss, up.
    p => p.volumen(205).toque(108).desdeAqui().golpes('E.......|.....e..', T).sinFin(),
    p =>
      p.volumen(95).pan(10).toque(90).desdeAqui().golpes('......v.|........|......v.|....v...', T).sinFin(),
    p =>
      p
        .volumen(100)
        .pan(-11)
        .toque(80)
        .desdeAqui()
        .golpes('..........c.....|................|..........c..c..|................', T)
        .sinFin(),
    p =>
      p
        .instrumento(I.marimba)
        .volumen(128)
        .pan(5)
        .toque(92, 90)
        .desdeAqui()
        .veces(4, q => q.notas('D3:2 A3 D4 A3? E4 A3 D4? A3'))
        .veces(2, q => q.notas('Bb2:2 F3 D4 F3? E4 F3 D4? F3'))
        .veces(2, q => q.notas('C3:2 G3 E4 G3? D4 G3 E4? G3'))
        .sinFin(),
    p =>
      p
        .instrumento(I.campana)
        .volumen(165)
        .pan(-5)
        .toque(100, 99)
        .desdeAqui()
        .notas('-:64')
        .notas(TEMA)
        .notas('-:64')
        .sube(-12)
        .notas(TEMA)
        .sube(0)
        .sinFin(),
    p =>
      p
        .instrumento(I.contrabajo)
        .volumen(190)
        .toque(108, 97)
        .desdeAqui()
        .notas('D2:64 Bb1:32 C2:32')
        .sinFin(),
    p =>
      p
        .instrumento(I.coro)
        .volumen(90)
        .pan(8)
        .toque(80, 97)
        .desdeAqui()
        .notas('-:64 F3:32 E3:32 -:32 A3:32 D4:32 C4:32')
        .sinFin(),
  )

/**
 * Eight bars: two to listen, four to run, one in which everything stops but the pump. The first two tracks are all
 * that is left while they search.
 */
const bombasAlerta = (): Cancion =>
  cancion(
    145,
    p =>
      p
        .instrumento(I.bajo)
        .volumen(193)
        .toque(106, 78)
        .desdeAqui()
        .veces(3, q =>
          q.notas('D2:3 D2:1 D3:2! -:2 F2:3 F2:1 E2:2! -:2').notas('D2:3 D2:1 D3:2! -:2 C2:4! -:4'),
        )
        .notas('D2:6! -:10 Bb1:4 Bb1 C2! C2')
        .sinFin(),
    p => p.volumen(188).toque(108).desdeAqui().golpes('E...|....|.e..|....', T).sinFin(),
    p =>
      p
        .volumen(199)
        .toque(116)
        .desdeAqui()
        .notas('-:32')
        .veces(4, q => q.golpes('K..k|..K.|K...|..K.', T))
        .golpes('K...|....|....|....', T)
        .golpes('K...|K...|K.K.|KKKK', T)
        .sinFin(),
    // What stood about in the hall is now the drum kit.
    p =>
      p
        .volumen(141)
        .pan(-8)
        .toque(108)
        .desdeAqui()
        .golpes('....|....|....|..C.', T)
        .golpes('....|....|.C..|..c.', T)
        .veces(2, q => q.golpes('..C.|....|.C..|....', T).golpes('..C.|..C.|.C.c|C...', T))
        .golpes('C...|....|....|....', T)
        .golpes('....|..C.|..C.|C.Cc', T)
        .sinFin(),
    p =>
      p
        .volumen(169)
        .pan(4)
        .toque(110)
        .desdeAqui()
        .notas('-:32')
        .veces(3, q => q.golpes('....|S...|....|S...', T))
        .golpes('....|S...|..s.|S.ss', T)
        .notas('-:16')
        .golpes('....|....|..s.|SsSS', T)
        .sinFin(),
    p =>
      p
        .volumen(90)
        .pan(9)
        .toque(88)
        .desdeAqui()
        .notas('-:32')
        .veces(4, q => q.golpes('h.H.|h.H.|h.H.|h.V.', T))
        .notas('-:32')
        .sinFin(),
    p =>
      p
        .instrumento(I.metales)
        .volumen(158)
        .pan(-4)
        .toque(110, 84)
        .sube(-12)
        .desdeAqui()
        .notas('-:32')
        .veces(2, q => q.notas(TEMA_RAPIDO))
        .notas('D5:6! C5:2 A4:8 F5:6! E5:2 C5:8')
        .notas('-:24 E5:4 C5')
        .sinFin(),
    p =>
      p
        .instrumento(I.marimba)
        .volumen(124)
        .pan(7)
        .toque(100, 90)
        .desdeAqui()
        .notas('-:64')
        .veces(2, q => q.notas('D5:1 A4 D5 F5 -:4 E5:1 C5 E5 A5 -:4'))
        .notas('-:32')
        .sinFin(),
    p =>
      p
        .instrumento(I.arcos)
        .volumen(105)
        .pan(10)
        .toque(92, 92)
        .desdeAqui()
        .notas('A4:32 -:32 A4:32 Bb4:16 C5:16')
        .sinFin(),
  )

// --- vivero: glass and leaves, in three ---

/** The theme in 3/4: six bars of 12 sixteenths. */
const TEMA_VALS = 'D5:8 F5:4 E5:12 A5:8 G5:4 _:12 -:24'

/**
 * A bar has 12 sixteenths here, not 16, so rows from most other songs don't fit. The glass rests
 * for 144, which is one pass of the kalimba, and brings the theme in as the kalimba begins its
 * second.
 */
const vivero = (): Cancion => {
  // Two bars from four notes, low to high: twelve notes of 2 sixteenths, 24 in all. The first
  // carries the length and the rest inherit it. D4, A4, E5 and F5 give D4:2 A4 E5! F5 E5 A4? D4 A4
  // E5 F5! E5? A4, so the marks keep their places whatever the chord.
  const arpegio = (a: string, b: string, c: string, d: string) =>
    `${a}:2 ${b} ${c}! ${d} ${c} ${b}? ${a} ${b} ${c} ${d}! ${c}? ${b}`
  // Six patterns, the first two alike: 6 x 24 = 144 sixteenths. Their lowest notes, D D C Bb G A,
  // go with the double bass, which holds D for 48 and each of the others for 24; a changed chord
  // has to change there too.
  const kalimba: Voz = p =>
    p
      .instrumento(I.kalimba)
      .toque(84, 99)
      .desdeAqui()
      .veces(2, q => q.notas(arpegio('D4', 'A4', 'E5', 'F5')))
      .notas(arpegio('C4', 'G4', 'E5', 'G5'))
      .notas(arpegio('Bb3', 'F4', 'D5', 'A5'))
      .notas(arpegio('G3', 'D4', 'B4', 'F5'))
      .notas(arpegio('A3', 'E4', 'C5', 'E5'))
      .sinFin()
  // The longest tracks last 24 bars, 288 sixteenths: the glass has 72 + 72 of rest, 72 of theme
  // and 72 of answer. Kalimba, double bass and water last 144, the water as 50 + 7 + 87, and go
  // round twice in that time. A track of 128, as in the songs in four, would shift against them at
  // each pass.
  return cancion(
    82,
    p => kalimba(p.volumen(150).pan(-7)),
    eco(kalimba, 3, 55, 12),
    p =>
      p
        .instrumento(I.vidrio)
        .volumen(135)
        .pan(4)
        .toque(100, 96)
        .vibrato(30, 40, 20, 40)
        .desdeAqui()
        .notas('-:72')
        .notas('-:72')
        .notas(TEMA_VALS)
        .notas('A5:8 C6:4 Bb5:12 E5:8 D5:4 _:12 -:24')
        .sinFin(),
    p =>
      p
        .instrumento(I.campana)
        .volumen(110)
        .pan(-10)
        .toque(84, 99)
        .desdeAqui()
        .notas('D5:72 -:72 -:48 A5:24 -:48 D6:24')
        .sinFin(),
    p =>
      p
        .instrumento(I.contrabajo)
        .volumen(170)
        .toque(104, 96)
        .desdeAqui()
        .notas('D2:48 C2:24 Bb1:24 G1:24 A1:24')
        .sinFin(),
    p =>
      p
        .instrumento(I.flauta)
        .volumen(105)
        .pan(10)
        .toque(88, 94)
        .vibrato(36, 44, 26, 30)
        .desdeAqui()
        .notas('-:36 A4:12 D5:24 -:72 -:72 -:48 E5:8 D5:4 C5:12')
        .sinFin(),
    p =>
      p
        .volumen(85)
        .pan(12)
        .toque(70)
        .desdeAqui()
        .golpes(`${'.'.repeat(50)}g.....g${'.'.repeat(87)}`, T)
        .sinFin(),
  )
}

/**
 * Eight bars of 12 sixteenths, 96 in all; the shorter tracks repeat after 12, 24 or 48 and so end
 * with the longer ones. The bass marks every third of its notes of 2, which cuts the bar into 6 +
 * 6, and the first drum row has its K and T on the same places, 0 and 6. The harp has four times
 * 24, the last of them half a rest.
 */
const viveroAlerta = (): Cancion =>
  cancion(
    150,
    // Two groups of three in each bar.
    p => ostinato(p, 'D2:2 D2 A2! D2 F2 E2! C2 C2 G2! C2 E2 G2!'),
    p => p.volumen(142).toque(118).desdeAqui().golpes('K.....T.t.t.|K...k.T.t.tt', T).sinFin(),
    p => p.volumen(99).pan(-7).toque(106).desdeAqui().golpes('m.M.m.m.M.m.', T).sinFin(),
    p => p.volumen(112).pan(6).toque(106).desdeAqui().golpes('......R.....|......R...rr', T).sinFin(),
    p =>
      p
        .instrumento(I.arpa)
        .volumen(129)
        .pan(-5)
        .toque(114, 90)
        .desdeAqui()
        .veces(2, q => q.notas('D5:2 F5 E5:2! A5 G5:4 C5:2 E5 D5:2! G5 E5:4'))
        .notas('F5:2 A5 G5:2! C6 A5:4 E5:2 G5 F5:2! D5 E5:4')
        .notas('D5:2 F5 E5:2! A5 G5:4 -:12')
        .sinFin(),
    p =>
      p
        .instrumento(I.vidrio)
        .volumen(92)
        .pan(8)
        .toque(104, 96)
        .desdeAqui()
        .notas('D6:12 C6:12 D6:12 E6:12 F6:12 E6:12 D6:24')
        .sinFin(),
    p =>
      p
        .instrumento(I.arcos)
        .volumen(109)
        .pan(3)
        .toque(108, 70)
        .desdeAqui()
        .notas('D4:2 D4 D4! D4 D4 D4! E4 E4 E4! E4 E4 E4!')
        .notas('F4:2 F4 F4! F4 F4 F4! G4 G4 G4! E4 E4 E4!')
        .sinFin(),
    p =>
      p
        .instrumento(I.kalimba)
        .volumen(90)
        .pan(11)
        .toque(98, 99)
        .desdeAqui()
        .notas('A5:1 D6 A5 F5 D5 F5 A5 D6 A5 F5 D5 F5 G5 C6 G5 E5 C5 E5 G5 C6 G5 E5 C5 E5')
        .sinFin(),
  )

// --- torre: time runs up the stairs ---

const torre = (): Cancion =>
  cancion(
    60,
    p => p.volumen(65).pan(6).toque(84).desdeAqui().golpes('i...i...', T).sinFin(),
    p =>
      p
        .instrumento(I.coro)
        .volumen(92)
        .pan(-8)
        .toque(88, 97)
        .desdeAqui()
        .notas('D3:32 F3:32 F3:32 A3:32 G3:32 F3:32 E3:64')
        .sinFin(),
    p =>
      p
        .instrumento(I.coro)
        .volumen(81)
        .pan(8)
        .toque(84, 97)
        .desdeAqui()
        .notas('A3:32 A3:32 C4:32 C4:32 B3:32 D4:32 C#4:64')
        .sinFin(),
    // The bass climbs one floor after the other.
    p =>
      p
        .instrumento(I.contrabajo)
        .volumen(148)
        .toque(112, 97)
        .desdeAqui()
        .notas('D2:32 D2:32 F2:64 G2:32 Bb2:32 A2:32 A1:32')
        .sinFin(),
    p =>
      p
        .instrumento(I.campana)
        .volumen(130)
        .toque(104, 99)
        .sube(-12)
        .desdeAqui()
        .notas('-:64')
        .notas(TEMA)
        .notas('-:64')
        .notas('E5:8? G5? E5:16? A5:32?')
        .sinFin(),
    p =>
      p
        .instrumento(I.campana)
        .volumen(76)
        .pan(11)
        .toque(92, 99)
        .desdeAqui()
        .notas('-:64')
        .notas('-:4 D6:8 F6 E6:16 A6:12 G6:16')
        .notas('-:64 -:64')
        .sinFin(),
    p =>
      p
        .volumen(108)
        .toque(96)
        .desdeAqui()
        .golpes(`T..t${'.'.repeat(60)}`, T)
        .sinFin(),
  )

/**
 * Sixteen bars: the theme, its answer, two bars in which only the bass and the clock go on, and the theme an octave
 * higher.
 */
const torreAlerta = (): Cancion => {
  /** One bar of the bass: five blows on its root, and two steps on. */
  const corre = (raiz: string, sigue: string) =>
    `${raiz}:2 ${raiz} ${raiz}! ${raiz} ${raiz} ${raiz}! ${sigue}`
  /** One bar of strings over a root and its fifth, and the way down. */
  const remolino = (a: string, b: string, baja: string) =>
    `${a}:1 ${a} ${b} ${a} ${a} ${b} ${a} ${a} ${b} ${a} ${a} ${b} ${baja}`
  // remolino plays root, root, fifth four times and adds the way down: D5:1 D5 A5 D5 D5 A5 D5 D5
  // A5 D5 D5 A5 G5 F5 E5 C5, sixteen notes of one sixteenth. Its last argument must hold exactly
  // four notes, or the bar no longer fills 16. This bar opens the strings and comes back after
  // their rest.
  const enRe = remolino('D5', 'A5', 'G5 F5 E5 C5')
  // For bars 7, 8 and 14, where the bass has its figure on C2.
  const enDo = remolino('C5', 'G5', 'F5 E5 D5 B4')
  // All but the clock, whose one bar repeats, write out 256 sixteenths. Bars 9 and 10 are the gap:
  // the row of S rests for 28 and leads back in with four strokes, the bass goes on with its bar
  // on D, and the others rest for 32. Whoever moves the gap must do so in each track. In the
  // brass, sube(-9) lifts the theme three semitones above sube(-12), from D to F, as the bass goes
  // to F; after the gap, sube(0) puts it an octave above its first entry.
  return cancion(
    150,
    p =>
      p
        .instrumento(I.bajo)
        .volumen(140)
        .toque(108, 78)
        .desdeAqui()
        .veces(2, q => q.notas(corre('D2', 'F2 E2')))
        .veces(2, q => q.notas(corre('F2', 'Ab2 G2')))
        .veces(2, q => q.notas(corre('A1', 'C2 B1')))
        .veces(2, q => q.notas(corre('C2', 'E2 D2')))
        .veces(4, q => q.notas(corre('D2', 'F2 E2')))
        .notas(corre('Bb1', 'D2 C2'))
        .notas(corre('C2', 'E2 D2'))
        .veces(2, q => q.notas(corre('A1', 'C#2 E2')))
        .sinFin(),
    p =>
      p
        .volumen(144)
        .toque(122)
        .desdeAqui()
        .veces(8, q => q.golpes('K.K.|..K.|K.K.|..kk', T))
        .notas('-:32')
        .veces(5, q => q.golpes('K.K.|..K.|K.K.|..kk', T))
        .golpes('K.K.|K.K.|KKKK|KKKK', T)
        .sinFin(),
    // The clock never stops.
    p => p.volumen(78).pan(8).toque(100).desdeAqui().golpes('i.ii|I.ii|i.ii|I.ii', T).sinFin(),
    p =>
      p
        .volumen(125)
        .pan(-3)
        .toque(116)
        .desdeAqui()
        .veces(4, q => q.golpes('....|S...|....|S...|....|S...|....|S.sS', T))
        .notas('-:28')
        .golpes('ssSS', T)
        .veces(2, q => q.golpes('....|S...|....|S...|....|S...|....|S.sS', T))
        .golpes('....|S...|....|S...|S.s.|S.s.|SsSs|SSSS', T)
        .sinFin(),
    p =>
      p
        .volumen(132)
        .pan(5)
        .toque(116)
        .desdeAqui()
        .notas('-:64')
        .veces(2, q => q.golpes('T...|....|T..t|..t.|T...|....|T.tt|tTtT', T))
        .notas('-:32')
        .veces(3, q => q.golpes('T...|....|T..t|..t.|T...|....|T.tt|tTtT', T))
        .sinFin(),
    p =>
      p
        .instrumento(I.metales)
        .volumen(119)
        .pan(-6)
        .toque(116, 90)
        .desdeAqui()
        .sube(-12)
        .veces(2, q => q.notas(TEMA_RAPIDO))
        .sube(-9)
        .veces(2, q => q.notas(TEMA_RAPIDO))
        .sube(-12)
        .veces(2, q => q.notas('A4:2 C5 E5:4 D5:3 C5:1 _:4'))
        .notas('A4:2 C5 E5:4 D5:3 C5:1 _:4 E5:2 D5 C5:4 G4:8')
        .notas('-:32')
        .sube(0)
        .veces(4, q => q.notas(TEMA_RAPIDO))
        .sube(-12)
        .notas('A5:6! G5:2 F5:8 E5:16')
        .sinFin(),
    p =>
      p
        .instrumento(I.arcos)
        .volumen(106)
        .pan(7)
        .toque(110, 86)
        .desdeAqui()
        .veces(2, q => q.notas(enRe))
        .veces(2, q => q.notas(remolino('F5', 'C6', 'Bb5 Ab5 G5 Eb5')))
        .veces(2, q => q.notas(remolino('A4', 'E5', 'D5 C5 B4 G4')))
        .veces(2, q => q.notas(enDo))
        .notas('-:32')
        .veces(2, q => q.notas(enRe))
        .notas(remolino('Bb4', 'F5', 'A5 G5 F5 D5'))
        .notas(enDo)
        .veces(2, q => q.notas(remolino('A4', 'E5', 'G5 F5 E5 C#5')))
        .sinFin(),
    p =>
      p
        .instrumento(I.coro)
        .volumen(109)
        .pan(-2)
        .toque(108, 94)
        .desdeAqui()
        .notas('A4:32 C5:32 E4:32 G4:32 -:32 A4:32 D5:16 E5:16 C#5:32')
        .sinFin(),
    p =>
      p
        .instrumento(I.campana)
        .volumen(102)
        .pan(3)
        .toque(106, 99)
        .desdeAqui()
        .notas('D5:32 F5:32 A4:32 C5:32 -:32 D5:32 D5:16 G5:16 A5:32')
        .sinFin(),
  )
}

/** Odrel: the theme turned upside down. */
const REVES = 'D5:4 B4 C5:8 G4:6 A4:2 _:8'
/**
 * The theme's steps of +3, -1, +5 and -2 semitones become -3, +1, -5 and +2 in REVES: D B C G A.
 * The brass plays it twice, an octave below what is written, and the marimba starts its bar with
 * the same five notes, evenly, before it goes on to B, C and G#.
 */
const odrel = (): Cancion => {
  // Eight bars: REVES has 4 + 4 + 8 + 6 + 2 + 8 = 32 sixteenths, twice that is 64, and the two
  // rows after it add 32 each. The choir fills the same 128 with four notes of 32; bass, drums and
  // marimba repeat each bar. The 183 replaces the volume of 215 that ostinato takes by default.
  return cancion(
    118,
    p => ostinato(p, 'D2:4! -:2 D2:2 D2:4 C2:2 B1:2', 183),
    p => p.volumen(162).toque(120).desdeAqui().golpes('E...|....|E.e.|....', T).sinFin(),
    p => p.volumen(138).toque(112).pan(-5).desdeAqui().golpes('....|C...|....|C.c.', T).sinFin(),
    p => p.volumen(94).pan(9).toque(104).desdeAqui().golpes('....|..V.|....|....', T).sinFin(),
    p =>
      p
        .instrumento(I.metales)
        .volumen(145)
        .pan(-3)
        .toque(118, 92)
        .sube(-12)
        .desdeAqui()
        .notas(REVES)
        .notas(REVES)
        .notas('F5:8! E5:8 D5:8 B4:8')
        .notas('D5:16! -:16')
        .sinFin(),
    p =>
      p
        .instrumento(I.coro)
        .volumen(116)
        .pan(7)
        .toque(104, 95)
        .desdeAqui()
        .notas('A4:32 G#4:32 A4:32 B4:32')
        .sinFin(),
    p =>
      p
        .instrumento(I.marimba)
        .volumen(109)
        .pan(11)
        .toque(100, 90)
        .desdeAqui()
        .notas('D4:2 B3 C4 G3 A3 B3 C4 G#3')
        .sinFin(),
  )
}

/** Odrel in the dark: a heart, a step, and the same five notes far away. */
const odrelOscuro = (): Cancion =>
  cancion(
    74,
    p => p.volumen(195).toque(120).desdeAqui().golpes('K..k|....|....|....', T).sinFin(),
    p =>
      p
        .volumen(120)
        .pan(6)
        .toque(100)
        .desdeAqui()
        .golpes(`${'.'.repeat(28)}C...`, T)
        .sinFin(),
    p =>
      p.instrumento(I.contrabajo).volumen(215).toque(114, 99).desdeAqui().notas('D2:32 C2:16 B1:16').sinFin(),
    p =>
      p
        .instrumento(I.campana)
        .volumen(150)
        .pan(-6)
        .toque(96, 99)
        .sube(-12)
        .desdeAqui()
        .notas(REVES)
        .notas('-:32')
        .sinFin(),
    p =>
      p
        .instrumento(I.cuerdas)
        .pan(9)
        .toque(70, 98)
        .desdeAqui()
        .volumen(50)
        .hasta(130, 40)
        .notas('A3:32')
        .hasta(50, 40)
        .notas('G#3:32')
        .sinFin(),
  )

// --- camino: the last truck, at dawn ---

/**
 * A gallop with the sun in it. Eight bars of road; the theme in long notes, and its answer turns to the major; eight
 * bars in which they catch up; the theme once more, over everything.
 */
const camino = (): Cancion => {
  // One bar of bass for each root, in the lengths 2 1 1 2 1 1 2 1 1 2 2, which make 16; the last
  // note inherits its 2. Eight roots are thus a phrase of 128. Each bar begins with a length of
  // its own, so nothing carries over from the bar before and the roots can stand in any order.
  // rasgueo has the same lengths, so harp and bass strike together.
  const galope = (...raices: string[]) =>
    raices.map(r => `${r}:2! ${r}:1 ${r} ${r}:2 ${r}:1 ${r} ${r}:2! ${r}:1 ${r} ${r}:2 ${r}`).join(' ')
  /** A chord of four notes, up and down within a bar. */
  const rasgueo = (...acordes: [string, string, string, string][]) =>
    acordes
      .map(([a, b, c, d]) => `${a}:2 ${b}:1 ${c} ${d}:2 ${c}:1 ${b} ${a}:2 ${b}:1 ${c} ${d}:2 ${b}`)
      .join(' ')
  // Chords for rasgueo, low to high; in all seven the outer notes are an octave apart. The tuple
  // type is needed, since a plain array would be string[], which rasgueo doesn't take. This one, D
  // minor, gives D4:2 F4:1 A4 D5:2 A4:1 F4 D4:2 F4:1 A4 D5:2 F4.
  const re: [string, string, string, string] = ['D4', 'F4', 'A4', 'D5']
  const sib: [string, string, string, string] = ['Bb3', 'D4', 'F4', 'Bb4']
  const dom: [string, string, string, string] = ['C4', 'E4', 'G4', 'C5']
  // F major with its fifth at the bottom; the root comes from the bass, which has F2 in the same
  // bars.
  const fa: [string, string, string, string] = ['C4', 'F4', 'A4', 'C5']
  // G major, with its third in the outer notes, for the second and the last phrase.
  const sol: [string, string, string, string] = ['B3', 'D4', 'G4', 'B4']
  // G minor: sol with Bb instead of B, used in the third phrase alone.
  const solm: [string, string, string, string] = ['Bb3', 'D4', 'G4', 'Bb4']
  // A major. Its C# lies a semitone under D and closes the third and the fourth phrase, each time
  // ahead of a bar on D.
  const la: [string, string, string, string] = ['C#4', 'E4', 'A4', 'C#5']
  // Four phrases of eight bars, 512 sixteenths. Bass and harp are written phrase by phrase, and
  // their lists have to agree: D D Bb C D F C C in the bass is re re sib dom re fa dom dom in the
  // harp. Strings, brass and bell wait for their turn with rests of 128, a whole phrase each. In
  // the brass, sube(-7) puts the short theme five semitones above sube(-12), from D to G, just
  // where harp and bass go to G.
  return cancion(
    138,
    p =>
      p
        .instrumento(I.bajo)
        .volumen(162)
        .toque(104, 74)
        .desdeAqui()
        .notas(galope('D2', 'D2', 'Bb1', 'C2', 'D2', 'F2', 'C2', 'C2'))
        .notas(galope('D2', 'C2', 'F2', 'C2', 'F2', 'G2', 'C2', 'G1'))
        .notas(galope('D2', 'D2', 'G1', 'G1', 'Bb1', 'Bb1', 'A1', 'A1'))
        .notas(galope('D2', 'C2', 'F2', 'C2', 'F2', 'G2', 'A1', 'A1'))
        .sinFin(),
    p =>
      p
        .volumen(166)
        .toque(114)
        .desdeAqui()
        .veces(15, q => q.golpes('K...|..k.|K...|..k.', T))
        .golpes('K...|..k.|K.K.|K.KK', T)
        .veces(7, q => q.golpes('K..k|..K.|K..k|..K.', T))
        .golpes('K.K.|K.K.|KKKK|....', T)
        .veces(8, q => q.golpes('K...|..k.|K...|..k.', T))
        .sinFin(),
    p => p.volumen(114).pan(-8).toque(96).desdeAqui().golpes('M.mm|m.mm|M.mm|m.mm', T).sinFin(),
    p =>
      p
        .volumen(135)
        .pan(5)
        .toque(106)
        .desdeAqui()
        .notas('-:128')
        .veces(8, q => q.golpes('....|R...|....|R..r', T))
        .veces(8, q => q.golpes('....|S..s|....|S.ss', T))
        .veces(8, q => q.golpes('....|S...|....|S..r', T))
        .sinFin(),
    p =>
      p
        .instrumento(I.arpa)
        .volumen(144)
        .pan(8)
        .toque(98, 96)
        .desdeAqui()
        .notas(rasgueo(re, re, sib, dom, re, fa, dom, dom))
        .notas(rasgueo(re, dom, fa, dom, fa, sol, dom, sol))
        .notas(rasgueo(re, re, solm, solm, sib, sib, la, la))
        .notas(rasgueo(re, dom, fa, dom, fa, sol, la, la))
        .sinFin(),
    p =>
      p
        .instrumento(I.arcos)
        .volumen(162)
        .pan(-6)
        .toque(112, 96)
        .desdeAqui()
        .notas('-:128')
        .notas(TEMA)
        .notas(RESPUESTA)
        .notas('-:128')
        .notas(TEMA)
        .notas('A4:8 C5 B4:16 E5:12 C#5:4 _:16')
        .sinFin(),
    // They catch up: the theme in one bar, and higher from chord to chord.
    p =>
      p
        .instrumento(I.metales)
        .volumen(144)
        .pan(4)
        .toque(114, 88)
        .sube(-12)
        .desdeAqui()
        .notas('-:128 -:128')
        .veces(2, q => q.notas(TEMA_RAPIDO))
        .sube(-7)
        .veces(2, q => q.notas(TEMA_RAPIDO))
        .sube(-12)
        .notas('F5:4! D5 Bb4:8 F5:4! G5 A5:8 E5:4! C#5 A4:8 E5:16!')
        .notas(TEMA)
        .notas('A4:8 C5 B4:16 E5:12 C#5:4 _:16')
        .sinFin(),
    p =>
      p
        .instrumento(I.coro)
        .volumen(115)
        .pan(-3)
        .toque(96, 96)
        .desdeAqui()
        .notas('-:64 A4:16 C5:16 G4:32')
        .notas('A4:16 G4 A4 G4 C5 B4 C5 B4')
        .notas('A4:32 D4:32 D5:32 C#5:32')
        .notas('A4:16 G4 A4 G4 C5 D5 E5:32')
        .sinFin(),
    p =>
      p
        .instrumento(I.campana)
        .volumen(130)
        .pan(10)
        .toque(100, 99)
        .desdeAqui()
        .notas('D5:32 -:32 D5:16 F5:16 G5:32')
        .notas('-:128 -:128')
        .notas('D6:32 C6:32 A5:16 B5:16 A5:32')
        .sinFin(),
  )
}

// --- title and credits ---

const titulo = (): Cancion => {
  // The rests of 64 after theme and answer are part of the loop; without them the bells would run
  // ahead of bass and harp, which last 256. Volume and pan are left out because eco plays this
  // part too.
  const campanas: Voz = p =>
    p
      .instrumento(I.campana)
      .toque(108, 99)
      .desdeAqui()
      .notas(TEMA)
      .notas('-:64')
      .notas(RESPUESTA)
      .notas('-:64')
      .sinFin()
  // Sixteen bars. The harp has one bar of eight notes in each row and repeats them 4, 2, 2, 4, 2
  // and 2 times; the bass holds the same roots, 64 for four bars and 32 for two, so the two change
  // together. The echo comes 4 sixteenths later, a quarter note, at volume 70 against 195.
  return cancion(
    70,
    p => campanas(p.volumen(195)),
    eco(campanas, 4, 70, -12),
    p =>
      p
        .instrumento(I.contrabajo)
        .volumen(190)
        .toque(108, 97)
        .desdeAqui()
        .notas('D2:64 Bb1:32 C2:32 F2:64 C2:32 A1:32')
        .sinFin(),
    p =>
      p
        .instrumento(I.arpa)
        .volumen(140)
        .pan(8)
        .toque(88, 99)
        .desdeAqui()
        .veces(4, q => q.notas('D3:2 A3 D4 F4 A4 F4 D4 A3'))
        .veces(2, q => q.notas('Bb2:2 F3 Bb3 D4 F4 D4 Bb3 F3'))
        .veces(2, q => q.notas('C3:2 G3 C4 E4 G4 E4 C4 G3'))
        .veces(4, q => q.notas('F3:2 A3 C4 F4 A4 F4 C4 A3'))
        .veces(2, q => q.notas('C3:2 G3 C4 E4 G4 E4 C4 G3'))
        .veces(2, q => q.notas('A2:2 E3 A3 C#4 E4 C#4 A3 E3'))
        .sinFin(),
    p =>
      p
        .instrumento(I.cuerdas)
        .volumen(120)
        .pan(-9)
        .toque(84, 97)
        .desdeAqui()
        .notas('-:64 F4:32 E4:32 A4:64 G4:32 E4:32')
        .sinFin(),
  )
}

/** The credits: the theme whole for the first time. It comes home to D major and ends. */
const creditos = (): Cancion => {
  // Six bars, 96 sixteenths in three lines of 32, the first of them the theme. It is left without
  // an ending: bells and flute each add G5:4 F5 E5:8 D5:16 and so get to 128.
  const melodia = 'D5:4 F5 E5:8 A5:6 G5:2 _:8 F5:4 G5 A5:8 D6:6 C6:2 A5:8 Bb5:4 A5 G5:8 C6:6 Bb5:2 A5:8'
  // No track here has desdeAqui or sinFin, so each plays once and stops. The bells rest for 128
  // while the flute has the melody, and return with F#5 for F5, which turns the theme to the
  // major. Bells, flute, harp, bass and strings all come to 384 sixteenths, the harp as 2 x 128 +
  // 32 + 96. At the end bass and strings hold their note with _:40 while hasta(0, 40) takes the
  // volume away, so the two numbers belong together.
  return cancion(
    98,
    p =>
      p
        .instrumento(I.campana)
        .volumen(190)
        .pan(-3)
        .toque(106, 99)
        .notas(melodia)
        .notas('G5:4 F5 E5:8 D5:16')
        .notas('-:128')
        .notas('D5:4 F#5 E5:8 A5:6 G5:2 _:8 F#5:4 A5 D6:24 D6:64'),
    p =>
      p
        .instrumento(I.flauta)
        .volumen(150)
        .pan(6)
        .toque(100, 95)
        .vibrato(24, 46, 30, 24)
        .silencio(128)
        .notas(melodia)
        .notas('G5:4 F5 E5:8 D5:16')
        .notas('A5:32 D6:32 -:64'),
    p =>
      p
        .instrumento(I.arpa)
        .volumen(165)
        .pan(9)
        .toque(92, 99)
        .veces(2, q => acompañamiento(q))
        .veces(2, q => q.notas('D3:2 A3 D4 F#4 A4 F#4 D4 A3'))
        .notas('G3:2 B3 D4 G4 B4 G4 D4 B3 D3:2 A3 D4 F#4 A4:72'),
    p =>
      p
        .instrumento(I.contrabajo)
        .volumen(200)
        .toque(110, 97)
        .veces(2, q => q.notas('D2:16 C2 Bb1 A1 G1 C2 A1 D2'))
        .notas('D2:32 G1:16 D2:40')
        .hasta(0, 40)
        .notas('_:40'),
    p =>
      p
        .instrumento(I.cuerdas)
        .volumen(70)
        .pan(-10)
        .toque(90, 97)
        .hasta(150, 32)
        .silencio(64)
        .notas('D4:16 E4 C#4 D4')
        .notas('F4:16 G4 F4 E4 D4 E4 C#4 D4')
        .notas('F#4:32 G4:16 F#4:40')
        .hasta(0, 40)
        .notas('_:40'),
    p =>
      p
        .volumen(150)
        .toque(88)
        .silencio(128)
        .veces(8, q => q.golpes('K.......m...m...', T))
        .golpes('T...............................................................', T),
  )
}

/**
 * Eight bars of eight notes of 2, on the roots D C Bb A G C A D that the double bass plays below
 * them in the credits. The fourth bar has C, the seventh C#, which leads to D. Instrument, volume
 * and pan are the caller's, and there is no loop in here, as the harp repeats this twice and then
 * goes on with other notes.
 */
const acompañamiento = (p: Pista): Pista =>
  p
    .notas('D3:2 A3 D4 F4 A4 F4 D4 A3')
    .notas('C3:2 G3 C4 E4 G4 E4 C4 G3')
    .notas('Bb2:2 F3 Bb3 D4 F4 D4 Bb3 F3')
    .notas('A2:2 E3 A3 C4 E4 C4 A3 E3')
    .notas('G2:2 D3 G3 Bb3 D4 Bb3 G3 D3')
    .notas('C3:2 G3 C4 E4 G4 E4 C4 G3')
    .notas('A2:2 E3 A3 C#4 E4 C#4 A3 E3')
    .notas('D3:2 A3 D4 F4 A4 F4 D4 A3')

/** Song files by name. */
export const CANCIONES = {
  salina: { calma: salina, alerta: salinaAlerta },
  bombas: { calma: bombas, alerta: bombasAlerta },
  vivero: { calma: vivero, alerta: viveroAlerta },
  torre: { calma: torre, alerta: torreAlerta, odrel, odrelOscuro },
  camino: { camino },
  titulo: { titulo, creditos },
  /** The engine asks for the first and the third by their numbers. */
  salas: { sala, cajita, perdida },
} satisfies Record<string, Record<string, () => Cancion>>

/**
 * The names of the song files as a union. This depends on satisfies: a type annotation on
 * CANCIONES would widen the keys to string, and a misspelt file would pass.
 */
export type Archivo = keyof typeof CANCIONES
/**
 * The songs of that one file, so that asking for odrel in vivero doesn't compile; at run time
 * indexOf would answer -1 and the number would be 0. The order of the keys counts as well: odrel
 * is the third in torre and has number 3, and a song put before it would make it 4.
 */
export type NombreCancion<A extends Archivo> = keyof (typeof CANCIONES)[A] & string

/** By this number the engine and the stories know a song: its place in the file, from 1 on. */
export const numeroCancion = <A extends Archivo>(archivo: A, nombre: NombreCancion<A>): number =>
  Object.keys(CANCIONES[archivo]).indexOf(nombre) + 1
