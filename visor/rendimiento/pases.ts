// Every drawing of the renderer is a pass with a number of its own. Objects that decide for each pass whether
// they are drawn find it by the layers that they are tested against.
import type { ArrayCamera, Camera, Layers, WebGLRenderer } from 'three'

interface Pase {
  camara: Camera | ArrayCamera
  id: number
}

/** Passes may nest: a reflection is drawn within the picture. Records are reused. */
const pila: Pase[] = []
let hondo = 0
let ultimo = 0
/** A pass that never ended must not hold others up. */
const HONDO_MAX = 16

const enganchados = new WeakSet<WebGLRenderer>()

/** Wraps the renderer's draw call, once; `antes` runs before each. */
export function engancharDibujo(R: WebGLRenderer, antes: () => void): void {
  if (enganchados.has(R)) return
  enganchados.add(R)
  const dibujar = R.render.bind(R)
  R.render = (escena, camara) => {
    antes()
    if (hondo > HONDO_MAX) hondo = 0
    const nivel = hondo++
    const pase = (pila[nivel] ??= { camara, id: 0 })
    pase.camara = R.xr.enabled && R.xr.isPresenting ? R.xr.getCamera() : camara
    pase.id = ++ultimo
    try {
      dibujar(escena, camara)
    } finally {
      hondo = nivel
    }
  }
}

/** The running pass when these are the layers of its camera or of one of its eyes; else 0. */
export function renderDe(capas: Layers): number {
  if (!hondo) return 0
  const { camara, id } = pila[hondo - 1]
  if (camara.layers === capas) return id
  if ('cameras' in camara) for (const ojo of camara.cameras) if (ojo.layers === capas) return id
  return 0
}
