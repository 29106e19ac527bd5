// What the headset's player sees through his rifle, his binoculars or a guided missile.
import { type Object3D, Vector3 } from 'three'
import { IT, WP } from '../../comun/equipo'
import { type FuenteMira, VentanaMiraVR } from '../../ventana_mira_vr'
import { ANTES } from '../dibujo'
import { cam, enVR, R, scene, soporteVR } from '../escena_base'
import { E } from '../estado'
import { miraOrvek } from '../jugador/punteria'
import { vrModo } from '../jugador/vistas'
import { lugarBrazos } from './agarre'
import { AJ } from './ajustes'

const PLANO = 320
/** Zoom of the scoped rifle from which its glass is before the eye. */
export const MIRA_RIFLE = 330

export const ventanaMira = new VentanaMiraVR()

const fuente: FuenteMira = { tipo: 'scope', pos: new Vector3(), dir: new Vector3(), zoom: PLANO }

function poner(tipo: FuenteMira['tipo'], pos: Vector3, dir: Vector3, zoom: number): FuenteMira {
  fuente.tipo = tipo
  fuente.pos.copy(pos)
  fuente.dir.copy(dir)
  fuente.zoom = zoom
  return fuente
}

const ojos = new Vector3()
const mirada = new Vector3()

function elegir(): FuenteMira | null {
  const { armas, inventario } = E
  if (!armas || !inventario || vrModo() !== 'primera') return null
  const misil = armas.vistaMisil()
  if (misil) return poner('wendrel', misil.pos, misil.dir, PLANO)
  if (inventario.arma === WP.OSTRID && armas.zoom > MIRA_RIFLE) {
    const { o, d } = miraOrvek()
    return poner('ostrid', o, d, armas.zoom)
  }
  if (inventario.item !== IT.SCOPE && inventario.item !== IT.CAMERA) return null
  return poner('scope', cam.getWorldPosition(ojos), cam.getWorldDirection(mirada), armas.zoomItem)
}

/** Before the sights are drawn; `puede`: nothing else has the picture. */
export function actualizarVentanaMira(puede: boolean): void {
  ventanaMira.escala = AJ.mira
  ventanaMira.poner(puede ? elegir() : null)
}

/** Its camera stands in the hand, in the head or in the missile: none of them may cover the view. */
const ocultar: (Object3D | null)[] = [soporteVR, lugarBrazos, null, null]

ANTES.ventanaMira = () => {
  if (!enVR()) return
  ocultar[2] = E.cuerpo?.obj ?? null
  ocultar[3] = E.armas?.misil?.obj ?? null
  ventanaMira.dibujar(R, scene, ocultar)
}
