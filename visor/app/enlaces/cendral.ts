// The challenge rooms on the page: the way in from the title, what they get of the game, and every way out.
import { Cendral } from '../../cendral'
import type { Registro } from '../../comun/leer'
import { mensajeDe, registrarError } from '../../comun/registro'
import { alCambiarNombres, nombreDe } from '../../controles'
import { reservarHud } from '../../hud'
import { decir, type Frase } from '../../idioma'
import { CAJA_RELOJ } from '../../pantallas_vr'
import { sonido } from '../../sonido'
import { aviso, callarAviso } from '../avisos'
import { conTeclas } from '../consejos'
import { cam, enVR, R, rig, scene, TACTIL } from '../escena_base'
import { E, type Vista } from '../estado'
import { ganchos } from '../ganchos'
import { soltarTeclas } from '../jugador/acciones'
import { pedirMouse } from '../jugador/entrada'
import { mensajeOrvek } from '../jugador/guion'
import { ponerVista, terceraPersona } from '../jugador/vistas'
import { cargarSala } from '../nivel/cargador'
import { leerNivel } from '../nivel/leer_nivel'
import { cargar } from '../nivel/modelos'
import { PASOS, ponerComponente } from '../orden'
import { planoConOrvek } from '../plano'
import { fotos } from './fotos'
import { hud } from './hud'
import { movie } from './paddemo'
import { alElegir, dejarDeJugar, mostrarTitulo } from './titulo'
import { otroCuerpo } from './vessik'

/** The mode's own effects and songs. */
const SONIDO = 'vr'
/** Time to read which button it is, ms; and as long as the briefing stands. */
const LEE = 5000
const SIEMPRE = 3_600_000

const cargarSonido = () => (sonido.escenario === SONIDO ? Promise.resolve() : sonido.cargarEscenario(SONIDO))

async function abrir(c: Cendral): Promise<boolean> {
  try {
    await Promise.all([c.listo, cargarSonido()])
    await c.abrirMenu()
    return true
  } catch (e) {
    registrarError('vr', mensajeDe(e))
    aviso(
      decir({
        en: 'This game has no practice rooms.',
        es: 'Este juego no tiene salas de práctica.',
      }),
    )
    return false
  }
}

