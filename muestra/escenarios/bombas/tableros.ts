// The switchboards answer: as long as their machine runs, their dials are lit and a red cross warns; once it is
// switched off the needles fall and the lamp says that one may pass.
import type { Libreto } from '../../guion/libreto'
import type { Escenario, Lado } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import { encender, lampara } from '../../mundo/vivos'
import type { Aporte } from '../aporte'
import { FOSO } from './nombres'

/**
 * Middle of the dials on the board's front, their width and height; the lamp beside them, if it has none yet; and
 * others like it where the machine bars the way.
 */
interface Tablero {
  esferas: V3
  hacia: Lado
  ancho: number
  alto: number
  luz?: V3
  avisos?: readonly { p: V3; hacia: Lado }[]
}

const TABLEROS = {
  /** Above the pit: the current in the floor. */
  corriente: {
    esferas: [13.96, 1.96, -6.78],
    hacia: 'sur',
    ancho: 1.31,
    alto: 0.875,
    luz: [14.95, 1.95, -6.94],
    avisos: [
      { p: [9.97, FOSO + 1.6, -1.85], hacia: 'oeste' },
      { p: [13.3, FOSO + 1.5, -1.37], hacia: 'sur' },
      { p: [15.8, FOSO + 1.5, -1.37], hacia: 'sur' },
    ],
  },
  camara: { esferas: [16.17, 1.69, -6.78], hacia: 'sur', ancho: 0.94, alto: 0.625 },
  /** Behind the shutter: the pumps. */
  bombas: {
    esferas: [23.73, FOSO + 2, -0.06],
    hacia: 'oeste',
    ancho: 1.875,
    alto: 1,
    luz: [23.94, FOSO + 1.95, 1.3],
    avisos: [{ p: [1.2, 1.45, -6.97], hacia: 'sur' }],
  },
} satisfies Record<string, Tablero>
export type NombreTablero = keyof typeof TABLEROS

const actor = (que: 'AGUJAS' | 'LUZ' | 'AVISO', t: string, i = 0) =>
  `BOMBAS_${que}${i || ''}_${t.toUpperCase()}`

export const tableros: Aporte = { nombre: 'tableros', mundo }

function mundo(e: Escenario): void {
  for (const [nombre, t] of Object.entries<Tablero>(TABLEROS)) {
    const { ancho, alto } = t
    lampara(e, actor('AGUJAS', nombre), t.esferas, t.hacia, {
      ancho,
      alto,
      foto: 'agujas',
      color: [104, 104, 104],
    })
    if (t.luz) lampara(e, actor('LUZ', nombre), t.luz, t.hacia, { ancho: 0.3, foto: 'no' })
    for (const [i, aviso] of (t.avisos ?? []).entries())
      lampara(e, actor('AVISO', nombre, i), aviso.p, aviso.hacia, {
        ancho: 0.5,
        foto: 'no',
        color: [255, 255, 255],
      })
  }
}

/** Its machine runs, or stands still. */
export function marcar(l: Libreto, tablero: NombreTablero, anda: boolean): void {
  const t: Tablero = TABLEROS[tablero]
  encender(l, actor('AGUJAS', tablero), { foto: anda ? 'agujas' : 'agujas_caidas' })
  const luz = { foto: anda ? 'no' : 'pase' } as const
  if (t.luz) encender(l, actor('LUZ', tablero), luz)
  for (const i of (t.avisos ?? []).keys()) encender(l, actor('AVISO', tablero, i), luz)
}
