// What the page does while an encounter shows a scene of its own: the picture is the scene's, and whoever is built
// late hears what the script told him at the stage's entry.
import { apoyoActual, enCasco } from '../../jefes'
import { tapan } from '../arma/vista'
import { enVR } from '../escena_base'
import { menuGuion } from '../pantalla'
import { registrarEnPagina } from '../registro_pagina'
import { CADENA } from './guion_vivo'

/** An encounter's camera has the picture: the player is seen in it. */
export const tomaDeJefe = (): boolean => !enVR() && !!apoyoActual()?.camara

export function conectarApoyo(): void {
  registrarEnPagina('apoyo', apoyoActual)
  enCasco.hook = enVR
  tapan.push(tomaDeJefe)
  const { cine } = menuGuion
  menuGuion.cine = () => cine() || (apoyoActual()?.tCine ?? 0) > 0
  CADENA.jefes = (destino, v, info) =>
    info.reenviado === true && (apoyoActual()?.repetir(destino, v) ?? false)
}
