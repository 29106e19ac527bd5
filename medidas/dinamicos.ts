// Cost of a stage's moving parts in one frame: 40 doors and 10 lifts at rest, with the player and 12 guards
// about, and the same while all of them move.
import { Maqueta } from '../visor/dinamicos/maqueta'
import { media } from './comun/reglas'

const CUADROS = 20_000

function escenario(): Maqueta {
  const m = new Maqueta()
  for (let i = 0; i < 40; i++) m.puerta(i, [(i % 8) * 6000, 0, Math.floor(i / 8) * 6000])
  for (let i = 0; i < 10; i++) m.ascensor(100 + i, [i * 5000, 0, 40_000])
  for (let i = 0; i < 12; i++) m.guardia(200 + i, i * 4 + 3, 0, 3)
  m.orvek.set(3, 0, 3)
  return m
}

/** Mean of a frame at 60 a second, ms. */
const medirCuadro = (m: Maqueta, cada = () => {}): number =>
  media(CUADROS, () => {
    cada()
    m.cuadro(1 / 60)
  })

export async function medir(): Promise<Record<string, number | string>> {
  const quieto = escenario()
  let cambios = 0
  quieto.din.alCambiarParedes = () => void cambios++
  const reposo = medirCuadro(quieto)
  const vivo = escenario()
  const marcha = medirCuadro(vivo, () => {
    for (const a of vivo.din.elevadores) a.destino ??= a.f < 0.5 ? 1 : 0
    for (const p of vivo.din.puertas) p.forzada = p.f === 0 ? 'abierta' : p.f === 1 ? null : p.forzada
  })
  return {
    '40 puertas y 10 ascensores en reposo (ms)': reposo,
    'colisión rehecha en reposo (veces)': cambios,
    'todos en marcha (ms)': marcha,
  }
}
