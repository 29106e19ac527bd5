// Makes the missions' files: each one's stage, its rules, its cameras, and the script that some of them have.

import { IT, WP } from '../../../visor/comun/equipo'
import { hex4 } from '../../../visor/comun/hash'
import type { Construido } from '../../mundo/escenario'
import { escribirModelos } from '../../mundo/modelos'
import type { Paquete } from '../../paquete'
import { rutaModelo } from '../blancos'
import { actoresDe, camaras, construir, levantar, puntoMm, VOCES } from '../registro'
import { MODO, records, SALAS } from '../tabla'
import { ventana } from '../ventanas'
import type { Dicho } from '../voces'
import { guionDe } from './guion'
import type { Bolsa, Mision } from './mision'
import { TABLAS } from './planta'

const CARPETA = 'vr/disco/'
/**
 * A mission's `limite` is multiplied by this: the range's 120 becomes 3600. Without one the result
 * is 0, the same as training rooms carry.
 */
const TICKS = 30
/** A room of the loft is there already; others are written with the mission. */
function estadio(p: Paquete, m: Mision): { id: string; c: Construido } {
  // A mission without `sala` matches no room and goes on to build its own place from `cuarto`.
  const sala = SALAS.find(s => s.id === m.sala)
  if (sala) {
    // Nothing is written on this branch: `escribirSalas` puts the floor and models of each room in
    // `SALAS` under the same id. The actors are those of training, so whoever stands there only
    // for the shooting mode is left out.
    const { c } = construir(sala)
    return {
      id: sala.id,
      c: { ...c, nivel: { ...c.nivel, actores: actoresDe(sala, c, MODO.entrenamiento) } },
    }
  }
  // The id names the folder under `niveles/` and comes back as `sala` in the rules, so both must
  // stay the same.
  const id = `vr_${m.clave}`
  const { c } = levantar(id, m.cuarto)
  p.json(`niveles/${id}/suelo.json`, c.zqc)
  escribirModelos(p, `niveles/${id}`, c)
  return { id, c }
}

// ---------------------------------------------------------------- rules

const LUGARES = { armas: 10, items: 24 } as const
/**
 * Differs from 0, which is a weapon in hand without rounds.
 */
const NO_HAY = -1

/**
 * Turns names into numbered slots. The range's bag gives 60 at `WP.TERVIK` and -1 in the other
 * nine; `armas_max` then holds 60 there and 0 elsewhere, since a maximum can't be -1.
 */
function inventario({ armas = {}, items = {}, mano }: Bolsa) {
  const lista = (n: number, cuales: object, numeros: Readonly<Record<string, number>>) => {
    const l = Array.from({ length: n }, () => NO_HAY)
    for (const [k, v] of Object.entries(cuales)) l[numeros[k] ?? 0] = Number(v)
    return l
  }
  const balas = lista(LUGARES.armas, armas, WP)
  return {
    armas: balas,
    armas_max: balas.map(n => Math.max(0, n)),
    items: lista(LUGARES.items, items, IT),
    arma: mano ? WP[mano] : NO_HAY,
    item: NO_HAY,
  }
}

/** Under which keys its three best results are kept. */
const claves = (m: Mision) => [1, 2, 3].map(n => `disco_${m.clave}_${n}`)

function reglas(p: Paquete, m: Mision, id: string, sigue: Mision | undefined) {
  const { cuarto, marcas } = m
  // `meta` is taken out so that its fields join the goal built below; left in `otras`, which is
  // spread last, it would replace position and model altogether. What remains in `otras` does
  // override the defaults, `consejo` for one.
  const { meta: suya, ...otras } = { meta: {}, ...m.reglas }
  return {
    sala: id,
    modo: 0,
    limite: (m.limite ?? 0) * TICKS,
    ventana: ventana(p, m.titulo, cuarto.dice),
    // Whoever collects points has nowhere to go.
    ...(!m.puntos && {
      meta: {
        p: puntoMm([cuarto.meta[0], cuarto.meta[1] + 1, cuarto.meta[2]]),
        goal: { modelo: rutaModelo('sala_meta'), p: puntoMm(cuarto.meta), d: [0, 0, 0], ...m.marca },
        ...suya,
      },
    }),
    ...(marcas && {
      ranking: { vars: claves(m), inicial: m.puntos ? marcas.map(t => ({ t, def: true })) : records(marcas) },
    }),
    items: { blanco: rutaModelo('sala_blanco') },
    modelos_guion: { [hex4(TABLAS)]: 'actores/sala_tablas.glb' },
    clear: {
      opciones: [
        { tipo: 'reintentar' },
        ...(sigue ? [{ tipo: 'siguiente', clave: sigue.clave }] : []),
        { tipo: 'menu' },
      ],
      voces: VOCES,
    },
    voz: 'tarde' satisfies Dicho,
    consejo: cuarto.consejo,
    ...otras,
  }
}

// ---------------------------------------------------------------- files

export function escribirMision(p: Paquete, m: Mision, sigue: Mision | undefined): void {
  const { id, c } = estadio(p, m)
  const guion = m.guion && guionDe(m.clave, c, m.guion)
  // The same path is written to and named in the record, so both go through here: `camaras` of the
  // range gives `vr/disco/camaras_rango.json`.
  const de = (que: string) => `${CARPETA}${que}_${m.clave}.json`
  p.json(de('camaras'), camaras(m.cuarto, c))
  if (guion) p.json(de('guion'), guion.documento)
  // `actores` has to follow the spread of `c.nivel`, or the stage's own list would win and the
  // targets be lost.
  p.json(`${CARPETA}${m.clave}.json`, {
    ...c.nivel,
    actores: [...c.nivel.actores, ...(m.blancos ?? [])],
    vr: {
      ...reglas(p, m, id, sigue),
      disco: {
        clave: m.clave,
        camaras: de('camaras'),
        ...(m.bolsa && { inventario: inventario(m.bolsa) }),
        ...(guion && { guion: de('guion'), vars: {}, trampas: guion.trampas, zonas: guion.zonas }),
      },
    },
  })
}
