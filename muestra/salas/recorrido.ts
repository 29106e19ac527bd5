// The tour: the first rooms play themselves. What is held down is told so that the way leads along walls and into
// corners: there it comes out right however many frames the machine draws.
import { PAD } from '../../visor/comun/equipo'
import { esRegistro } from '../../visor/comun/leer'
import { escribirPad, type PasoPad } from '../guion/pad'
import type { Paquete } from '../paquete'
import { SALAS, type Tema } from './tabla'

const { ARRIBA, ABAJO, IZQ, DER, CRU, CIR } = PAD
/** The mode in which rooms play themselves. */
const MODO = 5

/** Ticks until he has come. */
const LLEGA = 80

const RECORRIDO: Partial<Record<Tema, readonly PasoPad[]>> = {
  /** Down before the salt, creeping to the eastern wall and along it, and out of the corner onto the mark. */
  pasos: [
    [0, LLEGA],
    [DER | ARRIBA, 16],
    [CRU, 4],
    [0, 8],
    [DER | ARRIBA, 520],
    [IZQ | ABAJO, 70],
  ],
  /** A knock on the crates; round them while he comes, and through the gap that he has left. */
  golpe: [
    [0, LLEGA],
    [IZQ | ARRIBA, 26],
    [IZQ, 4],
    [ARRIBA, 34],
    [ARRIBA | CIR, 4],
    [0, 4],
    [DER | ABAJO, 18],
    [DER, 44],
    [0, 42],
    [ARRIBA, 18],
    [IZQ | ARRIBA, 93],
    [ARRIBA, 40],
    [ABAJO, 7],
    [DER, 80],
  ],
  /** Each light is passed while it looks east. */
  foco: [
    [0, LLEGA + 100],
    [IZQ | ARRIBA, 43],
    [ARRIBA, 28],
    [0, 76],
    [IZQ | ARRIBA, 8],
    [ARRIBA, 32],
    [DER | ARRIBA, 5],
    [DER, 70],
  ],
}

/** The rooms of the tour, in its order. */
export const SE_MUESTRAN = SALAS.filter(s => RECORRIDO[s.tema])

/** After the rooms, from whose training it is made. */
export function recorrido(p: Paquete): void {
  const leer = (ruta: string): unknown => JSON.parse(new TextDecoder().decode(p.leer(ruta)))
  for (const { id, tema } of SE_MUESTRAN) {
    const sala = leer(`vr/${id}_0.json`)
    if (!esRegistro(sala) || !esRegistro(sala.vr)) throw new Error(`no room ${id}`)
    const { ventana: _leida, ranking: _marcas, clear: _fin, ...reglas } = sala.vr
    p.json(`vr/${id}_${MODO}.json`, { ...sala, vr: { ...reglas, modo: MODO } })
    p.json(`vr/${id}/camaras_${MODO}.json`, leer(`vr/${id}/camaras_0.json`))
    escribirPad(p, id, '', RECORRIDO[tema] ?? [])
  }
}
