// The binoculars, and what every sight is made of: sight files, whole pixels, the frame.
export {
  ALTO_FRAME,
  apagada,
  colocar,
  fase,
  H0,
  type Hoja,
  Lienzos,
  lineaClara,
  MAX_DT,
  type PanelesVR,
  Pantalla,
  type Pintar,
  puestos,
  RITMO,
  trazar,
  VISERA,
  W0,
} from './marco'
export { type EstadoScope, HUD_DISP_DELAY, MiraScope, SE_MIRA } from './mira_scope'
export { nuevoPliego } from './pliego'
export { BANDAS, histogramaProfundidad } from './profundidad'
export { calc, linea, type Papel, type Puntos, poligono, rgb } from './raster'
export { cargarVistel, leerVistel, type Primitiva, type Vistel } from './vistel'
