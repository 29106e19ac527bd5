// The stage's own camera, for the view from above.
export { CamaraJuego, type OpcionesCamara, SALAS, type TomaJuego } from './camara_juego'
export { ENTRAR, SALIR } from './cambios'
export type { AccionCamara, AtaduraCamara, CajaDetras, ComandoCamara, DatosCamara } from './datos'
export { acciones, leerDatos } from './datos'
export { and12, copiar, nearExp2, nearExp4, nearPhase, poner, type Vec, vec, vecDir2 } from './enteros'
export type { EntradaOrvek, VistaOrvek } from './orvek'
export { FLAG } from './registros'
