// A camera that flies where it likes, and what it takes: large flat pictures and panoramas.
export { CamaraLibre, type Vuelo } from './camara'
export { descargar } from './descarga'
export { type Foto, sacarFoto, type TipoFoto, tamañoDe } from './foto'
export { conXMP360 } from './panorama'
