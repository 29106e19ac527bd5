// Fewer draw calls for the same picture: merged map pieces, characters drawn as one, nobody drawn unseen.
export { posturaDe } from './esqueleto'
export {
  abrirImagen,
  anotarImagen,
  type ImagenGlb,
  olvidarImagenes,
  prepararImagenes,
  traerModelo,
} from './imagenes'
export { esMallaUnida, MallaUnida } from './malla_unida'
export { MapaJunto, soloSuma } from './mapa'
export {
  claveTextura,
  leerGlb,
  type MaterialGlb,
  type ModeloGlb,
  type Numeros,
  type ParteGlb,
  type TexturaGlb,
} from './modelo_glb'
export { ordenOpaco } from './orden'
export { parcheAtlas } from './parche_atlas'
export { engancharDibujo } from './pases'
export { cullingPersonajes, prepararPersonajes } from './personajes'
export { refrescarNormalesUnidas } from './plantilla'
export { CUENTA, guardarRend, REND } from './rend'
export { type Lanzan, lanzaTodo, quienesLanzan, siluetaDe } from './sombra_unida'
export { Tanda } from './tanda'
export { hashTextura, texturasQueCorren } from './textura'
export { unirMallas, unirSiempre } from './unir'
