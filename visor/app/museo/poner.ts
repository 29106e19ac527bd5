// Puts somebody of the catalogue into the stage that one walks through: right before the player, looking at him.
import { Vector3 } from 'three'
import type { Actor } from '../../comun/tipos_nivel'
import { ANG } from '../../comun/unidades'
import { alCambiarIdioma, decir } from '../../idioma'
import { aviso } from '../avisos'
import { alVer, elegirModelo, esPersonaje, leerCatalogo, type Modelo, modeloElegido } from '../catalogo'
import { rig } from '../escena_base'
import { E } from '../estado'
import { paredes } from '../jugador/colision'
import { pisoBajo } from '../jugador/control'
import { terceraPersona } from '../jugador/vistas'
import { quitarActor } from '../nivel/actores'
import { primerGolpe } from '../nivel/rayos'
import { actorDe, ponerFigura } from '.'

/** Metres: how far before the player, at least, and off a wall. */
const ANTE = { lejos: 1.9, cerca: 0.7, pared: 0.4 } as const
/** Height at which a wall is felt, and how deep a floor may lie. */
const PECHO = 1
const HONDO = 3

const dir = new Vector3()
const desde = new Vector3()

/** Who stands where he was put, by his file; of one stage. */
const puestos = new Map<string, Actor>()
let de: typeof E.nivel = null

/** Whom the player has chosen, else the first. */
async function personajeElegido(): Promise<Modelo | null> {
  const m = modeloElegido()
  if (m && esPersonaje(m)) return m
  return (await leerCatalogo()).modelos.find(esPersonaje) ?? null
}

/** The list from which he is chosen, beside the button that places him. */
export async function conectarPoner(): Promise<void> {
  const lista = document.getElementById('esc-quien')
  if (!(lista instanceof HTMLSelectElement)) return
  const personajes = (await leerCatalogo()).modelos.filter(esPersonaje)
  const escribir = async () => {
    lista.replaceChildren(...personajes.map(m => new Option(decir(m.nombre), m.archivo)))
    lista.value = (await personajeElegido())?.archivo ?? ''
  }
  lista.addEventListener('change', () => {
    const m = personajes.find(p => p.archivo === lista.value)
    if (m) elegirModelo(m)
  })
  lista.hidden = personajes.length < 2
  alVer.push(() => void escribir())
  alCambiarIdioma(() => void escribir())
  await escribir()
}

/** Each stands in a stage once: whoever is put there again comes over. */
export async function ponerPersonaje(): Promise<void> {
  const m = await personajeElegido()
  const { nivel } = E
  if (!m || !nivel || E.cargaNivel) return
  const rumbo = terceraPersona() ? E.rumbo : E.yaw
  dir.set(-Math.sin(rumbo), 0, -Math.cos(rumbo))
  desde.copy(rig.position).y += PECHO
  const pared = primerGolpe(desde, dir, ANTE.lejos + ANTE.pared, paredes())
  const lejos = pared ? pared.distancia - ANTE.pared : ANTE.lejos
  if (lejos < ANTE.cerca) {
    aviso(decir({ en: 'No room here', es: 'Acá no hay lugar' }))
    return
  }
  const { x, y, z } = desde.copy(rig.position).addScaledVector(dir, lejos)
  const a = actorDe(m, { x, z }, pisoBajo(x, y + 0.5, z, HONDO) ?? y, rumbo / ANG)
  if (de !== nivel) puestos.clear()
  de = nivel
  const antes = puestos.get(m.archivo)
  if (antes) quitarActor(antes)
  puestos.set(m.archivo, a)
  const o = await ponerFigura(m, a)
  // The stage has changed, or he was called once more before he came.
  if (E.nivel !== nivel || puestos.get(m.archivo) !== a) quitarActor(a)
  else if (!o)
    aviso(decir({ en: `${m.nombre.en} could not be loaded`, es: `No se pudo cargar: ${m.nombre.es}` }))
}
