// What a fight costs: a step with 40 bullets, 8 grenades and 48 footprints; the draw calls that footprints,
// blood and stars add; and what a stage leaves behind when it is taken down.
import { Mesh, type Object3D, Points, Sprite, Vector3 } from 'three'
import type { Juego } from '../visor/juego'
import { guardiaPrueba, juegoPrueba, suelo, zqc } from '../visor/juego/maqueta'
import { media, muros } from './comun/reglas'

const LADO = 60
const PASOS = 4000

/** A hall with 600 short walls, all of soft ground. */
function montar(): Juego {
  const triggers = [
    {
      tipo: 'trap',
      nombre: 'asiato',
      caja: [
        [0, -1000, 0],
        [LADO * 1000, 3000, LADO * 1000],
      ] as [[number, number, number], [number, number, number]],
    },
  ]
  const guardias = Array.from({ length: 4 }, (_, i) => guardiaPrueba([{ p: [i * 2 + 1, 1] }]))
  const juego = juegoPrueba(zqc({ paredes: muros(), triggers, pisos: [suelo(0, 0, LADO, LADO)] }), guardias)
  juego.ctx.mundo.add(...guardias.map(g => g.o))
  juego.ctx.rig.position.set(LADO / 2, 0, LADO / 2)
  // The guards stand far away and see nothing.
  juego.com.vista = [1, 1, 1]
  return juego
}

const dibujable = (o: Object3D): o is Mesh | Points | Sprite =>
  o instanceof Mesh || o instanceof Points || o instanceof Sprite

/** One for each object that is drawn. */
function llamadas({ ctx }: Juego): number {
  let n = 0
  ctx.mundo.traverseVisible(o => {
    if (dibujable(o)) n++
  })
  return n
}

/** Keeps everything in the air and on the ground. */
function pelear(juego: Juego): void {
  const { balas, granadasE, huellas, ctx } = juego
  const [g] = ctx.guardias
  while (balas.length < 40) {
    juego.bala(g)
    const b = balas[balas.length - 1]
    const a = balas.length * 0.16
    b.p.set(10, 1, LADO - 10)
    b.d.set(Math.sin(a), 0, Math.cos(a))
  }
  while (granadasE.length < 8) {
    const obj = juego.objGranada()
    const p = new Vector3(10 + granadasE.length, 2, 10)
    granadasE.push({ p, paso: new Vector3(0.1, 0.08, 0.07), espoleta: 79, rebotes: 0, obj, guardia: g })
  }
  while (huellas.activas < 48) juego.ponerHuella(0)
}

export async function medir(): Promise<Record<string, number | string>> {
  const quieto = montar()
  const pelea = montar()
  const r: Record<string, number | string> = {
    'paso en calma (ms)': media(PASOS, () => quieto.cuadro()),
    'paso con 40 balas, 8 granadas y 48 huellas (ms)': media(PASOS, () => {
      pelear(pelea)
      pelea.cuadro()
    }),
  }

  const j = montar()
  let antes = llamadas(j)
  const suma = (nombre: string) => {
    const ahora = llamadas(j)
    r[`llamadas de dibujo: ${nombre}`] = ahora - antes
    antes = ahora
  }
  for (let i = 0; i < 48; i++) j.ponerHuella(0)
  suma('48 huellas')
  for (let i = 0; i < 4; i++) j.sangre(j.ctx.rig.position)
  suma('4 chorros de sangre')
  const [g] = j.ctx.guardias
  g.accion = 'piso'
  g.tPiso = 120
  j.estrellas(g)
  suma('estrellas de un guardia')

  const vivas = new Set<unknown>()
  j.ctx.mundo.traverse(o => {
    if (!(o instanceof Mesh || o instanceof Points)) return
    vivas.add(o.geometry)
    o.geometry.addEventListener('dispose', () => vivas.delete(o.geometry))
  })
  j.destruir()
  r['geometrías sin soltar'] = vivas.size
  r['objetos que quedan'] = llamadas(j)
  return r
}
