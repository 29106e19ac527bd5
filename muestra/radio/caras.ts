// The portraits as calls know them: a code, and where mouth and eyes lie in the 52×89 picture.
import type { Cara } from '../../visor/vocast'
import type { Persona } from './gente'
import { parche } from './rasgos'

const simple = (quien: Persona): Cara => ({
  tipo: 'simple',
  carpeta: quien,
  ojos: [0, 1, 2].map(() => parche(quien, 'ojos')),
  boca: [0, 1, 2].map(() => parche(quien, 'boca')),
})

export const CARAS: Record<Persona, { code: number; def: Cara }> = {
  orvek: { code: 1, def: simple('orvek') },
  mirta: { code: 2, def: simple('mirta') },
  sabel: { code: 3, def: simple('sabel') },
  odrel: { code: 4, def: simple('odrel') },
}
