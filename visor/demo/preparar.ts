// Loads a scene: header first, then frames, sound, models, stage and textures all at once.
import { Color, DirectionalLight, Group, HemisphereLight, LinearFilter, NoColorSpace, Scene } from 'three'
import { type Cargador, texturaCompartida } from '../compartidos'
import { mensajeDe } from '../comun/registro'
import { aplicarIdioma, traerInfo } from './cabecera'
import { cargarContexto } from './contexto'
import { bajarCuadros } from './cuadros'
import type { InfoDemo, PiezaDemo } from './datos'
import type { Demo } from './demo'
import { EF, indice } from './efectos'
import { cargadorPropio, cargarModelo, crearModelo, seCarga } from './modelos'
import { prepararAudio } from './reloj_audio'
import type { Etapa, OpcionesPreparar } from './tipos'

/** What each part of the loading counts, of 1. */
const PESO: Record<Etapa, number> = { datos: 0.05, cuadros: 0.15, modelos: 0.5, audio: 0.3 }
const ETAPAS: readonly Etapa[] = ['datos', 'cuadros', 'modelos', 'audio']

function escenaPropia(): Scene {
  const s = new Scene()
  s.background = new Color(0)
  const sol = new DirectionalLight(0xffffff, 1.6)
  sol.position.set(3, 8, 5)
  s.add(new HemisphereLight('rgb(238, 244, 255)', 'rgb(58, 74, 62)', 2), sol)
  return s
}

/** The stage to build around a scene; null for none, and undefined when it is drawn in the loaded stage. */
function contextoDe(
  demo: Demo,
  info: InfoDemo,
  pedido: string | null | undefined,
): string | null | undefined {
  // A named stage wins even over the page's scene. Without either, null means no stage, and
  // undefined takes the one in the header.
  if (pedido) return pedido
  if (demo.o.scene) return undefined
  return pedido === null ? null : info.contexto
}

async function cargarMapa(grupo: Group, { glb, nombre }: PiezaDemo, cargar: Cargador): Promise<void> {
  // A map that fails is only reported: the task still completes, counts as loaded and doesn't stop
  // the scene.
  try {
    const o = await cargar(glb)
    o.name = `mapa_${nombre}`
    grupo.add(o)
  } catch (e) {
    console.warn('demo: mapa', glb, mensajeDe(e))
  }
}

async function cargarSombra(demo: Demo): Promise<void> {
  const t = texturaCompartida(`${demo.base}demos/comun/shadow.png`, {
    colorSpace: NoColorSpace,
    mag: LinearFilter,
    min: LinearFilter,
  })
  await t.userData.listo
  // Null if the picture didn't arrive.
  demo._texturaSombra = t.image ? t : null
}

/**
 * Rejects when the header or the frames can't be had, or when the player turns to something else
 * meanwhile. Models, maps and sound may be missing.
 */
export async function preparar(demo: Demo, sector: number, op: OpcionesPreparar): Promise<InfoDemo> {
  demo.destruir()
  // Read after `destruir`, and compared after each wait: once it differs, this loading must write
  // nothing more to `demo`.
  const pedido = demo._pedido
  /** The player was unloaded, or loads something else by now. */
  const sigue = () => {
    if (pedido !== demo._pedido) throw new Error(`demo ${sector}: descargada antes de estar lista`)
  }
  demo.estado = 'cargando'
  demo.sector = sector
  demo._armarUI()
  demo._mostrarCarga(true)

  const hecho: Record<Etapa, number> = { datos: 0, cuadros: 0, modelos: 0, audio: 0 }
  const avanzar = (etapa: Etapa, f: number) => {
    if (pedido !== demo._pedido) return
    hecho[etapa] = f
    // With the header done and half of the frames, this gives 0.05 + 0.15 × 0.5 = 0.125.
    demo.progreso = ETAPAS.reduce((suma, k) => suma + PESO[k] * hecho[k], 0)
    op.alProgreso?.(demo.progreso, etapa)
    demo._textoCarga(demo.progreso)
  }
  avanzar('datos', 0)

  const info = await traerInfo(demo.base, sector)
  const pista = await aplicarIdioma(demo.base, sector, info)
  // Checked before the writes below, or a late header would replace that of a newer scene.
  sigue()
  demo.info = info
  demo._mapaAudio = pista.mapa
  demo.n = info.n_cuadros
  demo.stride = info.cuadros.stride
  avanzar('datos', 1)

  const contexto = contextoDe(demo, info, op.contexto)
  demo.propia = contexto === undefined ? null : escenaPropia()
  const grupo = new Group()
  grupo.name = `demo_${sector}`
  grupo.visible = false
  demo.grupo = grupo
  demo.escena = demo.propia ?? demo.o.scene ?? null
  demo.escena?.add(grupo)

  const cargar = demo.o.cargar ?? cargadorPropio(demo.base)
  // Unless the caller decides, maps are loaded only for a stage of the player's own; the page's
  // scene gets none.
  const mapas = (op.mapas ?? demo.propia !== null) ? info.mapas : []
  // Counts only what will really be fetched: with three models and one map, each moves this part
  // on by 0.25. Stage and shadow aren't counted.
  const total = info.modelos.filter(seCarga).length + mapas.length
  let listos = 0
  const contar = () => avanzar('modelos', ++listos / total)
  // With nothing to count, `contar` never runs, and the progress would stop short of 1.
  if (!total) avanzar('modelos', 1)

  // Every model gets an entry, even one that isn't fetched; that one just stays hidden.
  demo.modelos = info.modelos.map(crearModelo)
  const tareas: Promise<void>[] = []
  for (const m of demo.modelos) {
    grupo.add(m.raiz)
    if (seCarga(m.info)) tareas.push(cargarModelo(demo, m, cargar).then(contar))
  }
  for (const p of mapas) tareas.push(cargarMapa(grupo, p, cargar).then(contar))
  if (contexto) tareas.push(cargarContexto(demo, contexto, cargar, new Set(mapas.map(p => p.glb))))
  if (info.efectos.some(e => e.tipo === EF.SHADOW)) tareas.push(cargarSombra(demo))
  // Starts along with the rest but is awaited after them, so a scene unloaded meanwhile ends at
  // the first `sigue` without waiting for its sound.
  const audio = prepararAudio(demo, pista.carpeta).then(() => avanzar('audio', 1))
  const url = `${demo.base}demos/${sector}/${info.cuadros.archivo}`
  // Only the frames come back as a result; the other tasks leave what they load in `demo` or under
  // `grupo`.
  const [datos] = await Promise.all([
    bajarCuadros(url, demo.n, demo.stride, f => avanzar('cuadros', f)),
    ...tareas,
  ])
  sigue()
  await audio
  sigue()

  demo.datos = datos
  demo._porCuadro = indice(info.efectos)
  demo.subtitulos = info.subtitulos
  demo._reiniciarEfectos()
  demo.estado = 'lista'
  demo._mostrarCarga(false)
  // Comes last, as it needs `datos`, `n` and `stride`, and the models with their bones already
  // found.
  demo.aplicarCuadro(1)
  return info
}
