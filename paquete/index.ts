// The data pack: read, brought onto the device, and served from there.
export { buscarActivo, buscarParte, cerrojoDe, ordenar, type Parte } from './almacen'
export { esCodigo, textoFallo } from './fallo'
export { decir, type Frase, traducirPagina } from './frases'
export type { EstadoServicio } from './mensajes'
export { type ContextoPanel, PanelPaquete } from './panel'
export {
  alAvisar,
  avisarCambio,
  casa,
  hayPaquete,
  iniciarServicio,
  ofertaDelSitio,
  preguntarEstado,
  puedeGuardar,
  respondePaquete,
  tomarControl,
} from './servicio'
