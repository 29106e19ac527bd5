// The player's controls. Load it before every other reader of input: its key listener and its pad list
// stand in front of them all.
import { ACCIONES } from './acciones'
import { ponerTactil, restaurarTactil, tactil } from './ajustes_tactil'
import { instalarAparato } from './aparato'
import {
  asignarBoton,
  asignarTecla,
  config,
  permutacion,
  ponerTipoMando,
  restaurar,
  restaurarMando,
  restaurarTeclado,
  traduccion,
} from './configuracion'
import { bloquearMando, instalarMandos, mando, mandosCrudos, preferirMando, simular } from './mandos'
import { tipoMando } from './nombres_mando'
import { asignarQuest, ponerQuest, quest, restaurarQuest, rotarQuest } from './quest'
import { instalarTeclado } from './teclado'
import {
  instalarVibracion,
  PATRONES,
  ponerVibra,
  vibraActiva,
  vibraciones,
  vibrar,
  vibrarSE,
} from './vibracion'

export { ACCIONES, type Accion, ASIGNABLES, B } from './acciones'
export { type AjustesTactil, ponerTactil, restaurarTactil, TACTIL, tactil } from './ajustes_tactil'
export {
  type Aparato,
  alCambiarNombres,
  aparato,
  mirarAparato,
  nombreDe,
  nombreLlega,
  ponerCasco,
} from './aparato'
export { alCambiar } from './cambios'
export {
  asignarBoton,
  asignarTecla,
  botonDe,
  config,
  ponerTipoMando,
  restaurar,
  restaurarMando,
  restaurarTeclado,
  tecla_reservada,
  teclasDe,
} from './configuracion'
export {
  detectarTipo,
  NOMBRE_BOTON,
  NOMBRE_TIPO,
  NOMBRE_TIPO_EN,
  NOMBRES_MANDO,
  nombreAscii,
  TIPOS_MANDO,
  type TipoMando,
} from './familias'
export {
  apretadoCrudo,
  bloquearMando,
  hayMandoDemo,
  type Mando,
  mando,
  mandoConectado,
  mandoDemo,
  mandosCrudos,
  type Palanca,
  palanca,
  preferirMando,
} from './mandos'
export { nombreAccionMando, nombreBotonMando, nombresMando, tipoMando } from './nombres_mando'
export { nombreTecla, rotuloTecla } from './nombres_tecla'
export {
  ACCIONES_QUEST,
  type AccionQuest,
  ANGULOS_GIRO,
  accionQuest,
  asignarQuest,
  ayudaQuest,
  BOTONES_QUEST,
  botonQuestDe,
  type Lado,
  mapaQuest,
  mayusculas,
  pasoLista,
  ponerQuest,
  quest,
  restaurarBotonesQuest,
  restaurarQuest,
  rotarQuest,
  VELOCIDADES_GIRO,
  VIBRAS_QUEST,
  vibraQuest,
  ZONAS_MUERTAS,
} from './quest'
export { bloquearEntrada, type FiltroTeclas } from './teclado'
export {
  type ContextoVibracion,
  configurarVibracion,
  type OpcionesVibrar,
  PATRONES,
  type Patron,
  ponerVibra,
  vibraActiva,
  vibrar,
  vibrarCuadro,
  vibrarCuadros,
  vibrarDisparo,
  vibrarSE,
} from './vibracion'

// Where there is no window, as in a plain Node process, the exports still load, but none of the
// four installers runs and no global is set.
if (typeof window !== 'undefined') {
  instalarAparato()
  instalarTeclado()
  // Module code is evaluated once per page, and this call needs that: it keeps the current
  // getGamepads as the source of raw pads and then puts logicos in its place. A second call would
  // take logicos for that source, and the list would ask itself for pads.
  instalarMandos()
  instalarVibracion()
  const diagnostico = {
    config,
    ACCIONES,
    PATRONES,
    vibraciones,
    tactil,
    quest,
    // A getter reads the imported binding at each access. A plain property would keep the value
    // from load time, even if configuracion later assigned another. `quest` needs no getter, as
    // its record is changed in place.
    get traduccion() {
      return traduccion
    },
    // Entry i is the raw button that feeds logical button i: if it starts with [1, 0], logical
    // button 0 reads raw button 1. Null means that buttons pass through unchanged.
    get permutacion() {
      return permutacion
    },
    ...{ asignarTecla, asignarBoton, ponerTipoMando, restaurar, restaurarTeclado, restaurarMando },
    ...{ mando, mandosCrudos, tipoMando, bloquearMando, preferirMando, simular },
    ...{ vibrar, vibrarSE, vibraActiva, ponerVibra, ponerTactil, restaurarTactil },
    ...{ ponerQuest, asignarQuest, rotarQuest, restaurarQuest },
  }
  // Wrapped in an outer object, `diagnostico` is handed over by reference and its getters survive.
  // Passed directly as the source, they would be read once and copied as fixed values.
  Object.assign(window, { __controles: diagnostico })
}
