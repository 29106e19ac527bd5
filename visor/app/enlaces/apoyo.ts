// What the page does while an encounter shows a scene of its own; and whoever is built late hears what the script told
// him at the stage's entry.
import { apoyoActual, enCasco } from '../../jefes'
import { enVR } from '../escena_base'
import { menuGuion } from '../modos'
import { registrarEnPagina } from '../registro_pagina'
import { CADENA } from './guion_vivo'

export function conectarApoyo(): void {
  registrarEnPagina('apoyo', apoyoActual)
  enCasco.hook = enVR
  const { cine } = menuGuion
  menuGuion.cine = () => cine() || (apoyoActual()?.tCine ?? 0) > 0
  CADENA.jefes = (destino, v, info) =>
    info.reenviado === true && (apoyoActual()?.repetir(destino, v) ?? false)
}
