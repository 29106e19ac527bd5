// Real keys, pressed where the page listens, and which of them lead somewhere as the view stands.
import { GUARDADA } from '../../../visor/comun/guardadas'
import { Q } from './reloj'

type Tecla = 'KeyW' | 'KeyA' | 'KeyS' | 'KeyD'

const OCTAVO = Math.PI / 4

const abajo = new Set<string>()
const nombre = (code: string) => (code.startsWith('Key') ? code.slice(3).toLowerCase() : code)

/**
 * A key already in the wanted state sends no event, so hacia and quieto may be called over and
 * over without repeating presses.
 */
export function tecla(code: string, si: boolean): void {
  if (abajo.has(code) === si) return
  if (si) abajo.add(code)
  else abajo.delete(code)
  const donde = document.activeElement ?? document.body
  donde.dispatchEvent(
    new KeyboardEvent(si ? 'keydown' : 'keyup', {
      code,
      key: nombre(code),
      bubbles: true,
      cancelable: true,
    }),
  )
}

/**
 * Eighths of a turn from straight ahead towards the left; hacia uses the position in this list as
 * the angle.
 */
const DIRECCION: readonly (readonly Tecla[])[] = [
  ['KeyW'],
  ['KeyW', 'KeyA'],
  ['KeyA'],
  ['KeyS', 'KeyA'],
  ['KeyS'],
  ['KeyS', 'KeyD'],
  ['KeyD'],
  ['KeyW', 'KeyD'],
]
const DE_ANDAR: readonly Tecla[] = ['KeyW', 'KeyA', 'KeyS', 'KeyD']

export const quieto = () => {
  for (const k of DE_ANDAR) tecla(k, false)
}

/** Holds the keys that lead that way, as the view stands. */
export function hacia(dx: number, dz: number): void {
  const q = Q()
  const rumbo = q.camJuego && arriba() ? (q.camJuego.resultado().rumboPad ?? 0) : q.rig.rotation.y
  const giro = Math.atan2(-dx, -dz) - rumbo
  // With rumbo 0, dx = 1 and dz = 0 give -2 eighths, which the double remainder makes 6, KeyD.
  const teclas = DIRECCION[((Math.round(giro / OCTAVO) % 8) + 8) % 8] ?? []
  // Keys of the former direction are let go in the same pass.
  for (const k of DE_ANDAR) tecla(k, teclas.includes(k))
}

const arriba = () => GUARDADA.vista.leer() === 'arriba'
