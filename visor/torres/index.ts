// Towers: storeys that stand one above the other, and the lift between them.
export { type ContextoAscensor, EL, PARADA, TorvaneEl } from './ascensor'
export { type DatosAscensor, type DatosTorre, leerAscensor, leerTorre, SECCIONES } from './datos'
export { deLaEntrada } from './entrada'
export { BOTON } from './mandos'
export { type ContextoTorre, hashTrampa, navegador, type SegmentoTorre, Torvane } from './torvane'
