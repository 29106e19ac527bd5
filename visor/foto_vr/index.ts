// Photo sessions: a posed doll on a round set, and a player who walks about it with his camera.
export { leerBloque } from './bloque'
export { FOV } from './intro'
export { SesionFoto } from './sesion'
export type { BloqueFoto, OpcionesFoto } from './tipos'
