// Draws the panels over the game's frame, or over black where no game runs.
import { type Camera, Color, GridHelper, Scene, type WebGLRenderer } from 'three'
import { colocarPanel, leerCabeza } from './colocar'
import { subir } from './lienzos'
import { COLOR } from './tablas'
import type { Panel } from './tipos'
import { centrarVelos } from './velos'
import type { VRPaneles } from './vr_paneles'

/** m below the head where there is no rig. */
const OJOS = 1.6

/** Black, and a floor that tells the player where he stands. */
export class Fondo {
  readonly escena = new Scene()
  readonly grilla = new GridHelper(24, 48, COLOR.marco, COLOR.marco)

  constructor() {
    this.escena.name = 'vr_fondo'
    this.escena.background = new Color(0)
    this.grilla.material.transparent = true
    this.grilla.material.opacity = 0.55
    this.escena.add(this.grilla)
  }

  /** As a whole frame, with the floor below the player. */
  dibujar(R: WebGLRenderer, cam: Camera, { cab }: VRPaneles): void {
    const rig = cam.parent
    if (rig) {
      rig.updateWorldMatrix(true, false)
      this.grilla.position.setFromMatrixPosition(rig.matrixWorld)
    } else this.grilla.position.copy(cab.pos).setY(cab.pos.y - OJOS)
    const { autoClear } = R
    R.autoClear = true
    try {
      R.render(this.escena, cam)
    } finally {
      R.autoClear = autoClear
    }
  }
}

/** The game has moved the player since the panels had their turn: what follows him comes along. */
function acompañar(vr: VRPaneles, cam: Camera): void {
  if (cam !== vr.cam || !vr.seguirRig()) return
  leerCabeza(vr)
  for (const p of vr.mostrados) colocarPanel(vr, p, 0)
  centrarVelos(vr)
}

const esSolo = (p: Panel) => p.solo

export function dibujar(
  vr: VRPaneles,
  R: WebGLRenderer | null,
  cam: Camera | null,
  sinMundo: boolean,
): boolean {
  if (!R || !cam || !vr.activo || !vr.xr.activo()) return false
  acompañar(vr, cam)
  const negro = sinMundo || vr.mostrados.some(esSolo)
  if (negro) vr.fondo.dibujar(R, cam, vr)
  for (const p of vr.mostrados) {
    const { lw, lh } = p
    subir(p)
    // The game has opened or closed a menu since: its picture would be pressed into the old size.
    if (p.lw !== lw || p.lh !== lh) colocarPanel(vr, p, 0)
  }
  for (const p of vr.piezas) p.preparar?.(negro)
  const { autoClear } = R
  R.autoClear = false
  try {
    R.render(vr.escena, cam)
  } finally {
    R.autoClear = autoClear
  }
  return true
}
