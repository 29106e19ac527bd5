// All that the sample pack is made of: one line for each contribution, built in this order.
import { aparatos } from './aparatos'
import { armas } from './armas'
import { escribirCatalogo } from './catalogo'
import { escribirEscenarios } from './escenarios'
import { escenas } from './escenas'
import { extras } from './extras'
import { desarrollo } from './extras/desarrollo'
import { sinUsar } from './extras/sin_usar'
import { final } from './final'
import { escribirGuiones } from './guion'
import { hud } from './hud'
import { pantallaJefes } from './hud/jefes'
import { marcas } from './marcas'
import { escribirNubes } from './mundo/nubes'
import { museo } from './museo'
import { escribirObjetos } from './objetos'
import type { Paquete, Parte } from './paquete'
import { partida } from './partida'
import { personajes } from './personajes'
import { mapaVoces, radio } from './radio'
import { salas } from './salas'
import { fotos } from './salas/foto'
import { misiones } from './salas/misiones'
import { recorrido } from './salas/recorrido'
import { sonido } from './sonido'
import { textos } from './textos'
import { titulo } from './titulo'
import { vivos } from './vivos'

const ficha = (p: Paquete) => p.json('paquete.json', { formato: 'hw-paquete', version: 1 })

export const PARTES: Record<string, Parte> = {
  ficha,
  escenarios: escribirEscenarios,
  nubes: escribirNubes,
  objetos: escribirObjetos,
  vivos,
  guiones: escribirGuiones,
  final,
  titulo,
  // After the stages, which bring the scenes themselves; captions in other languages come last.
  extras,
  fotos,
  misiones,
  // After the missions: it gathers their briefings, too.
  salas,
  recorrido,
  escenas,
  partida,
  hud,
  pantallaJefes,
  marcas,
  personajes,
  armas,
  aparatos,
  sonido,
  textos,
  radio,
  mapaVoces,
  // It lists stages, scenes and voices.
  desarrollo,
  museo,
  // After all rooms: it gathers their briefings.
  // Last: they list the models that the others wrote.
  catalogo: escribirCatalogo,
  sinUsar,
}
