// What scripted characters add to a step of the rules, with 0, 10 and 30 of them on their rounds, and that what the
// framework keeps for later stays small however long a stage is played.
import { Group, Object3D } from 'three'
import type { Actor } from '../visor/comun/tipos_nivel'
import { GuionVivo } from '../visor/guion_vivo'
import { animsPrueba, juegoPrueba } from '../visor/juego/maqueta'
import { type ContextoPersonajes, Sistema } from '../visor/personajes'
import { cuantosPendientes } from '../visor/personajes/mensajes'
import { Muneco } from '../visor/personajes/muneco'
import { media, patio } from './comun/reglas'

const PASOS = 4000
const LADO = 60
const CUADROS = 30

const hz = patio()

/** The second motion walks at 1.2 m/s. */
const anims = {
  ...animsPrueba,
  clips: Object.fromEntries(
    Object.entries(animsPrueba.clips).map(([k, c]) => [
      k,
      c.n === 1 ? { ...c, paso: Array.from({ length: CUADROS * 2 }, (_, i) => (i % 2) * 40) } : c,
    ]),
  ),
}

function cuerpo(): Object3D {
  const o = new Group()
  let padre: Object3D = o
  for (let i = 0; i < anims.huesos; i++) {
    const h = new Object3D()
    h.name = `hueso_${i}`
    padre.add(h)
    padre = h
  }
  return o
}

/** Walks a square of 8 m, and stops at one corner to do something. */
async function poner(sis: Sistema, i: number): Promise<void> {
  const [x, z] = [(i % 6) * 9000 + 3000, Math.floor(i / 6) * 9000 + 3000]
  const actor: Actor = {
    ...{ tipo: 'DEMODOLL', nombre: i + 1, p: [x, 0, z], d: [0, 0, 0], opts: {} },
    puntos: [
      { p: [x, 0, z], cmd: 0x22 },
      { p: [x + 8000, 0, z], cmd: 0 },
      { p: [x + 8000, 0, z + 8000], cmd: 0 },
      { p: [x, 0, z + 8000], cmd: 0 },
    ],
  }
  const m = new Muneco(actor, sis.mgr, sis)
  m.cargarCuerpo = async () => m.montarCuerpo(cuerpo(), anims)
  sis.mgr.agregar(m)
  sis.receptores.push(m)
  await m.iniciar()
  m.listo = true
}

async function montar(cuantos: number, ctx: ContextoPersonajes = {}) {
  const J = juegoPrueba(hz, [])
  J.ctx.rig.position.set(LADO / 2, 0, LADO / 2)
  const sis = Sistema.de(J, { vocesSimuladas: true, ...ctx })
  for (let i = 0; i < cuantos; i++) await poner(sis, i)
  return { J, sis }
}

export async function medir(): Promise<Record<string, number | string>> {
  const r: Record<string, number | string> = {}
  // Once for the compiler.
  const { sis: tibio } = await montar(10)
  media(PASOS, () => tibio.mgr.cuadro())
  for (const n of [0, 10, 30]) {
    const { J, sis } = await montar(n)
    r[`${n} characters: the system's own tick (ms)`] = media(PASOS, () => sis.cuadro())
    r[`${n} characters: all of their step (ms)`] = media(PASOS, () => sis.mgr.cuadro())
    J.destruir()
  }

  // A script that speaks to nobody on entry, again and again, and characters that talk without end.
  const guion = new GuionVivo({})
  const { sis } = await montar(0, { guion })
  guion.fase = 'entrada'
  let guardados = 0
  let sucesos = 0
  for (let i = 0; i < 5000; i++) {
    guion.op.mensaje?.(i & 0xffff, [i], { trampa: false, entrada: true, origen: null })
    sis.enviar(7, [i])
    guardados = Math.max(guardados, cuantosPendientes())
    sucesos = Math.max(sucesos, sis.registro.length)
  }
  r['messages kept at most, of 5,000'] = guardados
  r['log entries kept at most, of 5,000'] = sucesos
  return r
}