/** After whatever the rooms get from the page, and before the title, which offers them. */
export function conectarCendral(): void {
  const { inventario } = E

  /** The page's load of the last room: another one is a stage that the player has chosen. */
  let cargando: typeof E.cargaNivel = null

  /** Rooms that aren't missions know no inventory: the player finds his own again wherever he goes next. */
  async function cargarNivel(registro: Registro): Promise<void> {
    const id = String(registro.id)
    const nivel = leerNivel(registro, id)
    if (!nivel) throw new Error(`${id} is no stage`)
    const { ordenes } = c
    if (c.mision === null) await cargarSonido()
    if (E.cargaNivel && E.cargaNivel !== cargando) c.cerrar()
    // The player has gone elsewhere meanwhile: neither his things nor his stage are the room's.
    if (ordenes !== c.ordenes) return
    E.inventario = c.daInventario ? inventario : null
    E.desarmado = !c.daInventario
    const carga = cargarSala(nivel)
    cargando = E.cargaNivel
    await carga
  }

  const c: Cendral = new Cendral({
    escena: scene,
    camara: cam,
    jugador: rig,
    renderer: R,
    sonido,
    hud,
    cargarNivel,
    juego: () => E.juego,
    cargarGlb: cargar,
    paredes: () => E.colParedes,
    inventario: () => inventario,
    vessik: otroCuerpo,
    armas: () => E.armas,
    sensores: () => E.sensores,
    mensajeOrvek: (que, valores) => void mensajeOrvek([que, ...valores], { entrada: false }),
    cuerpo: () => (terceraPersona() || planoConOrvek() ? (E.cuerpo?.obj ?? null) : null),
    movie,
    fotos: () => fotos,
    camJuego: () => E.camJuego,
    ponerCamJuego(cj) {
      E.camJuego ??= cj
    },
    mostrarArma(si) {
      E.desarmado = !si
      if (E.armaVista) E.armaVista.grupo.visible = si && !terceraPersona()
    },
    gameOver(que) {
      sonido.gameOver()
      E.gameOver?.iniciar(que)
    },
  })
  E.cendral = c

  // ---- views: each room is shown from above, until he chooses another one

  let suya: Vista | null = null
  const devolverVista = () => {
    if (suya) ponerVista(suya)
    suya = null
  }
  c.on('sala', () => {
    // What is held since the last room isn't the recording's.
    if (c.demoActiva) soltarTeclas()
    if (enVR()) return
    suya ??= E.vista
    ponerVista('arriba')
  })
  // Advice for a round that is over, or that he has left from its pause.
  for (const fin of ['clear', 'derrota', 'menu', 'sala'] as const) c.on(fin, callarAviso)
  // What to do here, and with what. It stands beside the briefing, and for a while after it.
  const aconsejar = (ms: number) => {
    const consejo = c.vr?.consejo
    if (consejo && !c.demoActiva) aviso(conTeclas(consejo), ms)
  }
  const leyendo = () => {
    if (c.estado === 'ventana' && !c.ventanaTr) aconsejar(SIEMPRE)
  }
  c.on('sala', leyendo)
  alCambiarNombres(leyendo)
  c.on('inicio', () => aconsejar(LEE))
  // Missions may bring sounds of their own: the menus have the mode's.
  c.on('menu', async () => {
    const { tituloD } = c
    if (sonido.escenario === SONIDO || (tituloD?.activo && tituloD.datos?.sonido)) return
    await cargarSonido().catch((e: unknown) => registrarError('vr', mensajeDe(e)))
    // Its song was asked for before it was there.
    if (tituloD?.activo) tituloD.f = 0
  })
  c.on('girar', ({ dx, dz }) => {
    E.rumbo = E.yaw = Math.atan2(-dx, -dz)
    // In the headset what is said next must stand before him at once.
    rig.rotation.y = E.yaw
    E.paneles?.olvidarLugares()
  })

  /** From above one photographs the whole set; who wants her face must look himself. */
  c.on('inicio', () => {
    if (!c.conCamara) return
    const [foto, mirar] = [nombreDe('cuadrado'), nombreDe('triangulo')]
    // The headset's player looks through it all the time.
    const mira: Frase = enVR()
      ? { en: '', es: '' }
      : { en: `, ${mirar} looks through the camera`, es: `, ${mirar} mira por la cámara` }
    aviso(`${foto} ${decir({ en: 'takes a picture', es: 'saca una foto' })}${decir(mira)}`, LEE)
  })

  let mira = false
  /** The set's camera leaves the first-person button nothing to do: it leads to the finder, and back. */
  function mirarPorCamara(): void {
    const si = E.teclas.KeyE === true && c.conCamara && !enVR()
    if (si && !mira && E.vista !== 'hombro') ponerVista(E.vista === 'arriba' ? 'primera' : 'arriba')
    mira = si
  }

  // ---- ways out

  const cerrar = c.cerrar.bind(c)
  c.cerrar = () => {
    cerrar()
    E.inventario = inventario
    E.desarmado = false
    devolverVista()
  }
  ponerComponente('cendral', {
    precargar() {
      if (c.activo) c.cerrar()
    },
  })
  alElegir.vr = () => abrir(c)
  c.on('salir', async () => {
    // The menu has just gone, and the last room stands behind it.
    await dejarDeJugar(true)
    await mostrarTitulo('menu', 'vr')
  })

  // ---- each frame

  /** The page's buttons leave the clock its corner. */
  let apartado: ReturnType<typeof c.marco> | null = null
  function apartarBotones(): void {
    const m = c.activo && !enVR() ? c.marco() : null
    if (m === apartado) return
    apartado = m
    const { x, y, w, h } = CAJA_RELOJ
    reservarHud(m && [m.ox + x * m.sx, m.oy + y * m.sy, w * m.sx, h * m.sy])
  }

  let antes = c.estado
  PASOS.cendral = dt => {
    apartarBotones()
    mirarPorCamara()
    c.actualizar(dt)
    if (c.estado === antes) return
    antes = c.estado
    // The browser would keep the Escape that ends a demonstration.
    if (antes === 'juego' && !c.demoActiva && !TACTIL && !enVR()) void pedirMouse()
  }

  // A room's props and devices call procedures, too: those of the room's own script.
  const { correrProc } = ganchos
  ganchos.correrProc = (id, args) => {
    if (c.activo) c.guion?.correr(id)
    else correrProc?.(id, args)
  }
}
