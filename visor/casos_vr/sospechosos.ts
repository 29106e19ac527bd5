// Who may have done it. A suspect is a guard of the stage with a record beside him: how he hides what he is, what his
// boots are like, and whether it was he.
import { type ActorSala, numerosDe, opcionN } from '../cendral'
import { ANG } from '../comun/unidades'
import { A, direccionDe, type Guardia, type Juego } from '../juego'
import { SUELA, type Suela } from './huellas'

export interface Sospechoso {
  g: Guardia
  /** It was he. */
  culpable: boolean
  suela: Suela
  /** From where he looks to where his arm points when he falls into the pose, in 4096ths of a turn. */
  brazo: number
  senalo: boolean
  /** He lies there as if asleep until somebody knocks. */
  finge: boolean
}

/** Pretends to be asleep, hides behind a disguise, or only looks weak: none of them is on guard. */
const FINGE = 'M'

/** Flag bit of who still hides what he is. */
const DISIMULA = 0x100

/** Null for a record without its guard. `h`: how dark his prints are and how wide, in hundredths. */
export function leerSospechoso(a: ActorSala, guardias: readonly Guardia[]): Sospechoso | null {
  const g = guardias.find(g => (g.nombre & 0xffff) === a.nombre)
  if (!g) return null
  const [b] = a.opts.b ?? []
  const culpable = opcionN(a.opts, 'a', 0) !== 0
  const [oscura = SUELA.oscura * 100, ancha = SUELA.ancha * 100] = numerosDe(a.opts, 'h')
  g.myst = { b: typeof b === 'string' ? b : FINGE, k: opcionN(a.opts, 'k', 1), a: culpable ? 1 : 0 }
  return {
    g,
    culpable,
    suela: { oscura: oscura / 100, ancha: ancha / 100 },
    brazo: opcionN(a.opts, 's', 0),
    finge: opcionN(a.opts, 'f', 0) !== 0,
    senalo: false,
  }
}

/** He gives up hiding: who lies there gets up. */
export function delatar(J: Juego, { g }: Sospechoso): void {
  if (g.myst) g.myst.k &= ~DISIMULA
  J.despertarMystery(g)
}

/** Knocked out, he falls so that his arm points at the one who did it. */
export function senalar(s: Sospechoso, todos: readonly Sospechoso[]): void {
  const { g } = s
  const cae = g.accion === 'cae' && g.clipIdx === A.POSE_I2
  if (cae === s.senalo) return
  s.senalo = cae
  const otro = cae && todos.find(o => o.culpable && o !== s)
  if (!otro) return
  const a = g.o.position
  const b = otro.g.o.position
  g.rot = g.turn = (direccionDe(b.x - a.x, b.z - a.z) - s.brazo) & 4095
  g.o.rotation.y = g.rot * ANG
}
