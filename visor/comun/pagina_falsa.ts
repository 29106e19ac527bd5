// Stand-ins for the browser's page, for tests in Node.
import { vi } from 'vitest'

/** A canvas whose brush takes every order and draws nothing. */
export function lienzoMudo(): unknown {
  const lienzo = { width: 0, height: 0, style: {}, hidden: false, getContext: () => pincel }
  const imagen = (w: number, h: number) => ({ width: w, height: h, data: new Uint8ClampedArray(w * h * 4) })
  const degradado = () => ({ addColorStop() {} })
  const hace: Record<string, unknown> = {
    canvas: lienzo,
    createLinearGradient: degradado,
    createRadialGradient: degradado,
    measureText: () => ({ width: 0 }),
    createImageData: imagen,
    getImageData: (_x: number, _y: number, w: number, h: number) => imagen(w, h),
  }
  const pincel: unknown = new Proxy(hace, { get: (o, k) => o[String(k)] ?? (() => {}) })
  return lienzo
}

/**
 * An empty page that is being looked at, until `vi.unstubAllGlobals`; `mas` is what else stands on it. Answers its
 * window, where events arrive.
 */
export function ponerPagina(mas: object = {}): EventTarget {
  const ventana = new EventTarget()
  for (const f of ['addEventListener', 'removeEventListener', 'dispatchEvent'] as const)
    vi.stubGlobal(f, ventana[f].bind(ventana))
  const nada = { getElementById: () => null, querySelector: () => null, createElement: lienzoMudo }
  vi.stubGlobal('document', Object.assign(mas, { hidden: false, ...nada, body: { append() {} }, ...mas }))
  return ventana
}
