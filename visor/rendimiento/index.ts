// Fewer draw calls for the same picture: merged map pieces, characters drawn as one, nobody drawn unseen.
export { esMallaUnida, MallaUnida } from './malla_unida'
export { ordenOpaco } from './orden'
export { parcheAtlas } from './parche_atlas'
export { cullingPersonajes, prepararPersonajes } from './personajes'
export { refrescarNormalesUnidas } from './plantilla'
export { CUENTA, guardarRend, REND } from './rend'
export { hashTextura, texturasQueCorren } from './textura'
export { unirMallas, unirSiempre } from './unir'
