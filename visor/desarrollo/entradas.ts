// The room's rows for the headset's menu, where nobody sees its screen.
import { decir } from '../idioma'
import type { EntradaMenu } from '../vr_paneles'
import type { SalaDesarrollo } from './sala'
import { PARES, paresVib, ponerFuerza, ponerTicks, tocarVib, type Vib } from './vib'

const LARGO = 60
/**
 * Coarser than the pad, which goes by one for each tick held: here each step is a press of its
 * own.
 */
const PASO = { ticks: 4, fuerza: 16 } as const

/** A chosen row closes the menu, the back button leaves it open: either way it has other rows to show now. */
const seguir = (s: SalaDesarrollo, hacer: () => void) => () => {
  hacer()
  // Asked after the action, which may have left the room or begun a scene. `ver` sets `jugando`
  // before it first waits, and reopens the menu itself when the scene is over.
  if (s.activa && !s.jugando) s.op.reabrirVR?.()
}

export function entradasCasco(s: SalaDesarrollo): EntradaMenu[] {
  const volver: EntradaMenu = {
    texto: decir({ en: '< BACK', es: '< VOLVER' }),
    volver: true,
    accion: seguir(s, () => (s.pant === 'menu' ? s.volver() : s.alMenu())),
  }
  if (s.pant === 'sonido') return [volver, ...deSonido(s)]
  if (s.pant === 'vib' && s.vib) return [volver, ...deVib(s, s.vib)]
  return [
    volver,
    ...s.nivel.nodos.map((n, i) => ({
      texto: decir({ en: n.en, es: n.texto }).toUpperCase().slice(0, LARGO),
      accion: seguir(s, () => {
        // Keeps the level's place in step, so that coming back to it, here or on the screen, finds
        // the same line.
        s.nivel.i = i
        s.elegir(n)
      }),
    })),
  ]
}

const deSonido = (s: SalaDesarrollo): EntradaMenu[] => [
  { texto: () => (s.snd.sonando ? 'PLAYING - STOP' : 'STOP'), cierra: false, accion: () => s.callar() },
  ...(s.datos?.sonido ?? []).map(({ nombre, id }, i) => ({
    texto: `${nombre} #${id}`,
    cierra: false,
    // `oir` refuses while another voice plays, so a second row pressed meanwhile does nothing.
    accion: () => void s.oir(i),
  })),
]

function deVib(s: SalaDesarrollo, v: Vib): EntradaMenu[] {
  // Looked up at each call: the type row swaps the motor, and these same rows must then show and
  // change the other's pairs.
  const par = (k: number) => paresVib(v)[k] ?? [0, 0]
  const elegir = (k: number) => () => {
    v.sel = k
  }
  const filas: EntradaMenu[] = [
    { texto: 'PLAY', cierra: false, accion: () => tocarVib(v, p => s.sentir(p)) },
    {
      texto: () => `TYPE ${2 - v.tipo}`,
      cierra: false,
      accion() {
        v.tipo = v.tipo === 0 ? 1 : 0
      },
    },
  ]
  for (let k = 0; k < PARES; k++) {
    const n = String(k).padStart(2)
    const largo = (d: number) => () => ponerTicks(v, k, par(k)[1] + d * PASO.ticks)
    // The small motor goes straight to 127 or 0. The large one moves by 16 and `ponerFuerza` holds
    // it in range: 250 and a step up give 255.
    const fuerza = (d: number) => () =>
      ponerFuerza(v, k, v.tipo === 1 ? (d > 0 ? 127 : 0) : par(k)[0] + d * PASO.fuerza)
    filas.push(
      {
        texto: () => `${n} LENGTH ${par(k)[1]}`,
        cierra: false,
        accion: elegir(k),
        izq: largo(-1),
        der: largo(1),
      },
      {
        texto: () => `${n} POWER ${par(k)[0]}`,
        cierra: false,
        accion: elegir(k),
        izq: fuerza(-1),
        der: fuerza(1),
      },
    )
  }
  return filas
}
