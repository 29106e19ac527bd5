// The sample game's sound: banks, songs, effects and the table that says which stage uses which.
import type { SonidoEscenario } from '../../visor/sonido'
import type { IdEscenario } from '../escenarios'
import type { Paquete } from '../paquete'
import { construirBancos } from './bancos'
import { type Archivo, CANCIONES, type NombreCancion, numeroCancion } from './canciones'
import { DE_ESCENARIO, qtn, tablaResidente } from './efectos'
import { sgq } from './partitura'

type Banco = keyof typeof DE_ESCENARIO

/** Songs of a file, calm and in an alert, null for silence; then the stage's effects, and what they need beside voices. */
function con<A extends Archivo>(
  sgq: A,
  calma: NombreCancion<A> | null,
  alerta: NombreCancion<A>,
  qtn?: Banco,
  ...bancos: 'aves'[]
): SonidoEscenario {
  const canciones: [number, number] = [
    calma === null ? 0 : numeroCancion(sgq, calma),
    numeroCancion(sgq, alerta),
  ]
  return qtn ? { bancos: ['guardias', ...bancos], sgq, qtn, canciones } : { sgq, canciones }
}

/** A stage, or the key under which the title, the photo album, the credits or the practice rooms ask for their music. */
type Donde = IdEscenario | 'title' | 'camera' | 'creditos' | 'vr'

export const ESCENARIOS: Record<Donde, SonidoEscenario | undefined> = {
  salina: con('salina', 'calma', 'alerta', 'salina'),
  bombas: con('bombas', 'calma', 'alerta', 'bombas'),
  vivero: con('vivero', 'calma', 'alerta', 'vivero', 'aves'),
  torre: con('torre', 'calma', 'alerta', 'torre'),
  cima: con('torre', 'calma', 'odrel', 'cima'),
  /** No calm song: he is hunted from the first moment on. */
  camino: con('camino', 'camino', 'camino', 'cima'),
  // Quiet until somebody raises the alarm.
  prueba: con('salina', null, 'alerta', 'salina'),
  mudanza: undefined,
  /** The wind of the scenes is enough. */
  valle: con('titulo', null, 'creditos'),
  title: con('titulo', 'titulo', 'titulo'),
  camera: con('vivero', 'calma', 'calma'),
  creditos: con('titulo', 'creditos', 'creditos'),
  /** The menu begins quietly; each room starts its song. */
  vr: con('salas', null, 'sala', 'salas'),
}

export function sonido(p: Paquete): void {
  for (const [n, bytes] of Object.entries(construirBancos())) p.escribir(`sonido/bancos/${n}.vbk`, bytes)
  for (const [n, canciones] of Object.entries(CANCIONES))
    p.escribir(`sonido/sgq/${n}.sgq`, sgq(Object.values(canciones).map(hacer => hacer())))
  for (const [n, efectos] of Object.entries(DE_ESCENARIO)) p.escribir(`sonido/qtn/${n}.qtn`, qtn(efectos))
  p.json('sonido/residente.json', tablaResidente())
  p.json('sonido/escenarios.json', ESCENARIOS)
}
