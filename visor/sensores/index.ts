// The security devices of a stage: cameras, gun cameras, searchlights, mines, beams, danger zones.
export { Aparato } from './aparato'
export { SE } from './constantes'
export { Fennick } from './fennick'
export { Sensores } from './sensores'
export type * from './tipos'
