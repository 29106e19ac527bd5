// The view from above in the places where something could come between it and the player.
import { PerspectiveCamera, Vector3 } from 'three'
import { beforeAll, expect, test } from 'vitest'
import { CamaraJuego } from '../../visor/camara_juego'
import { FOSO } from './bombas/nombres'
import { escenario, type IdEscenario } from './index'

/**
 * Used for the game's camera and for the one that checks it: were they to differ, the picture's
 * edges would not agree.
 */
const ASPECTO = 16 / 9
/** Ticks until the camera rests. */
const LLEGA = 90

beforeAll(() => {
  for (const id of ['salina', 'bombas'] as const) escenario(id)
})

/** What the camera shows of somebody who stands there. */
function ver(id: IdEscenario, x: number, y: number, z: number) {
  // A new camera for each place, so nothing carries over from the last; the same pose is fed in
  // until it settles.
  const c = new CamaraJuego()
  c.usarDatos(escenario(id).camaras as Record<string, unknown>)
  for (let i = 0; i < LLEGA; i++) c.cuadro({ pos: { x, y, z }, cabezaY: y + 1.6 })
  const { pos, objetivo, fov } = c.resultado(ASPECTO)
  const cam = new PerspectiveCamera(fov, ASPECTO, 0.05, 100)
  // Position first, since lookAt starts from it; then the matrices, which project reads.
  cam.position.copy(pos)
  cam.lookAt(objetivo)
  cam.updateMatrixWorld()
  // project overwrites its vector, so callers pass a new one each time. Walls are not considered,
  // only the frame and the far plane.
  const sale = (p: Vector3) => {
    const { x, y, z } = p.project(cam)
    return Math.abs(x) < 1 && Math.abs(y) < 1 && z < 1
  }
  return { ojo: pos, sale }
}

test('in the lit shed he is always in the picture, and from the door and most places so is the gun', () => {
  const arma = escenario('salina').nivel.actores.find(a => a.item === 'TERVIK')!
  const carta = () => new Vector3(...arma.p).divideScalar(1000)
  let lugares = 0
  let conArma = 0
  // Nine by six places, so the gun must show in at least 41 of 54.
  for (let x = 13.6; x < 21.6; x += 0.97)
    for (let z = 9.5; z < 13.6; z += 0.78) {
      const { sale } = ver('salina', x, 0.9, z)
      // x and z are in the comparison so that a failure names the place.
      expect([x, z, sale(new Vector3(x, 2, z))]).toEqual([x, z, true])
      lugares++
      if (sale(carta())) conArma++
    }
  expect(conArma / lugares).toBeGreaterThan(0.75)
  for (const x of [17, 17.5, 18]) expect(ver('salina', x, 0.9, 9.3).sale(carta())).toBe(true)
})

test('beside the stairs of the pit the gallery is never between him and the camera', () => {
  for (const z of [-0.5, 1, 2.5, 4]) {
    const { ojo, sale } = ver('bombas', -5.6, FOSO, z)
    // The frame test ignores walls, so the eye's height has to show that it stays below the
    // gallery.
    expect(ojo.y).toBeLessThan(-0.25)
    expect(sale(new Vector3(-5.6, FOSO + 1, z))).toBe(true)
  }
})
