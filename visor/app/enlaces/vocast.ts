// Ties the radio to the page: when it may open, what it stops, which buttons it names, and how a headset shows it.
import { GUARDADA } from '../../comun/guardadas'
import { guardar, leerSi } from '../../comun/preferencias'
import { registrar } from '../../comun/registro'
import { FPS } from '../../comun/unidades'
import { aparato, nombreAscii, nombreDe, TACTIL, vibrarCuadros } from '../../controles'
import { decir, enIngles, type Frase } from '../../idioma'
import { Sistema } from '../../personajes'
import { sonido } from '../../sonido'
import { type BotonConNombre, ESTADO, Vocast } from '../../vocast'
import { aviso, hayAviso } from '../avisos'
import { fuentesVocastXR } from '../casco/radio'
import { enVR } from '../escena_base'
import { hayRadioCadena } from '../escenas/radio'
import { E, enJuegoReal, miraGrabacion } from '../estado'
import { soltarTeclas } from '../jugador/acciones'
import { pantalla, puede } from '../modos'
import { PASOS, ponerComponente } from '../orden'
import { guion } from './guion_vivo'
import { ponerRadio } from './partida'

const VOLUMEN = 0.9

// ---------------------------------------------------------------- what its buttons are called

/** In the capitals of its small letters. */
const boton = (a: 'select' | 'circulo' | 'cruz' | 'ok' | 'volver'): string =>
  nombreAscii(nombreDe(a), enIngles()).replace(/\.$/, '').toUpperCase()

/** Its own keys: a keyboard has no circle. */
const nombre = (b: BotonConNombre): string =>
  boton(aparato() !== 'teclado' || b === 'select' ? b : b === 'circulo' ? 'ok' : 'volver')

const AYUDA: Record<number, ((si: string, no: string) => Frase) | undefined> = {
  [ESTADO.dial]: (_, no) => ({
    en: `LEFT RIGHT TUNE    UP CALL    DOWN MEMORY    ${no} EXIT`,
    es: `IZQ DER DIAL   ARRIBA LLAMAR   ABAJO MEMORIA   ${no} SALIR`,
  }),
  [ESTADO.linea]: si => ({ en: `${si} NEXT`, es: `${si} SEGUIR` }),
  [ESTADO.voz]: (_, no) => ({ en: `${no} SKIP`, es: `${no} SALTEAR` }),
  [ESTADO.pregunta]: si => ({ en: `UP DOWN    ${si} CHOOSE`, es: `ARRIBA ABAJO    ${si} ELEGIR` }),
  [ESTADO.memoria]: (si, no) => ({ en: `${si} CALL    ${no} BACK`, es: `${si} LLAMAR    ${no} VOLVER` }),
}

/** Fingers see what they can touch on the dial. */
function ayuda(estado: number): string | null {
  if (aparato() === 'tactil' && estado === ESTADO.dial) return null
  const dice = AYUDA[estado]?.(nombre('circulo'), nombre('cruz'))
  return dice ? decir(dice) : null
}

/** The button that opens it is called otherwise than the one that closes it. */
const SALIR = { en: 'PRESS EXIT TO LEAVE', es: 'EXIT PARA SALIR' }

// ---------------------------------------------------------------- the radio

const puedeAbrir = (): boolean =>
  // Between two scenes only the call that belongs there opens it.
  pantalla() === 'escena'
    ? hayRadioCadena()
    : puede('radio') && enJuegoReal() && !E.cendral?.activo && !E.juego?.muerto

const vocast = new Vocast({
  guion,
  otroHabla: () => Sistema.actual?.flujo.estado === 2,
  audioCtx: () => sonido.ctx,
  volumenVoz: GUARDADA.sonido.leer() ? VOLUMEN : 0,
  se: id => sonido.se(id),
  musica: c => sonido.codigo(c),
  sonido: c => sonido.codigo(c),
  vibrar: ms => void vibrarCuadros((ms * FPS) / 1000),
  botonTactil: TACTIL,
  tactil: TACTIL,
  ayuda,
  nombre,
  get textoSalir() {
    return aparato() === 'tactil' ? decir(SALIR) : null
  },
  puedeAbrir,
  alAbrir() {
    const { freq, forzada } = vocast.entrante
    // He has answered: he knows the button.
    if (freq && !forzada) guardar(CONSEJO, '0')
    soltarTeclas()
  },
  alCerrar({ tipo, freq }) {
    registrar('vocast', `closed: type ${tipo}, ${freq}`)
    // It has left the music as its call ended; whether the player looks through something is asked anew.
    sonido.primeraPersona()
  },
})

/** A stage that still loads would swallow the voice. */
const ESPERA = { cada: 50, veces: 600 } as const // ms
const reproducir = vocast.reproducirVoz.bind(vocast)
vocast.reproducirVoz = async (id, op) => {
  for (let n = 0; E.cargaNivel && n < ESPERA.veces; n++) await new Promise(si => setTimeout(si, ESPERA.cada))
  return reproducir(id, op)
}

// ---------------------------------------------------------------- the page

/** Who is called for the first time learns how to answer; it rings longer than any notice stands. */
const CONSEJO = 'hw_consejo_radio'
function enseñar(): void {
  if (vocast.cvAviso?.hidden !== false || E.inventario?.abierto || miraGrabacion() || hayAviso()) return
  if (!leerSi(CONSEJO, true)) return
  guardar(CONSEJO, '0')
  const b = nombreDe('select')
  aviso(decir({ en: `Radio call: press ${b}`, es: `Te llaman por radio: ${b} para contestar` }), 5000, () => {
    if (!vocast.abierto) guardar(CONSEJO, '1')
  })
}

function cuadro(_dt: number, dtReal: number): void {
  vocast.update(dtReal)
  if (enVR() && vocast.abierto) vocast.leerXR(fuentesVocastXR())
  enseñar()
}

/** What a pad does on screens that the radio can't open over is no news to it afterwards. */
function olvidarMando(): void {
  if (vocast.abierto || puedeAbrir()) return
  vocast.leerGamepad()
  vocast.leerPad()
}

export function conectarVocast(): void {
  E.vocast = vocast
  ponerRadio(vocast)
  PASOS.siempre.vocast = olvidarMando
  PASOS.vocast = cuadro
  ponerComponente('vocast', {
    soltar() {
      vocast.pararVozJuego()
      // Nobody would answer it any more.
      vocast.cortar()
    },
  })
  void vocast.cargar()
}
