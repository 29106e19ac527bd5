// The page's own part of every debug snapshot.
import type { EstadoPagina } from '../debug'
import { sonido } from '../sonido'
import { enVR, rig } from './escena_base'
import { E } from './estado'

/**
 * Read afresh on each call. Without a stage `esc` is undefined, and without the stealth rules so
 * are `alerta` and `vida`. `pos` goes out unrounded, but a yaw of 1.2345 as 1.23.
 */
export const estadoPagina = (): EstadoPagina => ({
  modo: E.modo,
  esc: E.nivel?.id,
  pos: [rig.position.x, rig.position.y, rig.position.z],
  yaw: Number(E.yaw.toFixed(2)),
  nivelT: Number(E.tNivel.toFixed(1)),
  xr: enVR(),
  alerta: E.juego?.modo,
  vida: E.juego ? Number(E.juego.vida.toFixed(2)) : undefined,
  guardias: E.guardias.length,
  audio: sonido.ctx?.state,
  menu: !document.getElementById('panel')?.classList.contains('oculto'),
  vuelo: E.vuelo,
  cambiando: E.cambiando,
})
