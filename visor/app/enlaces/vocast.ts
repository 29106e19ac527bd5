// Ties the radio to the page: when it may open, what it stops, which buttons it names, and how a headset shows it.
import { soltarMouse } from '../../comun/mouse'
import { guardar, leerSi } from '../../comun/preferencias'
import { registrar } from '../../comun/registro'
import {
  botonQuestDe,
  mandoConectado,
  nombreAccionMando,
  nombreAscii,
  nombreTecla,
  TACTIL,
  teclasDe,
  tipoMando,
} from '../../controles'
import { decir } from '../../idioma'
import { sonido } from '../../sonido'
import { ESTADO, Vocast } from '../../vocast'
import { aviso } from '../avisos'
import { mandosRadio } from '../casco/radio'
import { enVR } from '../escena_base'
import { hayRadioCadena } from '../escenas/radio'
import { E, enJuegoReal } from '../estado'
import { ganchos } from '../ganchos'
import { soltarTeclas } from '../jugador/acciones'
import { pedirMouse } from '../jugador/entrada'
import { PASOS, ponerComponente } from '../orden'
import { enPausa } from '../pausa'
import { guion } from './guion_vivo'
import { ponerRadio } from './partida'

const VOLUMEN = 0.9

// ---------------------------------------------------------------- what its buttons are called

const SALIR = 'PRESS SELECT TO EXIT'

/** The radio's own caption names the console's button; pads and headsets print another one. */
function textoSalir(): string | null {
  let boton: string | null = null
  if (enVR()) boton = botonQuestDe('select')?.toUpperCase().replace(/\.$/, '') ?? null
  else if (mandoConectado() && !['ps', 'generico'].includes(tipoMando()))
    boton = nombreAscii(nombreAccionMando('select'))
  return boton && SALIR.replace('SELECT', boton)
}

/** Accept and go back, as the player's device has them. */
function botones(): [si: string, no: string] {
  if (enVR()) return ['TRIGGER', botonQuestDe('cruz')?.toUpperCase() ?? 'X']
  if (mandoConectado())
    return [nombreAscii(nombreAccionMando('circulo')), nombreAscii(nombreAccionMando('cruz'))]
  return TACTIL ? ['O', 'X'] : ['ENTER', 'ESC']
}

const AYUDA: Record<number, ((si: string, no: string) => string) | undefined> = {
  [ESTADO.dial]: (_, no) => `LEFT RIGHT TUNE    UP CALL    DOWN MEMORY    ${no} EXIT`,
  [ESTADO.linea]: si => `${si} NEXT`,
  [ESTADO.voz]: (_, no) => `${no} SKIP`,
  [ESTADO.pregunta]: si => `UP DOWN    ${si} CHOOSE`,
  [ESTADO.memoria]: (si, no) => `${si} CALL    ${no} BACK`,
}

/** Fingers see what they can touch on the dial. */
const ayuda = (estado: number): string | null =>
  TACTIL && estado === ESTADO.dial ? null : (AYUDA[estado]?.(...botones()) ?? null)

// ---------------------------------------------------------------- the radio

let conMouse = false

const puedeAbrir = (): boolean =>
  // Between two scenes only the call that belongs there opens it.
  E.enDemo
    ? hayRadioCadena()
    : enJuegoReal() &&
      !enPausa() &&
      !E.juego?.muerto &&
      !E.gameOver?.activo &&
      !E.inventario?.abierto &&
      !E.cargaNivel &&
      !E.cambiando

const vocast = new Vocast({
  guion,
  audioCtx: () => sonido.ctx,
  volumenVoz: leerSi('hw_sonido', true) ? VOLUMEN : 0,
  se: id => sonido.se(id),
  musica: c => sonido.codigo(c),
  sonido: c => sonido.codigo(c),
  vibrar: ms => ganchos.vibrar?.(Math.round((ms * 30) / 1000)),
  botonTactil: TACTIL,
  tactil: TACTIL,
  ayuda,
  get textoSalir() {
    return textoSalir()
  },
  puedeAbrir,
  alAbrir() {
    conMouse = soltarMouse()
    soltarTeclas()
  },
  alCerrar({ tipo, freq }) {
    registrar('vocast', `closed: type ${tipo}, ${freq}`)
    if (conMouse) void pedirMouse()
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

/** Who is called for the first time learns how to answer. */
const CONSEJO = 'hw_consejo_radio'
function enseñar(): void {
  if (!vocast.avisoVisible || enVR() || E.inventario?.abierto || !leerSi(CONSEJO, true)) return
  guardar(CONSEJO, '0')
  const tecla = mandoConectado() ? nombreAccionMando('select') : nombreTecla(teclasDe('select')[0])
  const frase = TACTIL
    ? { en: 'A call: tap VOCAST to answer', es: 'Te llaman: VOCAST para contestar' }
    : { en: `A radio call: ${tecla} answers`, es: `Te llaman por radio: ${tecla} para contestar` }
  aviso(decir(frase), 5000)
}

function cuadro(_dt: number, dtReal: number): void {
  vocast.update(dtReal)
  if (enVR()) mandosRadio(vocast)
  sonido.voz(vocast.voz?.estado === 2 || vocast.vozJuego !== null)
  enseñar()
}

export function conectarVocast(): void {
  E.vocast = vocast
  ponerRadio(vocast)
  PASOS.vocast = cuadro
  ponerComponente('vocast', { soltar: () => vocast.pararVozJuego() })
  void vocast.cargar()
}
