// What the player's weapons cost: a step with 16 charges, 8 mines and 6 grenades at once; loads of a model file
// that is used again and again; and what 1,000 shots and blasts leave behind in the scene.
import { Object3D, Vector3 } from 'three'
import { MODELOS } from '../visor/armas'
import { montar as armar, type Montaje } from '../visor/armas/maqueta'
import { WP } from '../visor/comun/equipo'
import { guardiaPrueba, suelo, zqc } from '../visor/juego/maqueta'
import { media, muros } from './comun/reglas'

const LADO = 60
const PASOS = 4000
const ESTE = new Vector3(1, 0, 0)

/** A hall with 600 short walls, and 12 guards who take no notice. */
function montar(cargar?: (ruta: string) => Promise<Object3D>): Montaje {
  const guardias = Array.from({ length: 12 }, (_, i) => guardiaPrueba([{ p: [i * 4 + 1, 50] }]))
  const todo = Object.fromEntries(Object.values(WP).flatMap(id => (id < 0 ? [] : [[id, 1e6]])))
  const hz = zqc({ paredes: muros(), pisos: [suelo(0, 0, LADO, LADO)] })
  const m = armar(guardias, todo, { hz, ctx: { balaVisual: () => null, ...(cargar ? { cargar } : {}) } })
  m.rig.position.set(LADO / 2, 0, 10)
  return m
}

/** Keeps all of it on the ground and in the air. */
function llenar({ armas, rig, inv }: Montaje): void {
  while (armas.plaxet.length < 16) armas.ponerPlaxet(rig.position, ESTE)
  while (armas.minas.length < 8) armas.crearMina(new Vector3(5 + armas.minas.length * 5, 0, 40), 0, true)
  while (armas.granadas.length < 6) {
    armas.granadaMano = { id: WP.CHAFF, espoleta: 110, sinBoton: 0, o: rig.position, d: ESTE }
    armas.tirarGranada(new Vector3(10 + armas.granadas.length * 3, 1.5, 20), ESTE)
  }
  inv.armas.fill(1e6)
}

function objetos({ mundo }: Montaje): number {
  let n = 0
  mundo.traverse(() => n++)
  return n
}

/** 1,000 times press, wait, release, with every weapon in turn, and the blasts that follow. */
function mil(m: Montaje): void {
  const { armas, inv, rig } = m
  for (let i = 0; i < 1000; i++) {
    inv.arma = i % 10
    armas.cuadro()
    inv.cargador = 5
    armas.disparar(rig.position.clone().setY(1.3), ESTE)
    armas.soltar()
    for (let k = 0; k < 12; k++) armas.cuadro()
    armas.detonar()
    for (const mina of armas.minas) if (!mina.disparada) armas.dispararMina(mina)
    m.juego.vida = 1
    inv.armas.fill(1e6)
  }
  inv.arma = WP.NINGUNA
  for (let k = 0; k < 400; k++) armas.cuadro()
}

export async function medir(): Promise<Record<string, number | string>> {
  const quieto = montar()
  const lleno = montar()
  let cargas = 0
  const m = montar(async () => {
    cargas++
    return new Object3D()
  })
  // Once, so that everything kept for the next time is there.
  mil(m)
  const antes = objetos(m)
  mil(m)
  return {
    'paso con las manos quietas (ms)': media(PASOS, () => quieto.armas.cuadro()),
    'paso con 16 cargas, 8 minas y 6 granadas (ms)': media(PASOS, () => {
      llenar(lleno)
      lleno.armas.cuadro()
    }),
    'archivos de modelos': new Set(Object.values(MODELOS)).size,
    'cargas de modelos en 2000 disparos': cargas,
    'objetos que agregan 1000 disparos': objetos(m) - antes,
  }
}
