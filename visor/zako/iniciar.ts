// How a soldier comes into being: model, rifle, motions, his place on his round, and his record among the guards.
import { Mesh, type Object3D, SkinnedMesh, Vector3 } from 'three'
import { animador, cargarAnims } from '../anim'
import { HUESO } from '../comun/huesos'
import type { NodoRuta, Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { crearGuardia } from '../juego'
import { materialVelmira, TINTE } from '../velmira'
import type { Zako } from './soldado'
import { recordar, verTermicas } from './vida'

const MODELO = 'soldado.glb'
const FUSIL = 'armas/brannoc.glb'
/** Layer of whatever casts a shadow on the floor. */
const CAPA_SOMBRA = 2

/**
 * Tries the paths from the most particular to the most general and takes the first that loads: the
 * actor's own `modeloZako`, the stage's folder, the model with the stage's prefix, the shared one.
 * A failed load only moves on to the next; when none loads he throws, and `iniciar` rejects with
 * it.
 */
async function modelo({ actor, ctx }: Zako): Promise<Object3D> {
  const { id } = ctx.nivel
  const rutas = [`niveles/${id}/${MODELO}`, `modelos/${id}_${MODELO}`, `modelos/${MODELO}`]
  if (actor.modeloZako) rutas.unshift(actor.modeloZako)
  for (const ruta of rutas) {
    const o = await ctx.cargar(ruta).catch(() => null)
    if (o) return o
  }
  throw new Error('sin modelo de soldado')
}

const enMetros = (p: Punto3, subir: number) => new Vector3(p[0], p[1] + subir, p[2]).multiplyScalar(MM)

/** His round, from the collision file of his map. */
async function puntosRuta({ actor, ctx, ruta }: Zako): Promise<readonly NodoRuta[]> {
  const { mapas, principal } = ctx.nivel
  // An actor without a known map falls back on the main one. A missing file, a failed read or an
  // unknown round all end in an empty list, so `iniciar` places him without a round.
  const mapa = mapas.find(m => m.id === actor.mapa) ?? mapas.find(m => m.id === principal)
  const archivo = mapa?.zqc_json[0]
  const zqc = archivo ? await ctx.zqc(archivo).catch(() => null) : null
  return zqc?.rutas[ruta]?.puntos ?? []
}

export async function iniciar(z: Zako): Promise<Zako> {
  const { actor, ctx, J, mgr, def, familia } = z
  // Only the model is indispensable. Without a rifle he comes bare-handed, and when his own clips
  // fail he takes those the rules already hold, or else the `enemy` set.
  const [o, fusil, anims, nodos] = await Promise.all([
    modelo(z),
    ctx.cargar(FUSIL).catch(() => null),
    cargarAnims(def.anim).catch(() => J.ctx.anims ?? cargarAnims('enemy')),
    puntosRuta(z),
  ])
  if (familia?.mapaPropio && actor.mapa !== undefined) {
    z.mapaZ = await mgr.mapa(actor.mapa)
    if (z.mapaZ?.propio) await z.mapaZ.mostrar()
  }
  // The stage may have ended, or he may have been taken off the list, while the loads ran. This
  // has to stand after the last await and before his body enters the world and the guards' list.
  if (!mgr.vivo || !mgr.soldados.includes(z)) throw new Error('llega tarde')
  if (fusil) o.getObjectByName(HUESO.mano)?.add(fusil)

  const torre = mgr.torre
  const s = torre?.seccionDeMapa(actor.mapa) ?? -1
  // The storey's height is added in mm, before the scaling to metres; −1 means that his map is no
  // section of the tower.
  const pts = nodos.map(n => enMetros(n.p, torre && s >= 0 ? torre.dy(s) : 0))
  // His first round point wins. Without a round he stands at his own position if option `p` is
  // given or `siguiente` names no zone, otherwise at that zone's point.
  const donde =
    pts[0] ?? (actor.opts.p || !J.zonas[z.siguiente] ? enMetros(actor.p, 0) : J.zonas[z.siguiente].p)
  o.position.copy(donde)
  o.userData.guardia = o.userData.actor = actor
  ctx.mundo.add(o)
  ctx.teñir?.(o)
  o.traverse(m => {
    if (m instanceof SkinnedMesh) m.castShadow = true
  })
  if (def.velmira) camuflar(z, o)
  else if (def.luz) ctx.luzArma?.(o)

  const an = animador(o, anims)
  const g = crearGuardia({
    o,
    an,
    pts,
    puntosCmd: nodos.map(n => n.cmd),
    nombre: actor.nombre,
    opts: actor.opts,
  })
  J.ctx.guardias.push(g)
  J.prepararGuardia(g)
  g.vital = g.vitalMax = z.vida
  g.faint = g.faintMax = z.desmayo
  z.g = g
  mgr.deGuardia.set(g, z)
  // Must follow the two lines that set life and faint: `revisarDaño` reports a fall below the
  // remembered values, and against the initial zeros his first wound would go unreported.
  recordar(z)
  verTermicas(z)
  if (familia) {
    // Not one of those whom the rules send back.
    g.resets = 0
    familia.iniciar(z)
  } else z.registrar()
  z.listo = true
  mgr.log('soldado', { tipo: z.tipo, nombre: z.nombre, indice: z.indice })
  return z
}

/** All his meshes, the rifle too, and he casts no shadow. */
function camuflar(z: Zako, o: Object3D): void {
  o.userData.velmira = o.userData.velmiraRaiz = true
  const mallas: { m: Mesh; propio: Mesh['material'] }[] = []
  o.traverse(m => {
    // What draws several parts at once follows them by itself.
    if (!(m instanceof Mesh) || m.userData.unidaPersonaje) return
    mallas.push({ m, propio: m.material })
    m.castShadow = false
    m.layers.disable(CAPA_SOMBRA)
  })
  // Each mesh keeps the material it had when he was dressed, so taking the camouflage off gives
  // back exactly that one.
  const poner = (si: boolean) => {
    for (const { m, propio } of mallas) m.material = si ? materialVelmira(TINTE.vessik) : propio
  }
  poner(true)
  z.ropa = { poner }
}
