// The headset as the renderer's own session has it.
import type { Camera, Object3D, WebGLRenderer, XRTargetRaySpace } from 'three'
import type { AdaptadorCasco, FuenteCasco } from './tipos'

const NINGUNA: readonly FuenteCasco[] = []

export function adaptadorRenderer(R: WebGLRenderer | null, camara: Camera | null): AdaptadorCasco {
  const xr = R?.xr
  /** Which source each of the two controllers is, since it has told of its connection. */
  const mandos: { o: XRTargetRaySpace; f: unknown }[] = []
  for (let i = 0; xr && i < 2; i++) {
    const m = { o: xr.getController(i), f: null as unknown }
    m.o.addEventListener('connected', e => {
      m.f = e.data
    })
    m.o.addEventListener('disconnected', () => {
      m.f = null
    })
    mandos.push(m)
  }

  /** Null between frames, and while the headset has lost itself. */
  function pose(): Float32Array | null {
    try {
      const espacio = xr?.getReferenceSpace()
      return (espacio && xr?.getFrame()?.getViewerPose(espacio)?.transform.matrix) ?? null
    } catch {
      return null
    }
  }

  return {
    activo: () => xr?.isPresenting ?? false,
    cabeza(m) {
      const p = pose()
      if (!p) return xr ? m.copy(xr.getCamera().matrixWorld) : null
      m.fromArray(p)
      const base = camara?.parent
      if (base) {
        base.updateWorldMatrix(true, false)
        m.premultiply(base.matrixWorld)
      }
      return m
    },
    fuentes: () => xr?.getSession()?.inputSources ?? NINGUNA,
    rayo(f): Object3D | null {
      for (const m of mandos) if (m.f === f) return m.o
      // Connected before anybody listened.
      const fuentes = xr?.getSession()?.inputSources
      for (let i = 0; fuentes && i < mandos.length; i++) if (fuentes[i] === f) return mandos[i]?.o ?? null
      return null
    },
    sesion: () => xr?.getSession() ?? null,
  }
}
