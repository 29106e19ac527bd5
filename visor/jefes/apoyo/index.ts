// Services that an encounter may ask for beside its manager's: script messages, a camera for its scenes, targets
// for the homing missile, straight bullets, speech, black bars. Also the whole-number mathematics that go with them.
export { Apoyo, apoyo, apoyoActual } from './apoyo'
export { enCasco } from './camara'
export type { Caja, Grande } from './grandes'
export { HASH, idiv, isqrt, rcos, rsin, strcode } from './numeros'
export type { BalaRecta, OpcionesBala } from './rectas'
