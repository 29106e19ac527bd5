// The console's sound chip with its music and effect driver, and the way onto the audio thread.
export { BYTES_BLOQUE, decodificarBloque, FILT, MUESTRAS_BLOQUE } from './adpcm'
export { type AvisoCanal, type EstadoChip, HZ, type MensajeChip, SPU, TICK } from './spu'

/** Address of the worklet module, for `audioWorklet.addModule`. It defines the processors "qvr-spu" and "qvr-salida". */
export const moduloChip = async (): Promise<string> => (await import('./worklet?worker&url')).default
