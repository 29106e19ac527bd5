// The portraits as calls know them: a code, and where mouth and eyes lie in the 52×89 picture.
import type { Cara } from '../../visor/vocast'
import type { Persona } from './gente'

const simple = (carpeta: string): Cara => ({
  tipo: 'simple',
  carpeta,
  ojos: [0, 1, 2].map(() => [10, 34, 32, 8] as const),
  boca: [0, 1, 2].map(() => [16, 56, 20, 10] as const),
})

export const CARAS: Record<Persona, { code: number; def: Cara }> = {
  orvek: { code: 1, def: simple('orvek') },
  mirta: { code: 2, def: simple('mirta') },
  sabel: { code: 3, def: simple('sabel') },
  odrel: { code: 4, def: simple('odrel') },
}
