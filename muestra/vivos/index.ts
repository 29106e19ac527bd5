// Props that live: what breaks, smokes, glows and blows up in every stage. Their pictures, tables and models.

import { hex4 } from '../../visor/comun/hash'
import { escribirObjeto } from '../mundo/objeto'
import type { Paquete } from '../paquete'
import { animsCuervo, cuervo, raton } from './criaturas'
import { FOTOS as COSAS, revelar } from './fotos'
import { FOTOS_VIDA } from './fotos_vida'
import { idLampara, LAMPARAS, type NombreLampara } from './lamparas'
import { MODELOS } from './modelos'

const FOTOS = { ...COSAS, ...FOTOS_VIDA }

export function vivos(p: Paquete): void {
  for (const [nombre, dibujar] of Object.entries(MODELOS)) escribirObjeto(p, nombre, dibujar)

  escribirObjeto(p, 'raton', raton)
  p.escribir('actores/cuervo.glb', cuervo())
  p.json('anim/crow.json', animsCuervo())
  // Arcs over bodies show the same current as those over floors.
  p.escribir('personajes/plasma.png', revelar(FOTOS.plasma!))

  for (const [nombre, f] of Object.entries(FOTOS)) p.escribir(`actores/${nombre}.png`, revelar(f))
  const fichas = Object.entries(FOTOS).map(([nombre, { w, h, semi }]) => [nombre, { w, h, semi }])
  p.json('actores/texturas.json', Object.fromEntries(fichas))

  const lamparas = (Object.keys(LAMPARAS) as NombreLampara[]).map(nombre => {
    const f = LAMPARAS[nombre]
    const id = hex4(idLampara(nombre))
    p.escribir(`actores/tex/${id}.png`, revelar(f))
    return [id, { w: f.w, h: f.h, semi: f.semi, stp: f.stp }]
  })
  p.json('actores/tex/indice.json', Object.fromEntries(lamparas))
}
