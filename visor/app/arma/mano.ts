// The weapon in the hand of the player's body, as the other views show it.
import type { Object3D } from 'three'
import { MODELOS } from '../../armas'
import { HUESO } from '../../comun/huesos'
import { mensajeDe, registrarError } from '../../comun/registro'
import { ocultarCuerpo, prepararCuerpo } from '../../cuerpo_cerca'
import { E } from '../estado'
import { repintarCuerpo } from '../jugador/velo'
import { teñir } from '../nivel/materiales'
import { cargar } from '../nivel/modelos'
import type { CuerpoOrvek } from '../piezas'

/** The models of each body by path; null while one loads, or when there is none. */
const manos = new WeakMap<CuerpoOrvek, Map<string, Object3D | null>>()

function modelosDe(C: CuerpoOrvek): Map<string, Object3D | null> {
  let m = manos.get(C)
  if (!m) {
    m = new Map()
    if (C.arma) m.set(MODELOS.TERVIK, C.arma)
    manos.set(C, m)
  }
  return m
}

async function traer(C: CuerpoOrvek, modelos: Map<string, Object3D | null>, ruta: string): Promise<void> {
  try {
    const o = await cargar(ruta)
    if (E.cuerpo !== C) return
    o.visible = false
    // It stands in the stage's light with him, and fades with him.
    teñir(o)
    prepararCuerpo(o)
    C.obj.getObjectByName(HUESO.mano)?.add(o)
    modelos.set(ruta, o)
    ocultarCuerpo(C, C.oculto)
    repintarCuerpo()
  } catch (e) {
    registrarError('armas', `${ruta}: ${mensajeDe(e)}`)
  }
}

/** `id`: the weapon, −1 for none. `ver`: the body's hand isn't empty. */
export function armaEnManoTercera(id: number, ver: boolean): void {
  const C = E.cuerpo
  if (!C) return
  const modelos = modelosDe(C)
  const ruta = E.armas ? (id >= 0 ? E.armas.arma.modelo : undefined) : MODELOS.TERVIK
  if (ruta && !modelos.has(ruta)) {
    modelos.set(ruta, null)
    void traer(C, modelos, ruta)
  }
  for (const [r, m] of modelos) if (m) m.visible = ver && r === ruta
}

/** What is seen in his hand now. */
export function enLaMano(): { ruta: string; modelo: Object3D } | null {
  const modelos = E.cuerpo && manos.get(E.cuerpo)
  if (modelos) for (const [ruta, modelo] of modelos) if (modelo?.visible) return { ruta, modelo }
  return null
}
