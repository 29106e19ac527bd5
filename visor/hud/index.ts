// The 2D display: shared layout, menu font, bars, and the status display itself.
export { ATLAS, atlasNum, CLUT_NUM, cargarAtlasHud, type Indices, type Tinte } from './atlas'
export { BARRA_O2, BARRA_VIDA, barraMenu, type EstiloBarra } from './barra'
export {
  CAJA_HUD,
  CASILLA,
  configurarHud,
  type Disposicion,
  disposicionHud,
  hayModoHud,
  MODOS_HUD,
  type ModoHud,
  modoHud,
  ponerModoHud,
  RADAR,
  reservarHud,
  VIDA_HUD,
} from './disposicion'
export { type ArmaHud, type DatosHud, Hud } from './hud'
export { anchoTextoMenu, glifos, glifosMenu, SIGNOS, textoMenu } from './letra'
export { DIGITO7 } from './panel_estado'
export type { MuroRadar, PuntoRadar } from './radar'
export { Raster } from './raster'
