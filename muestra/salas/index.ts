// The loft's practice rooms, below `vr/`.
import type { Paquete } from '../paquete'
import { objetosCaso } from './caso'
import { efectosSalas } from './efectos'
import { logo } from './logo'
import { menu } from './menu'
import { escribirSalas } from './registro'
import { rotulos } from './rotulos'
import { ventanasSalas } from './ventanas'
import { voces } from './voces'

export function salas(p: Paquete): void {
  menu(p)
  rotulos(p)
  logo(p)
  efectosSalas(p)
  escribirSalas(p)
  voces(p)
  objetosCaso(p)
  // Last: the rooms bring their briefings.
  ventanasSalas(p)
}
