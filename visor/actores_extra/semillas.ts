// One invisible thing of each way of drawing. While they are in the stage, its shaders stay built: the first
// spark of a fight, and every later one, finds its own ready.
import { Group } from 'three'
import type { ActoresExtra } from './actores_extra'
import { lineas } from './chispas'
import { MODO, mallaQuads, materialDeConsola, PLENO, sprite } from './consola'
import { materialDePapel } from './papeles'

export function sembrar(E: ActoresExtra): Group {
  const humo = E.tex('smoke')
  const g = new Group()
  g.visible = false
  g.add(
    mallaQuads(1, materialDeConsola(humo, MODO.mitad)),
    mallaQuads(1, materialDeConsola(humo, MODO.suma)),
    mallaQuads(1, materialDePapel(humo)),
    sprite(humo, MODO.suma, PLENO, 1, 1),
    lineas(new Float32Array(6)),
  )
  E.din.scene.add(g)
  return g
}
