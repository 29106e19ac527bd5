// How encounters speak: one voice at a time, with its lines, and the list of voices that a fight goes through.
export { Flujo, type OpcionesFlujo, type VocesFlujo } from './flujo'
export { type EstadoLista, VoiceSys } from './lista'
export { type SubJefe, subDeLinea } from './subtitulos'
