// All that the sample pack is made of: one line for each contribution, built in this order.
import { escribirCatalogo } from './catalogo'
import { escribirEscenarios } from './escenarios'
import { escribirGuiones } from './guion'
import { hud } from './hud'
import { marcas } from './marcas'
import { escribirNubes } from './mundo/nubes'
import { escribirObjetos } from './objetos'
import type { Paquete, Parte } from './paquete'
import { personajes } from './personajes'
import { sonido } from './sonido'

const ficha = (p: Paquete) => p.json('paquete.json', { formato: 'hw-paquete', version: 1 })

export const PARTES: Record<string, Parte> = {
  ficha,
  escenarios: escribirEscenarios,
  nubes: escribirNubes,
  objetos: escribirObjetos,
  guiones: escribirGuiones,
  hud,
  marcas,
  personajes,
  sonido,
  // Last: it lists the models that the others wrote.
  catalogo: escribirCatalogo,
}
