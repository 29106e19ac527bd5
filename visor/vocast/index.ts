// The radio: its screen, and the voices that all others ask for here.
export { ABXY, type BotonConNombre, type LecturaPad, P, UDLR } from './botones'
export type { ArchivoLlamada, Cara, DatosEvento, Evento, TipoEvento } from './llamada'
export { SE } from './sonidos'
export type { Aviso, LlamadaExtra, OpcionesVocast, RegistroRadio } from './tipos'
export { ESTADO } from './tipos'
export { H, W } from './trazo'
export { Vocast } from './vocast'
export { Voces, type Voz } from './voces'
