// The device that the game runs on.

const CASCOS = /OculusBrowser|Quest|Pico|Wolvic|VR/i

type Gl = { getContext(): WebGLRenderingContext | WebGL2RenderingContext }

/**
 * A missing extension and a context that throws both give an empty string, so the rest of the
 * description still gets through.
 */
function gpu(d: Gl): string {
  try {
    const gl = d.getContext()
    const ext = gl.getExtension('WEBGL_debug_renderer_info')
    return ext ? String(gl.getParameter(ext.UNMASKED_RENDERER_WEBGL)) : ''
  } catch {
    return ''
  }
}

/**
 * Screen, window and pointer are read at each call, so the answer can change after the device is
 * turned or the window resized.
 */
export const describirAparato = (d: Gl) => ({
  ua: navigator.userAgent,
  gpu: gpu(d),
  pantalla: `${screen.width}x${screen.height}@${devicePixelRatio}`,
  ventana: `${innerWidth}x${innerHeight}`,
  tactil: matchMedia('(pointer: coarse)').matches,
  nucleos: navigator.hardwareConcurrency,
  ram: navigator.deviceMemory,
})

/** The same, and how the page got here. */
export const dispositivo = (d: Gl) => ({
  ...describirAparato(d),
  casco: CASCOS.test(navigator.userAgent),
  ruta: location.pathname,
  https: location.protocol === 'https:',
})
