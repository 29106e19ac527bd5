// Characters and the level script: who gets which message, and who stays after the script's main.
import { Object3D } from 'three'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Actor } from '../comun/tipos_nivel'
import { GuionVivo, type OpcionesVivo } from '../guion_vivo'
import { actor, chara, cmd, id, nivel, TIC } from '../guion_vivo/pruebas_guion'
import type { Juego } from '../juego'
import { juegoPrueba } from '../juego/maqueta'
import { asentir, cuantosPendientes, engancharGuion, tomarPendientes } from './mensajes'
import { H } from './muneco'
import { crearMuneco } from './munecos'
import { Personaje } from './personaje'
import { Sistema } from './sistema'
import { TIPOS_DELEGADOS, TIPOS_SOBRANTES } from './tablas'

let J: Juego
beforeEach(() => {
  J = juegoPrueba(null, [])
})
afterEach(() => {
  J.destruir()
  // Both sets belong to the module, so an entry left here would change which characters the next
  // test makes or removes.
  TIPOS_DELEGADOS.clear()
  TIPOS_SOBRANTES.clear()
})

const mesg = (quien: number, ...v: number[]) => cmd('mesg', id(quien), ...v)

interface Escenario {
  doc: object
  actores?: Actor[]
  op?: OpcionesVivo
  st?: string
}

/** An interpreter that characters have wrapped, and a stage that it has not entered yet. */
function preparar({ doc, actores = [], op, st = 'salina' }: Escenario) {
  const n = nivel(actores, { id: st })
  const guion = new GuionVivo({ cargarJSON: async () => ({ vars: {}, procs: {}, ...doc }), ...op })
  // The system is looked up through a function because most tests make theirs after this call, and
  // some make none.
  engancharGuion(guion, () => Sistema.actual)
  // Left to the caller, so that listeners and characters can be in place before the main runs.
  const entrar = () => guion.cargarEscenario(st, { nivel: n })
  return { guion, n, entrar }
}

function oyente(nombre: number, toma = true) {
  const oido: number[][] = []
  return {
    ...{ nombre, vivo: true, oido },
    // `push` returns the new length, which is above 0, so the answer is just `toma`. The values
    // are copied, so the record stays as it was heard.
    recibir: (v: readonly number[]) => oido.push([...v]) > 0 && toma,
  }
}

class Alguien extends Personaje {
  async iniciar() {}
}
/**
 * Puts him on both lists by hand, without `crearIdria`: nothing is loaded, and one of the same
 * type doesn't drive out another.
 */
function poner(sis: Sistema, a: Actor): Alguien {
  const p = new Alguien(a, sis.mgr, sis)
  sis.mgr.agregar(p)
  sis.personajes.push(p)
  return p
}

// ---------------------------------------------------------------- messages

test('the entry keeps messages for those who come later, in order, and only for this stage', async () => {
  const resto: number[] = []
  const { entrar } = preparar({
    doc: { main: [mesg(7, 1), mesg(8, 2), mesg(7, 3, 4)] },
    op: { mensaje: (d, v) => resto.push(d, ...v) < 0 },
  })
  await entrar()
  // Everybody else is asked all the same.
  expect(resto).toEqual([7, 1, 8, 2, 7, 3, 4])
  // Asking for the wrong stage gives nothing and also takes nothing away: the next line still
  // finds both messages.
  expect(tomarPendientes(7, 'bombas')).toEqual([])
  expect(tomarPendientes(7, 'salina')).toEqual([[1], [3, 4]])
  // Taking them empties the store for that name, while the message for 8 stays until it is asked
  // for.
  expect(tomarPendientes(7, 'salina')).toEqual([])
  expect(tomarPendientes(8)).toEqual([[2]])
})

test('all of a name hear the script, the dead do not, and nobody else is asked', async () => {
  const resto: number[] = []
  const { guion, entrar } = preparar({
    doc: { main: [mesg(7, 1)], procs: { '0001': [mesg(7, 2), mesg(9, 3)] } },
    op: { mensaje: d => resto.push(d) < 0 },
  })
  const sis = Sistema.de(J, { guion })
  // `b` hears but answers that he didn't take it. One taker is enough: no 7 reaches `resto`, and
  // `b` still gets each message.
  const [a, b, muerto] = [oyente(7), oyente(7, false), { ...oyente(7), vivo: false }]
  sis.receptores.push(a, b, muerto)
  await entrar()
  guion.correrProc(1)
  expect([a.oido, b.oido, muerto.oido, resto]).toEqual([[[1], [2]], [[1], [2]], [], [9]])
  // What somebody has taken isn't kept as well, or he would hear it twice.
  expect(tomarPendientes(7)).toEqual([])
})

