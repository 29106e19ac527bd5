// The radio's screen. It draws itself on a plane of its own and reads the controllers itself.
import * as THREE from 'three'
import { lugarDe, metrosPorPixel } from '../colocar'
import type { VRPaneles } from '../vr_paneles'

interface Radio {
  readonly abierto: boolean
  malla: THREE.Mesh | null
  panelVR(lib: typeof THREE, ancho: number): THREE.Mesh | null
}
export interface ConVocast {
  vocast?: Radio | null
}

const LOGICO = { w: 320, h: 224 } as const

export function conectarVocast(vr: VRPaneles, { vocast: v }: ConVocast): void {
  if (!v || vr.panel('vocast')) return
  const malla = v.malla ?? v.panelVR(THREE, LOGICO.w * metrosPorPixel(lugarDe(vr, 'centro').dist))
  if (!malla) return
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
}
