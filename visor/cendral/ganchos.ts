// Where the rooms hook into the rules of their stage, which begins with rules of its own.
import type { Registro } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { RUIDO } from '../comun/ruidos'
import { type Guardia, type Juego, MARCA } from '../juego'
import type { Cendral } from './cendral'
import { MODO } from './constantes'
import { ponerInventario } from './inventario'
import type { OtroCuerpo } from './tipos'

/** Ticks for which one hears a silenced shot. */
const CALLADO = 2
/** The first bullets of a survival run, and the most that one can carry in it. */
const SUPERVIVENCIA = { balas: 25, max: 50 } as const

const hechos = new WeakSet<Juego>()

export function engancharJuego(c: Cendral, J: Juego): void {
  c.J = J
  // A spectator until he may move.
  J.activo = false
  J.reglasVR = c.vr?.disco ? { tiro: true, caida: true } : null
  J.rutaNodo = (g, ruta) => c.cambiarRuta(g.nombre & 0xffff, [ruta])
  J.seVR = id => c.sonar(id)
  J.padVR = 0
  c.padT = 0
  const { contenido, ctx } = c
  J.golpeObjeto = (p, frente, modo) => contenido.golpe?.(c, p, frente, modo)
  J.pisadaMystery = (g, pie) => contenido.huella?.(c, g, pie)
  J.primeraPersonaVR = () => !ctx.cuerpo?.()
  // The other body's model looks the other way.
  J.rumboOrvekVR = () => (ctx.vessik?.actual ? ctx.vessik.actual.rotation.y + Math.PI : null)
  ponerOtroCuerpo(c, J)
  if (!hechos.has(J)) {
    hechos.add(J)
    envolver(c, J)
  }
  if (!ponerInventario(c, J)) ponerPistola(c, J)
  c.guardias = J.ctx.guardias
}

const conOtroCuerpo = new WeakSet<Juego>()

/** Where the room says so the player wears another body, and strikes as that one does. */
function ponerOtroCuerpo(c: Cendral, J: Juego): void {
  const { vessik } = c.ctx
  const cfg = c.vr?.vessik
  if (!vessik) return
  if (!cfg) {
    if (vessik.actual) vessik.desactivar()
    return
  }
  void ponerse(c, J, vessik, cfg).catch((e: unknown) =>
    registrarError('vr', `sin el otro cuerpo: ${mensajeDe(e)}`),
  )
  if (conOtroCuerpo.has(J)) return
  conOtroCuerpo.add(J)
  const golpear = J.golpear.bind(J)
  J.golpear = (...a) => (vessik.actual && vessik.golpear ? vessik.golpear(...a) : golpear(...a))
}

async function ponerse(c: Cendral, J: Juego, vessik: OtroCuerpo, cfg: Registro): Promise<void> {
  await vessik.activar(cfg)
  // He has left the room while it came.
  if (c.J !== J && !(c.J && c.vr?.vessik)) vessik.desactivar()
}

/** The round is over, and its end has sounds of its own. */
const acabada = ({ estado }: Cendral): boolean =>
  estado === 'derrota' || estado === 'gameover' || estado === 'clear'

function envolver(c: Cendral, J: Juego): void {
  const { ctx } = J
  const { gameOver, alMorir, alModo } = ctx
  // The guards go on for a moment: nobody hears the alarm that they raise then.
  ctx.alModo = m => {
    if (!acabada(c)) alModo?.(m)
  }
  const voz = J.voz.bind(J)
  J.voz = (...a) => {
    if (!acabada(c)) voz(...a)
  }
  ctx.gameOver = () => {
    if (c.estado === 'off') gameOver?.()
    else c.perder('muerte')
  }
  ctx.alMorir = (g: Guardia) => {
    alMorir?.(g)
    c.alMorir(g)
  }
  const marcar = J.ponerMarca.bind(J)
  J.ponerMarca = (...a) => {
    marcar(...a)
    const [g, que] = a
    if (que === MARCA.DESCUBRE && c.J === J) c.descubierto('guardia', g.o.position)
  }
}

/** The rules' own pistol, which needs no inventory. */
function ponerPistola(c: Cendral, J: Juego): void {
  const { arma } = J
  const m = c.vr?.municion
  arma.balas = arma.reserva = arma.recargando = 0
  c.ctx.mostrarArma?.(!!m)
  if (!m) return
  let { balas } = m
  const { carrera } = c
  if (carrera?.modo === MODO.supervivencia) {
    if (carrera.municion === null) {
      carrera.municion = balas > 0 ? balas : SUPERVIVENCIA.balas
      carrera.max = m.max > 0 ? m.max : SUPERVIVENCIA.max
    }
    balas = carrera.municion
  }
  arma.balas = Math.min(arma.cargador, balas)
  arma.reserva = balas - arma.balas
  if (m.silenciador) silenciar(J)
}

const callados = new WeakSet<Juego>()

function silenciar(J: Juego): void {
  if (callados.has(J)) return
  callados.add(J)
  const disparar = J.disparar.bind(J)
  J.disparar = (...a) => {
    const antes = J.ruido.p
    const r = disparar(...a)
    if (J.ruido.p === RUIDO.DISPARO && antes !== RUIDO.DISPARO) {
      const [desde] = a
      J.ruido.p = antes
      J.ruido.len = 0
      J.setRuido(RUIDO.LEVE, CALLADO, desde)
    }
    return r
  }
}