test('what characters tell one another on entry leaves the kept messages alone', async () => {
  const { guion, entrar } = preparar({ doc: { main: [mesg(7, 1), mesg(8, 2), mesg(7, 3)] } })
  // `entrada: false` marks a message that doesn't come from the main, although it is sent while
  // the main runs.
  const info = { trampa: false, entrada: false, origen: null }
  const sis = Sistema.de(J, { guion, mensaje: (d, v) => guion.op.mensaje?.(d, v, info) ?? false })
  // 8 speaks to 9 between the two messages for 7. So the second one, [3], shows that the keeping
  // goes on after the inner call, and 9 must find nothing.
  sis.receptores.push({ ...oyente(8), recibir: () => !sis.enviar(9, [5]) })
  await entrar()
  expect([tomarPendientes(7), tomarPendientes(9)]).toEqual([[[1], [3]], []])
})

test('kept messages: the oldest go beyond 300, and the next entry clears them', async () => {
  // Values 0 to 300, one more than the store holds.
  const muchos = Array.from({ length: 301 }, (_, i) => mesg(7, i))
  await preparar({ doc: { main: muchos } }).entrar()
  expect(cuantosPendientes()).toBe(300)
  // The same stage once more: nobody hears what was said on the first visit.
  await preparar({ doc: { main: [mesg(7, 5)] } }).entrar()
  // 1 and not 300: entering clears the store even when the stage has the same name.
  expect(cuantosPendientes()).toBe(1)
  await preparar({ doc: { main: [mesg(8, 1)] }, st: 'bombas' }).entrar()
  // The count has to come first in the list, since taking the message lowers it.
  expect([cuantosPendientes(), tomarPendientes(8)]).toEqual([1, [[1]]])
})

test('an interpreter is wrapped once', async () => {
  const { guion, entrar } = preparar({ doc: { main: [mesg(7, 1)] } })
  expect(engancharGuion(guion, () => Sistema.actual)).toBe(true)
  expect(engancharGuion(undefined, () => null)).toBe(false)
  await entrar()
  // One [1], not two: the second call above answered true without adding another layer that keeps
  // messages.
  expect(tomarPendientes(7)).toEqual([[1]])
})

// ---------------------------------------------------------------- procedures

test('a procedure that is asked for while the stage is entered runs in the first tick after it', async () => {
  const procs: unknown[] = []
  const { guion, n, entrar } = preparar({ doc: { main: [mesg(7, 1)] } })
  const sis = Sistema.de(J, { guion, nivel: n, proc: (pid, args) => void procs.push([pid, args]) })
  // Asks for procedure 5 in the middle of the entry, when the main's message reaches him.
  sis.receptores.push({ ...oyente(7), recibir: () => sis.proc(5, [6]) })
  // The interpreter still holds another stage.
  expect([sis.proc(0), sis.proc(4)]).toEqual([false, true])
  await entrar()
  expect(procs).toEqual([])
  // Both waited through the entry; the tick runs them in the order in which they were asked for.
  J.cuadro()
  expect(procs).toEqual([
    [4, []],
    [5, [6]],
  ])
  // With the stage entered, 8 runs within the call itself: the length, read just after it, is
  // already 3.
  expect([sis.proc(8), procs.length]).toEqual([true, 3])
})

// ---------------------------------------------------------------- after the main

test('a restart removes whom the main no longer asks for, and counts once who had gone by himself', async () => {
  const actores = [actor('DEMODOLL', 1), actor('DEMODOLL', 2), actor('DEMODOLL', 3)]
  const creados: number[] = []
  const { guion, n, entrar } = preparar({
    // The second statement runs only on entry, the third always.
    doc: {
      main: [chara(1, 'DEMODOLL', 1), chara(2, 'DEMODOLL', 2), chara(3, 'DEMODOLL', 3)],
      procs: { '0001': [chara(1, 'DEMODOLL', 1), chara(3, 'DEMODOLL', 3)] },
      nivel: [1, 2, 3],
    },
    op: { crearActor: a => creados.push(a.nombre) > 0 },
    actores,
  })
  const sis = Sistema.de(J, { guion, nivel: n })
  const [queda, sobra, muerto] = actores.map(a => poner(sis, a))
  await entrar()
  expect([queda.vivo, sobra.vivo, muerto.vivo]).toEqual([true, true, true])

  // Goes by himself before the restart, so the restart finds him asked for by procedure 1 but no
  // longer alive.
  muerto.destruir()
  const reiniciar = () => {
    // Makes procedure 1 the one that the restart runs, and that one leaves out character 2.
    guion.procReinicio = 1
    guion.hacerReinicio()
  }
  reiniciar()
  expect([queda.vivo, sobra.vivo]).toEqual([true, false])
  // 1 is there and counts. 2 was removed and 3 had gone, so both stand at 0.
  expect([1, 2, 3].map(k => guion.presupuestoBase.get(k))).toEqual([1, 0, 0])
  expect(creados).toEqual([])
  // From now on the script makes the one who had gone.
  reiniciar()
  // Still 0 for 3 and not -1: his going is taken off once, however many restarts follow.
  expect([1, 2, 3].map(k => guion.presupuestoBase.get(k))).toEqual([1, 0, 0])
  expect(creados).toEqual([3])
})

