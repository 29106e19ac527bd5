// The sample game's sound: banks, songs, effects and the table that says which stage uses which.
import type { SonidoEscenario } from '../../visor/sonido'
import type { Paquete } from '../paquete'
import { construirBancos } from './bancos'
import { CANCIONES } from './canciones'
import { DE_ESCENARIO, qtn, tablaResidente } from './efectos'
import { sgq } from './partitura'

export { PASOS_SUELO, SONIDO, SONIDO_CIMA } from './efectos'

/** By stage, and by the keys under which the title and the credits ask for their music. */
export const ESCENARIOS: Record<string, SonidoEscenario> = {
  salina: { bancos: ['guardias'], sgq: 'salina', qtn: 'salina', canciones: [1, 2] },
  bombas: { bancos: ['guardias'], sgq: 'bombas', qtn: 'bombas', canciones: [1, 2] },
  vivero: { bancos: ['guardias', 'aves'], sgq: 'vivero', qtn: 'vivero', canciones: [1, 2] },
  torre: { bancos: ['guardias'], sgq: 'torre', qtn: 'torre', canciones: [1, 2] },
  cima: { bancos: ['guardias'], sgq: 'torre', qtn: 'cima', canciones: [1, 3] },
  /** No calm song: he is hunted from the first moment on. */
  camino: { bancos: ['guardias'], sgq: 'torre', qtn: 'cima', canciones: [2, 2] },
  // Quiet until somebody raises the alarm.
  prueba: { bancos: ['guardias'], sgq: 'salina', qtn: 'salina', canciones: [0, 2] },
  /** The wind of the scenes is enough. */
  valle: { sgq: 'titulo', canciones: [0, 2] },
  title: { sgq: 'titulo', canciones: [1, 1] },
  /** The photo album. */
  camera: { sgq: 'vivero', canciones: [1, 1] },
  creditos: { sgq: 'titulo', canciones: [2, 2] },
}

export function sonido(p: Paquete): void {
  for (const [n, bytes] of Object.entries(construirBancos())) p.escribir(`sonido/bancos/${n}.vbk`, bytes)
  for (const [n, canciones] of Object.entries(CANCIONES))
    p.escribir(`sonido/sgq/${n}.sgq`, sgq(Object.values(canciones())))
  for (const [n, efectos] of Object.entries(DE_ESCENARIO)) p.escribir(`sonido/qtn/${n}.qtn`, qtn(efectos))
  p.json('sonido/residente.json', tablaResidente())
  p.json('sonido/escenarios.json', ESCENARIOS)
}
