// Songs of the practice rooms: what Sabel hums while somebody practises, a music box, and three slow bars for whoever
// was seen.
import { F } from './bancos'
import { I, T } from './instrumentos'
import { type Cancion, cancion } from './partitura'
import { RESPUESTA, TEMA } from './tema'

/** Light on its feet, with a workshop clock behind it: it drives nobody. */
export const sala = (): Cancion =>
  cancion(
    96,
    p =>
      p
        .instrumento(I.flauta)
        .volumen(120)
        .pan(-4)
        .toque(96, 90)
        .desdeAqui()
        .notas('-:64')
        .notas(TEMA)
        .notas(RESPUESTA)
        .notas('-:64')
        .sinFin(),
    p =>
      p
        .instrumento(I.marimba)
        .volumen(160)
        .pan(6)
        .toque(96, 88)
        .desdeAqui()
        .veces(4, q => q.notas('D3:2 -:1 A3 D4:2 A3 F4:2 A3:1 D4 A3:2 C4'))
        .veces(2, q => q.notas('Bb2:2 -:1 F3 D4:2 F3 F4:2 F3:1 D4 F3:2 A3'))
        .veces(2, q => q.notas('C3:2 -:1 G3 E4:2 G3 G4:2 G3:1 E4 G3:2 B3'))
        .sinFin(),
    p =>
      p
        .instrumento(I.bajo)
        .volumen(190)
        .toque(104, 70)
        .desdeAqui()
        .notas('D2:6 D2:2 -:4 A1:4 D2:6 D2:2 -:4 C2:4')
        .notas('D2:6 D2:2 -:4 A1:4 D2:6 D2:2 -:4 C2:4')
        .notas('Bb1:6 Bb1:2 -:4 F2:4 Bb1:6 Bb1:2 -:8')
        .notas('C2:6 C2:2 -:4 G2:4 C2:6 C2:2 -:8')
        .sinFin(),
    p => p.volumen(84).pan(10).toque(84).desdeAqui().golpes('c...|m...|c...|m..m', T).sinFin(),
    p =>
      p
        .volumen(120)
        .pan(-8)
        .toque(90)
        .desdeAqui()
        .golpes('k...|....|..k.|....|k...|....|..k.|..k.', T)
        .sinFin(),
  )

/** One turn of the key: teeth under a pawl, a little higher each time that the spring is tighter. */
const vuelta = (nota: string) => `${nota}:0.33 ${Array(6).fill(nota).join(' ')} -:0.67`

/** Nobody has played it for years. */
export const cajita = (): Cancion =>
  cancion(
    74,
    p =>
      p
        .instrumento(I.kalimba)
        .volumen(230)
        .toque(110, 99)
        .desdeAqui()
        .notas(TEMA)
        .notas(RESPUESTA)
        .notas('-:32')
        .sinFin(),
    p =>
      p
        .instrumento(I.kalimba)
        .volumen(120)
        .pan(7)
        .toque(84, 99)
        .desdeAqui()
        .veces(4, q => q.notas('D4:4 A4 F4 A4'))
        .veces(4, q => q.notas('C4:4 G4 E4 G4'))
        .notas('D4:4 A4 F4 A4 D4:16')
        .sinFin(),
    // It runs down, and somebody winds it up again.
    p =>
      p
        .instrumento(F.clic)
        .volumen(70)
        .pan(4)
        .toque(100, 99)
        .desdeAqui()
        .notas('-:148')
        .notas(['F3', 'F#3', 'G3', 'G#3'].map(vuelta).join(' '))
        .sinFin(),
  )

export const perdida = (): Cancion =>
  cancion(
    58,
    p =>
      p
        .instrumento(I.campana)
        .volumen(150)
        .sube(-12)
        .toque(100, 99)
        .desdeAqui()
        .notas(TEMA)
        .notas('-:32')
        .sinFin(),
    p => p.instrumento(I.contrabajo).volumen(200).toque(108, 98).desdeAqui().notas('D2:48 Bb1:48').sinFin(),
    p => p.instrumento(I.cuerdas).volumen(90).pan(8).toque(80, 97).desdeAqui().notas('F3:48 D3:48').sinFin(),
  )
