// Runs inside the player page; see `medidas/cuerpo.ts`.
import type { Object3D } from 'three'
import { animador, cargarAnims } from '../../visor/anim'
import { actualizarCuerpoYSombras } from '../../visor/app/enlaces/cuerpo'
import { dibujarSombras, sombras } from '../../visor/app/enlaces/sombras'
import { cam, mundo, R, rig, scene } from '../../visor/app/escena_base'
import { E } from '../../visor/app/estado'
import { actualizarCamara } from '../../visor/app/jugador/vista'
import { ponerVista } from '../../visor/app/jugador/vistas'
import { cargar } from '../../visor/app/nivel/modelos'
import { RES } from '../../visor/app/resolucion'
import { precalentar, sombraU } from '../../visor/cuerpo'

/**
 * A fixed step, so each measured frame advances the motions equally however long it really took.
 */
const DT = 1 / 60
const N = 40

const pixel = new Uint8Array(4)
/** Waits until the graphics card, here a program, has drawn everything. */
const terminar = () => {
  // Reading a pixel back makes the processor wait for all drawing requested so far. Without it the
  // clock would only see the commands being queued.
  const gl = R.getContext()
  gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel)
}

/**
 * Mean time of `fn` in ms, waiting for the drawing included. The first run stays off the clock
 * because it may pay for things done once; 40 runs in 80 ms then give 2.
 */
function media(fn: () => void, n = N): number {
  fn()
  terminar()
  const t = performance.now()
  for (let i = 0; i < n; i++) {
    fn()
    terminar()
  }
  return (performance.now() - t) / n
}

/** One more guard who moves; the first ones stand before the player, the others behind him, out of sight. */
async function agregar(i: number): Promise<Object3D> {
  const o = await cargar('personajes/guardia.glb')
  const cerca = i < 2
  o.position.copy(rig.position)
  // Guards 0 and 1 stand 4.5 to either side and 4 ahead. The rest form rows of ten behind: guard
  // 23 gets x = (3 − 5) × 3 = −6 and z = 35 + 2 × 3 = 41 from the player.
  o.position.x += cerca ? (i ? 4.5 : -4.5) : ((i % 10) - 5) * 3
  o.position.z += cerca ? -4 : 35 + Math.floor(i / 10) * 3
  o.userData.guardia = {}
  const datos = await cargarAnims('enemy')
  // The mixer has to get into `E.mezcladores`, as that list is what `cuadro` advances; a guard
  // missing from it would stand still and cost too little.
  animador(o, datos, mx => E.mezcladores.push(mx)).tocar(Object.keys(datos.clips)[3])
  mundo.add(o)
  return o
}

/** The part of the page's frame that characters cost. */
function cuadro(): void {
  actualizarCuerpoYSombras(DT)
  for (const mx of E.mezcladores) mx.update(DT)
  R.render(scene, cam)
}

export async function medir(): Promise<Record<string, number | string>> {
  // Stops the page's own loop, so that only the frames asked for here are drawn and timed.
  R.setAnimationLoop(null)
  const r: Record<string, number | string> = {}
  // `filter` answers a new array, so removing from `mundo` doesn't disturb the loop.
  for (const o of mundo.children.filter(o => o.userData.guardia)) mundo.remove(o)
  ponerVista('hombro')
  actualizarCamara(DT)

  const calor = await precalentar(R, scene, cam)
  r['shaders once more (ms)'] = calor.ms

  const guardias: Object3D[] = []
  // The numbers must rise: guards are only added, 2, then 18 more, then 40 more.
  for (const cuantos of [2, 20, 60]) {
    while (guardias.length < cuantos) guardias.push(await agregar(guardias.length))
    RES.otrosSombra = 3
    r[`${cuantos} guards, 2 in view: frame (ms)`] = media(cuadro)
    r[`${cuantos} guards, 2 in view: their motions (ms)`] = media(() => {
      for (const mx of E.mezcladores) mx.update(DT)
    }, 200)
    // Still the count of the last picture drawn by `cuadro`, since advancing the motions draws
    // nothing. It is read before the shadow maps get their turn.
    r[`${cuantos} guards, 2 in view: draw calls`] = R.info.render.calls
    r[`${cuantos} guards, 2 in view: all shadow maps (ms)`] = media(() => dibujarSombras(DT))
    r[`${cuantos} guards, 2 in view: draw calls of the maps`] = sombras.llamadas
  }
  // The player's map comes on top of the others, so 0, 1 and 2 stand for one, two and three maps.
  for (const otros of [0, 1, 2]) {
    RES.otrosSombra = otros
    r[`${otros + 1} shadow maps (ms)`] = media(() => dibujarSombras(DT))
    r[`${otros + 1} shadow maps: draw calls`] = sombras.llamadas
  }

  // Aiming and letting go on the run, over and over: each motion of the torso is made once.
  const pintar = () => R.render(scene, cam)
  r['picture with 3 shadows (ms)'] = media(pintar)
  // Same scene and camera as the line before, so the difference between the two times is what
  // reading the shadows costs the picture.
  sombraU.uSombraOn.value = 0
  r['picture without shadows (ms)'] = media(pintar)
  const acciones = () => E.cuerpo?.an.mx.stats.actions.total ?? 0
  const pasear = (cuadros: number) => {
    for (let i = 0; i < cuadros; i++) {
      // 3.45 units a second make 0.0575 a frame. Aiming changes every 30 frames, half a second.
      rig.position.z += 3.45 * DT
      E.tApunta = i % 60 < 30 ? 1 : 0
      actualizarCuerpoYSombras(DT)
    }
  }
  // Two full cycles of aiming create the actions needed before the count starts. The 3000 frames
  // that follow are 50 more cycles, which should add hardly any.
  pasear(120)
  const antes = acciones()
  const t = performance.now()
  pasear(3000)
  r['choosing the motion (ms)'] = (performance.now() - t) / 3000
  r['actions made in 50 s of aiming on the run'] = acciones() - antes
  return r
}
