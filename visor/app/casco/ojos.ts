// How the player's head stands in the headset, for whoever looks into a fault from outside.
import { Vector3 } from 'three'
import { ducto } from '../../ducto'
import { cam, rig, soporteVR } from '../escena_base'
import { E } from '../estado'
import { registrarEnPagina } from '../registro_pagina'
import { vr } from './ajustes'
import { alturaReal } from './altura'
import { bajaVR } from './soporte'

const p = new Vector3()

/** Heights in metres. */
const ojosVR = () => ({
  ojos: E.ojosOrvek.y ?? 0,
  crudo: E.ojosOrvek.crudo,
  baja: bajaVR.y,
  camY: cam.position.y,
  soporteY: soporteVR.position.y,
  sentado: vr.sentado,
  alturaReal: alturaReal(),
  reptando: E.reptando,
  agachado: E.agachado,
  ducto: ducto.activo,
  vista: cam.getWorldPosition(p).y - rig.position.y,
})

export const contarOjos = (): void => registrarEnPagina('ojosVR', () => ojosVR)
