// Begins the fight of a stage at once: for whoever builds or tests one.
import { CODIGO } from '../comun/codigos_sonido'
import { mensajeDe, registrarError } from '../comun/registro'
import type { Nivel } from '../comun/tipos_nivel'
import type { GuionVivo } from '../guion_vivo'
import { ponerGrupo, vocesPrimero } from './entrada'
import { Jefes } from './jefes'
import { ANG, MM } from './numeros'
import { PAREDES, paredDinamica, ponerPared, type Utilero } from './paredes'
import { crearJefe, RECETAS, type Receta } from './registro'
import type { ContextoJefes, Participante } from './tipos'
import type { VoiceSys } from './voces'

export interface OpcionesForzar {
  /** From the level record, even when the script could jump to the fight. */
  directo?: boolean
  /** False: the player stays where he is; the music goes on. */
  ubicar?: boolean
  musica?: boolean
}

const ESPERA = 100 // ms
/** Looks for the stage's script, and then for what it makes. */
const INTENTOS = { guion: 80, pelea: 30 } as const

export type Forzado = Participante | VoiceSys | Utilero

export async function forzarJefes(
  nv: Nivel,
  ctx: ContextoJefes,
  op: OpcionesForzar = {},
): Promise<Forzado[]> {
  const { juego } = ctx
  const receta = RECETAS.get(nv.id)
  if (!receta || !juego) return []
  const mgr = Jefes.de(juego, ctx)
  ponerGrupo(mgr, receta.grupoHzd)
  const delGuion = receta.guion && !op.directo ? await porGuion(nv, ctx, receta, mgr) : null
  const hechos = delGuion ?? (await delNivel(nv, ctx, receta, mgr))
  // The player has gone on meanwhile.
  if (!mgr.vivo) return []
  if (receta.orvek && op.ubicar !== false) ubicar(mgr, receta.orvek)
  if (receta.cancion !== undefined && op.musica !== false) ctx.musica?.(CODIGO.cancion | receta.cancion)
  if (receta.armas) armar(ctx, receta.armas)
  await Promise.all(hechos.map(x => ('cargando' in x ? x.cargando : null)))
  return hechos
}

async function delNivel(nv: Nivel, ctx: ContextoJefes, receta: Receta, mgr: Jefes): Promise<Forzado[]> {
  const { elegir, filtro } = receta
  const actores = elegir ? elegir(nv, ctx) : nv.actores.filter(a => filtro?.(a))
  const hechos: Forzado[] = []
  for (const a of vocesPrimero(actores)) {
    if (!mgr.vivo) break
    const x = !PAREDES.has(a.tipo)
      ? crearJefe(a, ctx)
      : a.tipo === 'WALL'
        ? await ponerPared(a, nv.id, mgr)
        : paredDinamica(a, ctx)
    if (x) hechos.push(x)
  }
  return hechos
}

function ubicar({ ctx, J }: Jefes, { p, rot }: NonNullable<Receta['orvek']>): void {
  const [x, y, z] = p
  if (ctx.ubicar) ctx.ubicar(x * MM, y * MM, z * MM, rot * ANG + Math.PI)
  else J.ctx.rig.position.set(x * MM, y * MM, z * MM)
}

function armar({ armas }: ContextoJefes, minimos: NonNullable<Receta['armas']>): void {
  if (!armas) return
  const { inv } = armas
  for (const [clave, n] of Object.entries(minimos)) {
    const id = Number(clave)
    if (!(inv.armas[id] >= n)) inv.armas[id] = n
    if (!(inv.armasMax[id] >= n)) inv.armasMax[id] = n
  }
}

const esperar = () => new Promise(si => setTimeout(si, ESPERA))

/** Lets the script jump to the fight, and answers what it made; null when it didn't get there. */
export async function porGuion(
  nv: Nivel,
  ctx: ContextoJefes,
  { guion: saltar, tipos = [] }: Receta,
  mgr: Jefes,
): Promise<Participante[] | null> {
  const g: GuionVivo | undefined = ctx.guion
  if (!g || !saltar) return null
  const cargado = () => g.st === nv.id && g.script !== null
  for (let i = 0; !cargado(); i++) {
    if (i >= INTENTOS.guion || !mgr.vivo) return null
    await esperar()
  }
  const antes = new Set(mgr.lista)
  try {
    saltar(g)
  } catch (e) {
    registrarError('jefes', `guion: ${mensajeDe(e)}`)
    return null
  }
  const nuevos = () => mgr.lista.filter(j => !antes.has(j))
  const estan = (): boolean => nuevos().some(j => tipos.includes(j.actor.tipo))
  for (let i = 0; !estan() && i < INTENTOS.pelea && mgr.vivo; i++) await esperar()
  return estan() ? nuevos() : null
}
