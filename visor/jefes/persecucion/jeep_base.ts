// The chase kit: the player rides a vehicle that stays where it is, and the world moves past it. What its parts expect
// of whoever runs a chase stands in `sistema.ts`.
export { BalaJeep, cuadroBalas, type OpcionesBalaJeep, type ParedJeep } from './bala'
export { Blanco, conflicto, type Dueño, enLineaBlancos, LADO, P, powerTarget, pushTarget, T } from './blancos'
export { Cuerpo } from './cuerpo'
export { cuadroEfectos, type Efecto, efecto, type OpcionesEfecto } from './efectos'
export { fuego, humo } from './hojas'
export * from './numeros'
export { DIR, HOJA, Recursos, TEXTURA, TEXTURAS } from './recursos'
export { type ActorJeep, GAME_STATUS, nuevoSistema, type Sistema, soltarSistema } from './sistema'
export { chispa, explosion, fogonazo, sangre, sprite } from './sprites'
