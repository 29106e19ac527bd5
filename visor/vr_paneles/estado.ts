// What the panels do now, as a record to read.
import { Vector3 } from 'three'
import type { Lado, Panel } from './tipos'
import type { VRPaneles } from './vr_paneles'

/**
 * Keeps three decimals, so 1.23456 becomes 1.235 and a length in metres is good to the millimetre.
 */
const mil = (v: number): number => Math.round(v * 1000) / 1000
const punto = (v: Vector3): number[] => v.toArray().map(mil)
const grados = (rad: number): number => mil((rad * 180) / Math.PI)

/**
 * Builds its record anew at each call, so one kept from before doesn't follow the panels.
 */
export function estado(vr: VRPaneles) {
  const { cab, manos } = vr
  const golpe = (lado: Lado) => {
    const { panel, x, y } = manos[lado]
    // A hand without a panel gives that empty `panel` itself, not a record with coordinates that
    // mean nothing.
    return panel && { panel: panel.id, x: mil(x), y: mil(y) }
  }
  const panel = (p: Panel) => {
    // Brings the matrices of the mesh and its parents up to date first, so a panel placed since
    // the last drawing is measured where it stands now.
    const centro = p.mesh.getWorldPosition(new Vector3())
    return {
      id: p.id,
      tipo: p.tipo,
      mostrado: p.mostrado,
      subidas: p.subidas,
      lw: p.lw,
      lh: p.lh,
      tex: p.tex && [p.subida.w, p.subida.h],
      centro: punto(centro),
      dist: mil(centro.distanceTo(cab.pos)),
      ancho_m: mil(p.mesh.scale.x * p.plano.w),
    }
  }
  return {
    activo: vr.activo,
    frame: vr.frame,
    ocupaMandos: vr.ocupaMandos,
    apuntando: vr.apuntando,
    captura: vr.captura?.id ?? null,
    cine: vr.cineActivo,
    pantalla: vr.pantallaActiva,
    barras: vr.barras.donde && { k: mil(vr.barras.k), donde: vr.barras.donde },
    manoActiva: vr.manoActiva,
    cabeza: { pos: punto(cab.pos), yaw: grados(cab.yaw), pitch: grados(cab.pitch) },
    golpes: { left: golpe('left'), right: golpe('right') },
    paneles: vr.paneles.map(panel),
  }
}
