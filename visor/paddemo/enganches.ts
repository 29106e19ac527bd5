// Puts a scene actor in front of the script's callbacks: what it doesn't take goes on to whoever was there before.

type Mensaje = (destino: number, valores: readonly number[], ...resto: never[]) => boolean

/** The level script's interpreter, as far as scene actors reach into it. */
export interface Interprete {
  op: {
    // A method: its further arguments differ.
    mensaje?(destino: number, valores: readonly number[], info: never): boolean
    reinicio?(): void
  }
}

/** Who has joined an interpreter already. */
const puestos = new WeakMap<object, Set<string>>()

function primeraVez(i: Interprete, quien: string): boolean {
  const suyos = puestos.get(i.op) ?? new Set()
  puestos.set(i.op, suyos)
  return suyos.size < suyos.add(quien).size
}

/** `oir` is asked first for every message; `reinicio` runs before a restart. Once for each interpreter and name. */
export function enganchar(
  i: Interprete,
  quien: string,
  oir: (destino: number, valores: readonly number[]) => boolean,
  reinicio?: () => void,
): void {
  if (!primeraVez(i, quien)) return
  const { op } = i
  const mensaje: Mensaje | undefined = op.mensaje?.bind(op)
  op.mensaje = (destino, valores, ...resto) =>
    oir(destino, valores) || (mensaje?.(destino, valores, ...resto) ?? false)
  if (!reinicio) return
  const antes = op.reinicio?.bind(op)
  op.reinicio = () => {
    reinicio()
    antes?.()
  }
}