test('a look trigger that the script has removed is made anew after a restart', async () => {
  const a = actor('FINDTRAP', 1)
  const creados: number[] = []
  const { guion, n, entrar } = preparar({
    doc: {
      main: [chara(1, 'FINDTRAP', 1)],
      procs: { '0001': [chara(1, 'FINDTRAP', 1)] },
      nivel: [1],
    },
    op: { crearActor: a => creados.push(a.nombre) > 0 },
    actores: [a],
  })
  crearMuneco(a, { juego: J, guion, nivel: n })
  await entrar()
  guion.procReinicio = 1
  // Sent the way the script's own messages go. The tick after it lets him act on it before the
  // restarts begin.
  guion.op.mensaje?.(1, [H.KILL], { trampa: false, entrada: false, origen: null })
  J.cuadro()
  for (let i = 0; i < 2; i++) guion.hacerReinicio()
  // Two restarts, one new trigger: it isn't made again each time.
  expect(creados).toEqual([1])
})

test('on entry only the types that say so are removed', async () => {
  TIPOS_SOBRANTES.add('PERRO')
  const actores = [actor('PERRO', 1), actor('DEMODOLL', 2)]
  // The empty main asks for neither of them. Procedure 1 does, but it doesn't run on entry, so the
  // type alone decides who stays.
  const { guion, n, entrar } = preparar({
    doc: { main: [], procs: { '0001': [chara(1, 'PERRO', 1), chara(2, 'DEMODOLL', 2)] }, nivel: [1, 2] },
    actores,
  })
  const sis = Sistema.de(J, { guion, nivel: n })
  const [perro, persona] = actores.map(a => poner(sis, a))
  await entrar()
  expect([perro.vivo, persona.vivo]).toEqual([false, true])
})

test('the entry makes characters of delegated types that the level record lacks', async () => {
  TIPOS_DELEGADOS.add('PERRO')
  const creados: string[] = []
  // Neither actor is in the level. 1 is made because his type is delegated; GLASS isn't, and is
  // left out.
  const { entrar } = preparar({
    doc: { main: [chara(1, 'PERRO', 1), chara(2, 'GLASS', 2)], nivel: [] },
    op: { crearActor: a => creados.push(a.tipo) > 0 },
  })
  await entrar()
  expect(creados).toEqual(['PERRO'])
})

test('a restart gives picture, voice and control back, but not from whoever holds him still', async () => {
  const control: boolean[] = []
  // The page lets go of the player with every restart.
  const reinicio = () => void control.push(false)
  const { guion, n, entrar } = preparar({ doc: { main: [] }, op: { reinicio } })
  const sis = Sistema.de(J, { guion, nivel: n, vocesSimuladas: true, congelar: si => control.push(si) })
  await entrar()
  const quien = new Object3D()
  // To black in one tick: `t` and `shade` are both 1, so the value is 255 at the first step and
  // `hud.negro` becomes 1. A fade to black stays, so the restart has something to clear.
  sis.fundido(0, 1)
  // Gives stream 5 its length and a subtitle from 0 to 9 s, so that it is still speaking when the
  // restart comes.
  sis.flujo.dur.set(5, { seg: 9, sub: [[0, 9, 'Hola']] })
  sis.voxStream(5)
  sis.vox.queue(6)
  sis.ponerEstado(0x10000000)
  sis.bloquear(quien, true)
  J.cuadro()
  const { hud } = sis.mgr
  expect([hud.negro, hud.sub, sis.streamStatus(), control]).toEqual([1, 'Hola', 2, [true]])

  guion.reiniciar = true
  guion.actualizar(TIC, null)
  expect([hud.negro, hud.sub, sis.streamStatus(), sis.vox.cola, sis.estado]).toEqual([0, null, -1, [], 0])
  // The page's own restart pushed the false. The system then takes control again, because `quien`
  // hasn't let go; without that the player could move while he is held.
  expect(control).toEqual([true, false, true])
  sis.bloquear(quien, false)
  expect(control.at(-1)).toBe(false)
})

// ---------------------------------------------------------------- heads

test.each([
  { boca: 1, de: 0, x: [32, 64, 96, 128, 128] },
  { boca: 2, de: 0, x: [16, 32, 48, 64, 64] },
  { boca: 2, de: 128, x: [112, 96, 80, 64, 64] },
  { boca: 0, de: 20, x: [12, 4, 0, 0, 0] },
  // He looks up, and says nothing.
  { boca: 0, de: -100, x: [-100, -100, -100, -100, -100] },
])('a head at $de nods with mouth $boca', ({ boca, de, x }) => {
  const cabeza: [number, number, number] = [de, 0, 0]
  // `x` serves here just for its length, one call for each expected value. `asentir` changes the
  // array in place, so each call goes on from the last angle.
  const v = x.map(() => {
    asentir(cabeza, boca)
    return cabeza[0]
  })
  // Mouth 1 goes to 128 by 32 a call, mouth 2 to 64 by 16 from either side, mouth 0 back to 0 by
  // 8. The last step is cut at the goal: from 20 it goes 12, 4, 0 and not -4. A head at -100 with
  // mouth 0 isn't pulled back to 0.
  expect(v).toEqual(x)
})
