// Loads a room: one at a time, in the order in which they were asked for. Who turns to something else meanwhile ends
// it: from then on it touches nothing.
import { Group } from 'three'
import { lista, listaDe, type Registro, registro } from '../comun/leer'
import { PALABRA } from '../comun/palabras'
import { mensajeDe, registrarError } from '../comun/registro'
import { decir } from '../idioma'
import { cargarRotulo, HudVR } from '../pantallas_vr'
import { type ActorSala, leerActorSala } from './actor_sala'
import { traer, traerSi } from './archivos'
import { leerDatosSala } from './camara_datos'
import type { Cendral } from './cendral'
import { MODO, SE } from './constantes'
import { entrarEnEfectos } from './efectos'
import { armarFoto, empezarFoto } from './foto'
import { leerReglas, type Reglas } from './reglas'

/** What goes on through a run over several rooms: ticks left of a relay, or ticks and bullets of a survival run. */
export type Carrera =
  | { modo: 2; restante: number; total: number }
  | { modo: 4; acumulado: number; limite: number; municion: number | null; max: number }

/** The same for chained missions. */
export interface CarreraMisiones {
  acumulado: number
  inv: InventarioLlevado | null
}
export interface InventarioLlevado {
  armas: number[]
  armasMax: number[]
  items: number[]
  arma: number
  item: number
}

export interface OpcionesCarga {
  /** The next room of the same run. */
  continuar?: boolean
  reintento?: boolean
  demo?: boolean
  clave?: string
  url?: string
  variante?: string
}

/** Ticks of a whole run where its first room says nothing. */
const TOTAL = { relevos: 9000, supervivencia: 12_600 } as const
const ENTRA = 15

/** Types that the room handles itself. */
const APARATOS = new Set(['CAMERA', 'SEARCHLIGHT'])
const BLANCOS = new Set(['VRBOX', 'VRBOX2', 'VRBOX4'])
const VIDRIO = 'VRGLASS'
const propio = (c: Cendral, tipo: unknown): boolean =>
  typeof tipo === 'string' &&
  (APARATOS.has(tipo) || BLANCOS.has(tipo) || tipo === VIDRIO || c.contenido.tipos?.has(tipo) === true)

/** The player has turned to something else. */
class Dejada extends Error {}

export function cargarSala(
  c: Cendral,
  st: string | undefined,
  modo: number | undefined,
  op: OpcionesCarga,
): Promise<void> {
  const orden = c.ordenes
  const sigue = () => orden === c.ordenes
  /** Waits, and goes on only while somebody wants this room. */
  const vigente = async <T>(espera: Promise<T> | T): Promise<T> => {
    const r = await espera
    if (!sigue()) throw new Dejada()
    return r
  }
  const una = async () => {
    if (!sigue()) return
    try {
      await cargarUna(c, { st, modo, op, vigente })
    } catch (e) {
      if (!sigue()) return
      registrarError('vr', `no cargó ${st ?? op.clave} ${modo ?? ''}: ${mensajeDe(e)}`)
      // Another room was asked for meanwhile: it comes in the menu's place.
      if (c.cola !== esta) return
      await c.abrirMenu()
      if (c.estado === 'menu')
        c.avisar(decir({ en: 'THIS ROOM COULD NOT BE OPENED', es: 'NO SE PUDO ABRIR ESTA SALA' }))
    }
  }
  const esta = c.cola.then(una).catch((e: unknown) => registrarError('vr', mensajeDe(e)))
  c.cola = esta
  return esta
}

export function cargarMision(c: Cendral, clave: string, op: OpcionesCarga): Promise<void> {
  c.volverDisco = true
  return c.cargarSala(undefined, undefined, { ...op, clave, url: `vr/disco/${clave}.json` })
}

export function calcularLimite({ modo, carrera, vr }: Cendral): number | null {
  if (carrera?.modo === MODO.relevos && modo === MODO.relevos) return carrera.restante
  if (carrera?.modo === MODO.supervivencia && modo === MODO.supervivencia) return carrera.limite
  return vr?.limite || null
}

/** What goes on from the room before, and how it stands at this one's door. */
function empezarCarrera(c: Cendral, { limite, acumula }: Reglas, op: OpcionesCarga): void {
  const { modo } = c
  const primera = c.orden[0] === c.st && !op.continuar
  const sigue = c.carrera?.modo === modo && !primera
  if (modo === MODO.relevos) {
    const total = limite || TOTAL.relevos
    if (!sigue) c.carrera = { modo, restante: total, total }
  } else if (modo === MODO.supervivencia) {
    if (!sigue)
      c.carrera = { modo, acumulado: 0, limite: limite || TOTAL.supervivencia, municion: null, max: 0 }
  } else c.carrera = null
  c.carreraEntrada = structuredClone(c.carrera)

  if (!acumula) c.carreraD = null
  else if (op.reintento && c.carreraDEntrada) c.carreraD = structuredClone(c.carreraDEntrada)
  else if (!op.continuar || !c.carreraD) c.carreraD = { acumulado: 0, inv: null }
  c.carreraDEntrada = structuredClone(c.carreraD)
}

interface Pedido {
  st: string | undefined
  modo: number | undefined
  op: OpcionesCarga
  vigente: <T>(espera: Promise<T> | T) => Promise<T>
}

