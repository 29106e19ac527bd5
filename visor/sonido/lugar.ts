// Effects with a place: how loud they are and from which side they come.
import { limitar } from '../comun/unidades'
import { EFECTOS_REGLAS } from './se'
import type { PuntoSonido, Sonido } from './sonido'

export interface ContextoLugar {
  sonido: Pick<Sonido, 'listo' | 'espacial' | 'se' | 'seEspacial'>
  /** The player's sound option. */
  activo(): boolean
  /** First person and over the shoulder: the camera hears. In other views the player does. */
  vistaCamara(): boolean
  /** Where the ears are, in metres: the camera or the player's rig. */
  oido(): PuntoSonido
  /** The direction of view on the ground; its length doesn't matter. */
  mirada(): PuntoSonido
}

/** Ids that carry as far as an explosion without being told. */
const LEJANOS = new Set([19, 41, 45, 46, 51, 141, 142, 145, 181, 186, 187, 188])
/** Guards' steps: only heard when the camera is among them. */
const esPasoGuardia = (id: number) => id >= 160 && id <= 167

const LLENO = 63
const LLENO_PAN = 31

/** Full volume below `cerca` mm, then one step less every `paso` mm; past `alcance` the least volume. */
const ALCANCES = {
  camara: {
    bomba: { cerca: 2000, paso: 300, alcance: 9050, minimo: 39 },
    comun: { cerca: 0, paso: 150, alcance: 9500, minimo: 0 },
  },
  jugador: {
    bomba: { cerca: 3000, paso: 200, alcance: 7700, minimo: 39 },
    comun: { cerca: 1000, paso: 100, alcance: 7300, minimo: 0 },
  },
}

/**
 * Plays an effect at a point in metres, or everywhere without one. `max` caps its volume; in the mode
 * "bomba" it is heard far away.
 */
export function seEn(
  ctx: ContextoLugar,
  id: number,
  punto?: PuntoSonido | null,
  max = LLENO,
  modo?: string | null,
): void {
  const { sonido } = ctx
  if (!sonido.listo || !ctx.activo()) return
  if (!punto) {
    sonido.se(id, 0, LLENO)
    return
  }
  const camara = ctx.vistaCamara()
  if (!camara && esPasoGuardia(id)) return
  const { x, y, z } = ctx.oido()
  const dx = punto.x - x
  const dz = punto.z - z
  const d = Math.hypot(dx, punto.y - y, dz) * 1000
  const lejano = modo === 'bomba' || (!modo && LEJANOS.has(id))
  const a = ALCANCES[camara ? 'camara' : 'jugador'][lejano ? 'bomba' : 'comun']
  const pleno = d < a.alcance ? LLENO - Math.floor(Math.max(0, d - a.cerca) / a.paso) : a.minimo
  const vol = Math.min(max, pleno)
  if (vol <= 0) return
  if (sonido.espacial) sonido.seEspacial(id, punto, vol)
  else sonido.se(id, pan(ctx, dx, dz, Math.min(camara ? d * 4 : d, a.alcance) / a.alcance), vol)
}

/** A source beside the player is heard from its side; the nearer it is, the less. */
function pan(ctx: ContextoLugar, dx: number, dz: number, escala: number): number {
  const m = ctx.mirada()
  const largo = Math.hypot(dx, dz) * Math.hypot(m.x, m.z)
  if (!largo) return 0
  const derecha = (m.x * dz - m.z * dx) / largo
  return Math.round(limitar(derecha, -1, 1) * LLENO_PAN * escala)
}

/** A sound of the rules: an effect id or a name. False when nothing could be heard. */
export function seReglas(ctx: ContextoLugar, tipo: string | number, punto?: PuntoSonido | null): boolean {
  if (!ctx.sonido.listo || !ctx.activo()) return false
  const id = typeof tipo === 'number' ? tipo : EFECTOS_REGLAS[tipo]
  if (id !== undefined) seEn(ctx, id, punto)
  return true
}
