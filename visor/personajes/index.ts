// Scripted characters: what they share, what they are made from, and how they come into a stage.
export { ANG, difS, dir4096, FPS, MM, randS, randU, ratan2 } from '../jefes'
export { AGARRE, CAPTURA } from './agarre'
export type { BalaPersonaje, OpcionesBala } from './balas'
export {
  type Creado,
  crearIdria,
  crearPersonaje,
  destruirIdria,
  destruirPersonaje,
  esIdria,
  esPersonaje,
  FAMILIAS,
  type Familia,
  personajesDe,
  TIPOS_IDRIA,
} from './despachador'
export { botonMandoVR, type Mando, mandoDe, PAD, PAD_UDLR } from './mando'
export { asentir, engancharGuion, olvidarPendientes, tomarPendientes } from './mensajes'
export { CLASES_MUNECO, MOV_DOLL, type TipoMuneco } from './munecos'
export { difAbs, dirVec3, Personaje, SIN_PAREDES, SIN_SUELO, vecDir } from './personaje'
export { Sistema, VOZ_ESPERA } from './sistema'
export { HASH, PLAYER, STATE, TIPOS_DELEGADOS, TIPOS_SOBRANTES } from './tablas'
export type * from './tipos'
export { FLUJO, Vox } from './vox'