async function cargarUna(c: Cendral, { st, modo, op, vigente }: Pedido): Promise<void> {
  await vigente(c.listo)
  cubrir(c)
  const { contenido } = c
  const pedidos = registro(await vigente(traer(c, op.url ?? `vr/${st}_${modo}.json`)))
  const datos = contenido.variante?.(c, pedidos, op.variante) ?? pedidos
  const vr = leerReglas(datos.vr)
  c.datos = datos
  c.vr = vr
  c.st = st ?? vr.sala ?? ''
  c.modo = modo ?? vr.modo ?? MODO.entrenar
  c.mision = op.clave ?? null
  ponerDePie(c)
  for (const [i, k] of (vr.ranking?.vars ?? []).entries()) {
    const deFabrica = vr.ranking?.inicial[i]
    if (deFabrica && !c.records.has(k)) c.records.set(k, deFabrica)
  }
  empezarCarrera(c, vr, op)

  const actores = listaDe(c.datos.actores, leerActorSala)
  c.limpiar3D()
  const carpeta = `vr/${c.st}`
  const deCamaras = vr.disco ? vr.disco.camaras : `${carpeta}/camaras_${c.modo}.json`
  const camaras = deCamaras === undefined ? null : traerSi(c, deCamaras)
  const chispas = vr.disco ? null : traerSi(c, `${carpeta}/chispas_${vr.variante}.json`)
  const rotulo = vr.disco ? null : cargarRotulo(`${c.base}${carpeta}/tex/`, ROTULO)

  if (vr.disco) await vigente(contenido.movimientos?.(c))
  await vigente(c.ctx.cargarNivel(sinLosSuyos(c, datos)))
  if (vr.disco?.sonido) c.sonidoDisco(vr.disco.sonido)
  c.dirOrvek = actores.find(a => a.tipo === 'ORVEK')?.d[1] ?? 0
  c.prepararCamara(leerDatosSala(await vigente(camaras)))
  const J = c.ctx.juego()

  const grupo = new Group()
  grupo.name = 'vr'
  c.grupo = grupo
  c.ctx.escena.add(grupo)
  await vigente(
    Promise.all([
      // Photo sessions stand before black.
      vr.foto ? null : c.armarFondo(),
      c.armarMeta(),
      c.armarVigilancia(actores.filter(a => APARATOS.has(a.tipo))),
    ]),
  )
  if (vr.disco) await vigente(c.cargarGuion(vr.disco))
  await vigente(
    c.armarBlancos(
      actores.filter(a => BLANCOS.has(a.tipo)),
      actores.filter(a => a.tipo === VIDRIO),
    ),
  )
  if (vr.foto) await vigente(armarFoto(c, vr.foto))
  c.procBlancos = c.procClay = c.procTiro = false
  c.img.set(ROTULO, await vigente(rotulo))
  entrarEnEfectos(c, await vigente(chispas))
  if (J) c.engancharJuego(J)
  empezarRonda(c, vr, actores)
  await vigente(
    contenido.armar?.(
      c,
      actores.filter(a => contenido.tipos?.has(a.tipo)),
    ),
  )
  if (vr.foto) empezarFoto(c)
  else if (vr.ventana) {
    c.armarVentana(vr.ventana)
    c.sonar(SE.ELEGIR)
    c.estado = 'ventana'
  } else c.empezarIntro()
  c.emit('sala', { st: c.st, modo: c.modo })
}

/** Whatever posture the last room has left. */
function ponerDePie(c: Cendral): void {
  try {
    c.ctx.mensajeOrvek?.(PALABRA.STANCE, [0])
  } catch (e) {
    registrarError('vr', mensajeDe(e))
  }
}

/** The room's own name, which the results show. */
const ROTULO = '7e37'

/** Black over the window; nothing of the last screens is left. */
function cubrir(c: Cendral): void {
  c.estado = 'cargando'
  c.menuVR?.cerrar()
  c.menuD?.cerrar()
  c.tituloD?.cerrar()
  c.over = null
  c.clear = null
  c.pausa = null
  c.fade = null
  c.win = null
  c.aviso = null
  c.voz?.pause()
}

/** The record without the actors that the room handles itself. */
const sinLosSuyos = (c: Cendral, datos: Registro): Registro => ({
  ...datos,
  actores: lista(datos.actores).filter(a => !propio(c, registro(a).tipo)),
})

function empezarRonda(c: Cendral, vr: Reglas, actores: readonly ActorSala[]): void {
  c.f = 0
  c.ventanaTr = null
  c.camMira = null
  c.cinema = null
  c.hudOculto = false
  c.camEscena.clear()
  c.relojPausa = false
  c.tiempo = c.carrera?.modo === MODO.supervivencia ? c.carrera.acumulado : (c.carreraD?.acumulado ?? 0)
  c.limite = c.calcularLimite()
  c.relojCorre = false
  c.metaLista = !vr.tiro && !vr.blancos && !vr.fennicks
  c.drops = []
  c.resultado = null
  c.fi = c.fc = c.fCtrl = 0
  c.padT = 0
  c.visto = null
  c.vozOver = null
  c.causa = null
  c.cuenta = c.cuentaVista = c.cuentaT = c.cuentaRojo = c.tSinNada = 0
  c.nombresCuenta = new Set(actores.filter(a => a.cuenta).map(a => a.nombre))
  c.hud = new HudVR({ fuente: c.fuente })
  c.vr2 = null
  if (vr.vr2) {
    c.vr2 = { puntos: 0, vistos: 0, amarillo: 0 }
    c.hud = null
    c.limite = null
  }
  c.fade = { modo: 'entra', n: 0, total: ENTRA }
}
