// The challenge rooms' briefings in the player's language.
export { type Entrada, iniciar, precargar, type Traduccion, traduccion } from './archivo'
export {
  armados,
  type BloqueVentana,
  dibujarVentana,
  type MisionTexto,
  type PanelTraducido,
  panel,
  sinAcentos,
  type VentanaTraducida,
  ventana,
} from './textos'
