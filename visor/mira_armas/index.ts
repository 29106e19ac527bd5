// Sights of weapons and items over the first-person view.
export type { ArmasMira, BlancoGrande } from './blancos'
export { ARCHIVOS, type TipoMira } from './capas'
export { type EstadoMira, hayMiraRifleEscena, MiraArma, miraRifleEscena } from './mira_arma'
