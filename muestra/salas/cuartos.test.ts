/*
 * Proves that the practice rooms can be played, by building them from the table of rooms and
 * simulating guards, cameras and the player without a screen. Per room it checks that nobody is
 * seen while waiting at the start, and that a path search gets to the goal within a time limit.
 * Variants of a room share one built world and differ only in their list of actors. The last tests
 * leave the stage: one raises alerts after the guards are shot, the other follows the packed rule
 * files from room to room.
 */
import { Group, Object3D } from 'three'
import { describe, expect, test } from 'vitest'
import { leerActorSala } from '../../visor/cendral/actor_sala'
import { armarVigilancia } from '../../visor/cendral/actores'
import { Cendral } from '../../visor/cendral/cendral'
import { leerReglas } from '../../visor/cendral/reglas'
import { cuadroVigilancia } from '../../visor/cendral/vigilancia'
import { correr, juegoPrueba } from '../../visor/juego/maqueta'
import { Recorrido, soldados } from '../escenarios/recorrido'
import { cajaMm } from '../mundo/bloques'
import type { Construido } from '../mundo/escenario'
import type { V3 } from '../mundo/horno'
import { Paquete } from '../paquete'
import { salas } from '.'
import { actoresDe, CUARTOS, construir } from './registro'
import { MODO, SALAS } from './tabla'

const MINUTO = 60
/**
 * A goal box one metre square, from 0.2 m below the mark to 1 m above it: for the goal of `golpe`,
 * [4.6, 0, -4.4], x runs from 4.1 to 5.1 and z from -4.9 to -3.9.
 */
const enMeta = ([x, y, z]: V3) => cajaMm([x - 0.5, x + 0.5, y - 0.2, y + 1, z - 0.5, z + 0.5])

/** The room's cameras and lights, and whether they ever find somebody who stands there. */
async function vigilados(c: Construido, pie: V3): Promise<boolean> {
  let visto = false
  const J = juegoPrueba(c.zqc, [])
  J.ctx.rig.position.set(...pie)
  // The constructor of `Cendral` is not run: the object gets its prototype and just the fields
  // given here. If the watch code comes to use another field, it has to be added by hand.
  const sala: Cendral = Object.assign(Object.create(Cendral.prototype), {
    grupo: new Group(),
    camarasV: [],
    reflectores: [],
    J,
    ctx: { cargarGlb: async () => new Object3D() },
    sonar: () => {},
    alertar: () => {},
    descubierto: () => (visto = true),
  })
  await armarVigilancia(
    sala,
    c.nivel.actores.flatMap(a => (/^(CAMERA|SEARCHLIGHT)$/.test(a.tipo) ? (leerActorSala(a) ?? []) : [])),
  )
  // 1800 steps with the player standing still, so that a beam or camera which only sweeps over the
  // place now and then is caught too.
  for (let t = 0; t < MINUTO * 30; t++) cuadroVigilancia(sala)
  return visto
}

describe.each(SALAS)('$nombre.en', s => {
  const { c } = construir(s)
  const { inicio, meta } = CUARTOS[s.tema]
  // Copies the two outer layers and swaps the actors; `c` itself keeps its full list for the other
  // tests.
  const con = (actores: Construido['nivel']['actores']) => ({ ...c, nivel: { ...c.nivel, actores } })

  test('nobody sees who waits at its door or on its goal', async () => {
    for (const modo of [MODO.entrenamiento, ...(s.tiro ? [MODO.tiro] : [])]) {
      const r = new Recorrido(con(actoresDe(s, c, modo)), inicio)
      expect(r.vistoEn(inicio, MINUTO)).toBeNull()
    }
    expect([await vigilados(c, inicio), await vigilados(c, meta)]).toEqual([false, false])
  })

  test('a way leads to its goal; past its guards, too, unless one has to call them away', () => {
    const llega = (de: Construido) => new Recorrido(de, inicio).sinSerVisto(enMeta(meta), MINUTO)
    // Walls and crates alone must leave a way of less than 30 seconds. A null, which stands for no
    // way found, fails this comparison as well.
    const sin = llega(con(c.nivel.actores.filter(a => a.tipo !== 'WATCHER')))
    expect(sin).toBeLessThan(MINUTO / 2)
    const con1 = llega(con(actoresDe(s, c, MODO.entrenamiento)))
    // In `golpe` a guard plugs the only gap for good, and the search doesn't knock, so null is the
    // right answer there.
    if (s.tema === 'golpe') expect(con1).toBeNull()
    else expect(con1).toBeLessThan(MINUTO)
  })
})

test.each(SALAS.filter(s => s.tiro))('$nombre.en: no alert brings back who has been shot', s => {
  const { c } = construir(s)
  const actores = actoresDe(s, c, MODO.tiro)
  const comandante = actores.find(a => a.tipo === 'COMMANDER')?.opts ?? {}
  const guardias = soldados({ ...c, nivel: { ...c.nivel, actores } })
  const J = juegoPrueba(c.zqc, guardias, { comandante, enPantalla: () => false })
  for (const g of guardias) J.morir(g)
  correr(J, 300, () => {
    J.alertaExterna(255)
    return false
  })
  // The comparison covers the length too: a room with shooting must have exactly two guards, its
  // usual one and the one named in `solo`.
  expect(guardias.map(g => g.accion)).toEqual(['muerto', 'muerto'])
})

test('runs lead through all rooms, and every file that a room names is there', () => {
  const p = new Paquete()
  salas(p)
  const reglas = (st: string, modo: number) =>
    leerReglas(JSON.parse(new TextDecoder().decode(p.leer(`vr/${st}_${modo}.json`))).vr)
  for (const modo of [MODO.relevo, MODO.supervivencia]) {
    const pasadas: string[] = []
    // Each room's rules name the next one; the chain ends where `automatico` is absent. The bound
    // of nine keeps rooms that lead in a circle from hanging the test.
    for (
      let st: string | undefined = SALAS[0]?.id;
      st && pasadas.length < 9;
      st = reglas(st, modo).clear.automatico?.st
    )
      pasadas.push(st)
    expect(pasadas).toEqual(SALAS.map(s => s.id))
    const [otra] = reglas(pasadas.at(-1) ?? '', modo).clear.opciones
    expect(otra).toMatchObject({ tipo: 'modo', st: pasadas[0], modo })
  }
  const { voces } = JSON.parse(new TextDecoder().decode(p.leer('vr/menu.json')))
  for (const { id } of SALAS) {
    const { clear, voz, meta, ventana } = reglas(id, MODO.contrarreloj)
    for (const v of [...clear.voces, voz]) expect(p.leer(voces[v ?? ''])).toBeDefined()
    expect(p.leer(meta?.goal?.modelo ?? '')).toBeDefined()
    // Two lines of title, one between, and two of what matters.
    expect(ventana?.lineas).toHaveLength(5)
  }
})
