// The radio: its screen, which draws itself on a plane of its own and reads the controllers itself, and the sign of a
// call.
import * as THREE from 'three'
import { lugarDe, metrosPorPixel } from '../colocar'
import type { VRPaneles } from '../vr_paneles'

interface Radio {
  readonly abierto: boolean
  malla: THREE.Mesh | null
  panelVR(lib: typeof THREE, ancho: number): THREE.Mesh | null
  /** Drawn over the game's frame; hidden while nobody calls, and between two rings. */
  readonly cvAviso: HTMLCanvasElement | null
  /** The button that the sign names. */
  readonly avisado: string
}
export interface ConVocast {
  vocast?: Radio | null
}

const LOGICO = { w: 320, h: 224 } as const

/** The part of the frame that holds the sign. */
const LLAMADA = { x: 0, y: 44, w: 320, h: 32, lw: 320, lh: 32, e: 1 } as const

export function conectarVocast(vr: VRPaneles, { vocast: v }: ConVocast): void {
  if (!v || vr.panel('vocast')) return
  const malla = v.malla ?? v.panelVR(THREE, LOGICO.w * metrosPorPixel(lugarDe(vr, 'centro').dist))
  if (malla)
    vr.agregar({
      id: 'vocast',
      tipo: 'centro',
      prio: 80,
      exclusivo: true,
      logico: LOGICO,
      malla,
      visible: () => v.abierto,
      captura: () => true,
    })
  vr.agregar({
    id: 'vocast_llamada',
    tipo: 'arriba',
    prio: 65,
    visible: () => !v.abierto && !!v.cvAviso && !v.cvAviso.hidden,
    lienzo: () => v.cvAviso,
    recorte: () => LLAMADA,
    firma: () => v.avisado,
  })
}
