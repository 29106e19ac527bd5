// What the harvest figure dances to: the theme as a waltz out of a music box, quiet or wound up too tightly.
import { I, T } from './instrumentos'
import { type Cancion, cancion } from './partitura'

/** Eight bars of three; the theme's five notes open them. */
const VALS = 'D5:4 F5 E5 A5:8 G5:4 F5 E5 D5 E5:12 D5:4 F5 E5 A5:8 C6:4 A#5 G5 F5 D5:12'
const BAJO = 'D3:12 F3 D3 A2 D3 F3 G3 D3'
const ARRIBA = '-:4 F4 A4 -:4 A4 C5 -:4 F4 A4 -:4 E4 G4 -:4 F4 A4 -:4 A4 C5 -:4 A#4 D5 -:4 F4 A4'

const vals = (tempo: number, reloj: string): Cancion =>
  cancion(
    tempo,
    p =>
      p
        .instrumento(I.kalimba)
        .volumen(225)
        .toque(108, 99)
        .desdeAqui()
        .notas(VALS)
        .sube(-12)
        .toque(92)
        .notas(VALS)
        .sube(0)
        .sinFin(),
    p =>
      p
        .instrumento(I.kalimba)
        .volumen(110)
        .pan(7)
        .toque(84, 99)
        .desdeAqui()
        .notas(ARRIBA)
        .notas(ARRIBA)
        .sinFin(),
    p =>
      p.instrumento(I.arpa).volumen(150).pan(-5).toque(96, 96).desdeAqui().notas(BAJO).notas(BAJO).sinFin(),
    p =>
      p
        .volumen(80)
        .pan(10)
        .toque(70)
        .desdeAqui()
        .veces(16, q => q.golpes(reloj, T))
        .sinFin(),
  )

/** For whoever has three minutes, and for whoever has forty seconds. */
export const VALSES = {
  despacio: () => vals(58, 'i...........'),
  deprisa: () => vals(112, 'I...i...i...'),
}
