// The stage's own camera steps 30 times a second, the picture more often: this shows it on its way.
import { Vector3 } from 'three'
import type { CamaraJuego, TomaJuego } from '../camara_juego'

const toma = () => ({ pos: new Vector3(), objetivo: new Vector3() })
const copiar = (a: ReturnType<typeof toma>, b: ReturnType<typeof toma>) => {
  a.pos.copy(b.pos)
  a.objetivo.copy(b.objetivo)
}
const antes = toma()
const ahora = toma()
const entre = toma()
const vista = { de: null as CamaraJuego | null, cuadros: 0, camara: -1, corte: false }

/** The next picture begins anew: the last one was shown somewhere else, or long ago. */
export function olvidarTicks(): void {
  vista.de = null
}

/** The camera between its last two steps, one step late. Cuts stay cuts. The answer is reused. */
export function entreTicks(c: CamaraJuego, t: TomaJuego): Readonly<typeof entre> {
  if (c !== vista.de || c.cuadros !== vista.cuadros || t.corte !== vista.corte) {
    const corta = t.camara !== vista.camara && c.G.interpMode === 0
    if (c === vista.de && c.sinDibujo === 0 && t.corte === vista.corte && !corta) copiar(antes, ahora)
    else copiar(antes, t)
    copiar(ahora, t)
    vista.de = c
    vista.cuadros = c.cuadros
    vista.camara = t.camara
    vista.corte = t.corte
  }
  entre.pos.lerpVectors(antes.pos, ahora.pos, c.fraccion)
  entre.objetivo.lerpVectors(antes.objetivo, ahora.objetivo, c.fraccion)
  return entre
}
