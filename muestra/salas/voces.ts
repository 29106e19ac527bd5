// What Sabel says about a result: a short line for each place.
import { wav } from '../../visor/audio_consola'
import type { Paquete } from '../paquete'
import { GENTE } from '../radio/gente'
import { pronunciar } from '../radio/hablar'
import type { Frase } from './tabla'

const HZ = 8000

const DICE = {
  primero: { en: 'Did you even touch the floor?', es: '¿Tocaste el piso siquiera?' },
  segundo: {
    en: 'Good. The night is shorter than you think.',
    es: 'Bien. La noche es más corta de lo que crees.',
  },
  tercero: { en: 'That would do. Just.', es: 'Alcanza. Justo.' },
  fuera: { en: 'You got there. Now get there sooner.', es: 'Llegaste. Ahora llega antes.' },
  aprendida: { en: 'See? Nobody heard a thing.', es: '¿Ves? Nadie oyó nada.' },
  otro: {
    en: 'Somebody in there still has wet boots.',
    es: 'Alguien ahí sigue con las botas mojadas.',
  },
  tarde: { en: 'The trucks have left, Orvek.', es: 'Los camiones ya salieron, Orvek.' },
} satisfies Record<string, Frase>

export type Dicho = keyof typeof DICE

const archivo = (d: string): string => `vr/voces/${d}.wav`

/** Files and words by voice, as the menu's data hold them. */
export const VOCES = {
  voces: Object.fromEntries(Object.keys(DICE).map(d => [d, archivo(d)])),
  dichos: DICE,
}

/**
 * Speaks the English line of each entry into a WAV file of its own; the Spanish one goes out only
 * as text, in VOCES.
 */
export function voces(p: Paquete): void {
  for (const [n, [d, { en }]] of Object.entries(DICE).entries()) {
    // The third argument is 77 plus the place in DICE, 77 for primero and 83 for tarde, so a line
    // put in between changes it for those behind.
    const { x } = pronunciar(GENTE.sabel, en, 77 + n)
    // 1 becomes 32767 and -1 becomes -32767. Int16Array wraps what lies outside its range, so the
    // samples must stay within -1..1.
    const muestras = Int16Array.from(x, v => Math.round(v * 32767))
    p.escribir(archivo(d), new Uint8Array(wav([muestras], HZ)))
  }
}
