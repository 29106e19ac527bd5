// Script variables, expressions, the radio's tables and the interpreter that other interpreters extend.

export { bloqueDe, comandoBase, esOpcion, opcionesValoradas, primerBloque, procDe } from './comandos'
export {
  type Argumento,
  type Bloque,
  type DocumentoGuion,
  type ImagenVars,
  type Item,
  leerArgumento,
  leerBloque,
  leerDocumento,
  leerImagen,
  type Orden,
  type Sentencia,
  type Zonas,
} from './documento'
export { entero, exprZSL, SIN_ARGS, type Valor, valorZSL } from './expresion'
export {
  type Atadura,
  type Cuerpo,
  type Espera,
  Guion,
  type OpcionesGuion,
  pedirJSON,
  type Salida,
  type SistemaGuion,
} from './guion'
export { HASH, oTodo } from './nombres'
export {
  type Contacto,
  type EnlaceVocast,
  leerContactos,
  type Memoria,
  MemoriaRadio,
  TablaRadio,
} from './radio'
export { VarsZSL } from './vars'
