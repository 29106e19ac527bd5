// The page's sound: one object `sonido`, the names of its effects, and effects with a place.
export { type ContextoLugar, seEn, seReglas } from './lugar'
export { EFECTOS_REGLAS, SE } from './se'
export { MODO, type PuntoSonido, Sonido, type SonidoEscenario, sonido } from './sonido'
