// What the headset's panels cost in a frame, with a hand that points and a stick that is held.
import { VRPaneles } from '../visor/vr_paneles'
import { CascoFalso, def, lienzosFalsos } from '../visor/vr_paneles/maqueta'

/** In all, for each count of panels. */
const PANELES = 6_000_000
const TIPOS = ['centro', 'hud', 'aviso', 'izq', 'der', 'subtitulo', 'arriba', 'visera']

export async function medir(): Promise<Record<string, number | string>> {
  Object.assign(globalThis, { document: lienzosFalsos().document })
  const r: Record<string, number | string> = {}
  for (const cuantos of [22, 200]) {
    const casco = new CascoFalso()
    const vr = new VRPaneles({ xr: casco })
    const lienzo = document.createElement('canvas')
    const corte = { x: 0, y: 0, w: 100, h: 50, lw: 100, lh: 50, e: 1 }
    for (let i = 0; i < cuantos; i++)
      vr.agregar(
        def(`p${i}`, {
          tipo: TIPOS[i % TIPOS.length] ?? 'hud',
          // Panels 0, 3, 6 and so on answer false: of 22 panels 8 stay hidden and 14 ask to be
          // shown. Panel p1, which the hand points at below, must be among those that answer true.
          visible: () => i % 3 > 0,
          lienzo: () => lienzo,
          recorte: () => corte,
          entrada: { tocar() {}, apuntar() {} },
        }),
      )
    vr.update()
    casco.apuntar('right', vr.puntoDe('p1', 50, 25))
    casco.palanca('left', 1, 0)
    // More panels get fewer frames, so both counts go through about the same number of panel
    // updates: 200 panels give 30,000 frames, while 22 give 272,727.27, which the loop below
    // rounds up to 272,728.
    const cuadros = PANELES / cuantos
    const correr = () => {
      for (let i = 0; i < cuadros; i++) vr.update(1 / 72)
    }
    // One full run without a clock, so that compiling and first-time work are over before heap and
    // time are read.
    correr()
    const memoria = process.memoryUsage().heapUsed
    const t = performance.now()
    correr()
    const ms = performance.now() - t
    const bytes = (process.memoryUsage().heapUsed - memoria) / cuadros
    const nombre = `${cuantos} paneles, ${vr.mostrados.length} a la vista`
    r[`${nombre}: µs por cuadro`] = (ms * 1000) / cuadros
    r[`${nombre}: bytes por cuadro`] = Math.round(bytes)
  }
  return r
}
