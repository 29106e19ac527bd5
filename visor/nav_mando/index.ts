export { type OpcionesAyuda, textoAyuda } from './ayuda'
export { type Direccion, type Flanco, FlancosMando, NavMando } from './foco'
