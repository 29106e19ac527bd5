// Props that live: what breaks, smokes, glows and blows up in every stage. Their pictures, tables and models.

import { hex4 } from '../../visor/vocast_zsl'
import { escribirObjeto } from '../mundo/objeto'
import type { Paquete } from '../paquete'
import { FOTOS, revelar } from './fotos'
import { idLampara, LAMPARAS, type NombreLampara } from './lamparas'
import { MODELOS } from './modelos'

export function utileria(p: Paquete): void {
  for (const [nombre, dibujar] of Object.entries(MODELOS)) escribirObjeto(p, nombre, dibujar)

  for (const [nombre, f] of Object.entries(FOTOS)) p.escribir(`actores/${nombre}.png`, revelar(f))
  // Only size and blend mode go into the table: `pintar` is a function, which JSON cannot hold.
  const fichas = Object.entries(FOTOS).map(([nombre, { w, h, semi }]) => [nombre, { w, h, semi }])
  p.json('actores/texturas.json', Object.fromEntries(fichas))

  // `Object.keys` is typed as plain strings, so the cast is needed to index `LAMPARAS` by name.
  const lamparas = (Object.keys(LAMPARAS) as NombreLampara[]).map(nombre => {
    const f = LAMPARAS[nombre]
    // One id names both the picture and its entry in the index, so the two must stay equal. If two
    // lamps shared an id, the later entry would replace the earlier.
    const id = hex4(idLampara(nombre))
    p.escribir(`actores/tex/${id}.png`, revelar(f))
    return [id, { w: f.w, h: f.h, semi: f.semi, stp: f.stp }]
  })
  p.json('actores/tex/indice.json', Object.fromEntries(lamparas))
}
