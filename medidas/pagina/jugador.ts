// Runs inside the player page: the player's step and camera against the bare picture, in a stage of 50,000
// triangles.
import { BoxGeometry, BufferAttribute, BufferGeometry, Mesh, MeshBasicMaterial, Vector3 } from 'three'
import { cam, mundo, R, rig, scene } from '../../visor/app/escena_base'
import { E, VISTAS } from '../../visor/app/estado'
import { mover } from '../../visor/app/jugador/movimiento'
import { actualizarCamara, actualizarDucto, ponerVista } from '../../visor/app/jugador/vista'
import { recalcular } from '../../visor/app/nivel/colisiones'
import { primerGolpeCamara } from '../../visor/rayos_camara'

const PIEZAS = 20
const TRIANGULOS = 2500
const CUADROS = 3000

/** One map piece: a field of small blocks, as merged pieces are. */
function pieza(n: number): Mesh {
  const bloque = new BoxGeometry(0.3, 0.3, 0.3).toNonIndexed().getAttribute('position')
  const cuantos = Math.floor(TRIANGULOS / 12)
  const pos = new Float32Array(cuantos * bloque.count * 3)
  for (let i = 0; i < cuantos; i++)
    for (let v = 0; v < bloque.count; v++) {
      const k = (i * bloque.count + v) * 3
      pos[k] = bloque.getX(v) + ((i * 7 + n) % 48) * 0.5 - 12
      pos[k + 1] = bloque.getY(v) + 3.5 + (n % 5)
      pos[k + 2] = bloque.getZ(v) + ((i * 11 + n * 3) % 48) * 0.5 - 12
    }
  const g = new BufferGeometry().setAttribute('position', new BufferAttribute(pos, 3))
  return new Mesh(g, new MeshBasicMaterial({ color: 0x445566 }))
}

const triangulos = () =>
  E.colisiones.reduce((n, m) => n + (m.geometry.index ?? m.geometry.attributes.position).count / 3, 0)

/** Walks round in the yard and answers the mean time of a frame in ms. */
function pasear(cuadros: number): number {
  const dt = 1 / 60
  E.teclas.KeyW = true
  const t = performance.now()
  for (let i = 0; i < cuadros; i++) {
    E.yaw += 0.01
    actualizarDucto()
    mover(dt)
    actualizarCamara(dt)
  }
  const ms = (performance.now() - t) / cuadros
  E.teclas.KeyW = false
  return ms
}

export async function medir(): Promise<Record<string, number | string>> {
  R.setAnimationLoop(null)
  for (let i = 0; i < PIEZAS; i++) mundo.add(pieza(i))
  recalcular()
  const inicio = rig.position.clone()
  const r: Record<string, number | string> = { triángulos: triangulos() }

  // What the processor does for a picture: the drawing itself is waited for outside the clock.
  const gl = R.getContext()
  const pixel = new Uint8Array(4)
  let cuadro = 0
  for (let i = -5; i < 30; i++) {
    const t = performance.now()
    R.render(scene, cam)
    if (i >= 0) cuadro += (performance.now() - t) / 30
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel)
  }
  r['bare render (ms of processor)'] = Number(cuadro.toFixed(2))

  for (const vista of VISTAS) {
    rig.position.copy(inicio)
    ponerVista(vista)
    pasear(300)
    const ms = pasear(CUADROS)
    r[`${vista}: step and camera (ms)`] = Number(ms.toFixed(4))
    r[`${vista}: of the render (%)`] = Number(((ms / cuadro) * 100).toFixed(2))
  }

  // The same camera ray with and without the grids.
  const o = new Vector3(0, 1.5, 8)
  const d = new Vector3(0.3, 0.4, -0.86).normalize()
  const t = performance.now()
  for (let i = 0; i < CUADROS; i++) primerGolpeCamara(o, d, 4, E.colisiones)
  r['camera ray (µs)'] = Number((((performance.now() - t) / CUADROS) * 1000).toFixed(2))

  // Ten minutes of walking.
  const memoria = () =>
    'memory' in performance ? (performance.memory as { usedJSHeapSize: number }).usedJSHeapSize : 0
  const antes = memoria()
  pasear(36_000)
  r['memory after ten minutes (MB more)'] = Number(((memoria() - antes) / 1e6).toFixed(1))
  return r
}
