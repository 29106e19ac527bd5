// The loading screen, drawn anew from what the page's own says.
import { limitar } from '../../comun/unidades'
import { letraLista, lienzoNuevo } from '../lienzos'
import { COLOR } from '../tablas'
import type { VRPaneles } from '../vr_paneles'
import { type ConPagina, opacidadDe } from './pagina'

const W = 320
/**
 * The canvas has 320 by 64 pixels for 240 by 48 logical ones, so text and bar are drawn a third
 * larger than they measure on the panel.
 */
const H = 64
/** Fainter than this it has gone. */
const SE_VE = 0.05
const GRANDE = '16px QVR8'

export function conectarCarga(vr: VRPaneles, { dom }: ConPagina): void {
  const e = dom?.getElementById('pantalla-carga')
  if (!e || vr.panel('carga')) return
  const [rotulo, parte] = ['.pc-t', '.pc-p'].map(c => e.querySelector(c))
  const titulo = () => rotulo?.textContent || 'LOADING'
  const cuanto = () => parte?.textContent ?? ''
  const lienzo = lienzoNuevo(W, H)

  vr.agregar({
    id: 'carga',
    tipo: 'centro',
    prio: 98,
    exclusivo: true,
    solo: true,
    pixel: false,
    logico: { w: 240, h: 48 },
    // Only the inline style counts: any display other than flex hides the panel.
    visible: () => e.style.display === 'flex' && opacidadDe(e.style.opacity, 1) > SE_VE,
    lienzo: () => lienzo,
    // Title, progress and the state of the font together decide whether the picture is still the
    // right one.
    firma: () => `${titulo()}|${cuanto()}|${letraLista(GRANDE)}`,
    preparar() {
      const c = lienzo.getContext('2d')
      if (!c) return
      c.clearRect(0, 0, W, H)
      c.textAlign = 'center'
      c.textBaseline = 'top'
      c.fillStyle = COLOR.claro
      c.font = `${GRANDE}, monospace`
      c.fillText(titulo(), W / 2, 4)
      c.lineWidth = 2
      c.strokeStyle = COLOR.marco
      c.strokeRect(41, 31, 238, 12)
      c.fillStyle = COLOR.medio
      // A text such as "45%" gives 45 and a bar of 104.4 pixels. Text without a leading number
      // counts as 0, and the limit keeps the bar inside its frame.
      c.fillRect(44, 34, 232 * limitar((Number.parseFloat(cuanto()) || 0) / 100, 0, 1), 6)
      c.font = '10px QVR, Consolas, monospace'
      c.fillText(cuanto(), W / 2, 48)
    },
  })
}
