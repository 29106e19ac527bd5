// Says which button does something here: a label at the thing itself, as long as the player is in its reach and
// looks at it. What a press would do is asked of the stage: its script's button traps, and the lifts' panels.
import { Vector3 } from 'three'
import { hex4 } from '../../comun/hash'
import type { Caja } from '../../comun/tipos_nivel'
import { ANG, limitar, MM } from '../../comun/unidades'
import { alCambiarNombres, mayusculas, nombreDe } from '../../controles'
import { type AtaduraViva, CONDICION, H, type Jugador, PAD } from '../../guion_vivo'
import { decir, type Frase } from '../../idioma'
import type { Guardia } from '../../juego'
import type { Argumento, Bloque } from '../../vocast_zsl'
import type { CartelMundo } from '../../vr_paneles'
import { cam, enVR, rig } from '../escena_base'
import { E, enJuegoReal, sinPad } from '../estado'
import { ganchos } from '../ganchos'
import { tieneFuego } from '../jugador/acciones'
import { terceraPersona } from '../jugador/vistas'
import { alAlcance } from '../jugador/zancada'
import { pantalla } from '../modos'
import { PASOS } from '../orden'
import { sinDisplay } from '../pantalla'
import { guion } from './guion_vivo'

/** Actions by the button number of a trap. */
const ACCION = ['circulo', 'cuadrado', 'cruz', 'triangulo'] as const
type Accion = (typeof ACCION)[number]
const TODOS = PAD.CIRCULO | PAD.CUADRADO | PAD.CRUZ | PAD.TRIANGULO
const { RUMBO, POSTURA, BOTON } = CONDICION
/** Posture numbers of lying and of leaning on a wall: what waits for one of them lies behind him. */
const DE_ESPALDAS: ReadonlySet<number> = new Set([2, 5])
const ASIGNAR = 20

/** Seconds between two looks at the stage. */
const CADA = 0.1
/** A hand's height above the feet, and how far it reaches. */
const MANO = 1.25
const BRAZO = 1.5
/** Nearer to the eye than this a label would fly about, m. */
const ENCIMA = 0.6
/** Part of the window that labels keep to, from its middle. */
const BORDE = 0.82
/** Up to the top of his cap, m; and half the width and the height that a label takes, in pixels. */
const CUERPO = 1.85
const MEDIA_PISTA = 36
const ALTO_PISTA = 26

const p = new Vector3()
const lugar = new Vector3()

// ---------------------------------------------------------------- what the script waits for

/** True when looking at the value changes nothing. */
const soloLee = (x: Argumento | undefined): boolean =>
  typeof x !== 'object' ||
  x === null ||
  !('expr' in x) ||
  x.expr.every(i => (typeof i === 'object' && i !== null && 'op' in i ? i.op !== ASIGNAR : soloLee(i)))

/** A switch that was thrown has nothing more to do: all its orders hang on conditions that fail. */
const haceAlgo = (b: Bloque): boolean =>
  b.some(
    s => !('cmd' in s) || s.cmd !== 'if' || s.args.length > 2 || !soloLee(s.args[0]) || !!guion.v(s.args[0]),
  )

const dentro = ([a, b]: Caja): boolean => {
  const [x, z] = [rig.position.x / MM, rig.position.z / MM]
  return x >= a[0] && x < b[0] && z >= a[2] && z < b[2]
}

/** Where its zone ends in the direction in which the player has to look; else the middle of the zone. */
function ubicar(b: AtaduraViva): void {
  const cajas = guion.zonasVigentes()[b.zona] ?? []
  const caja = cajas.find(dentro) ?? cajas[0]
  lugar.copy(rig.position)
  lugar.y += MANO
  if (!caja) return
  const [a, z] = caja
  lugar.x = ((a[0] + z[0]) / 2) * MM
  lugar.z = ((a[2] + z[2]) / 2) * MM
  if (!(b.flags & RUMBO)) return
  const lado = b.flags & POSTURA && DE_ESPALDAS.has(b.s) ? -1 : 1
  const dx = Math.sin(b.d[0] * ANG) * lado
  const dz = Math.cos(b.d[0] * ANG) * lado
  const lejos = Math.min(
    ((z[0] - a[0]) * MM) / 2 / Math.max(1e-6, Math.abs(dx)),
    ((z[2] - a[2]) * MM) / 2 / Math.max(1e-6, Math.abs(dz)),
  )
  lugar.x += dx * lejos
  lugar.z += dz * lejos
}

const prueba: Jugador = { pos: rig.position, dir: 0, estado: 0, botones: 0, primeraPersona: false }

/** The button that would set off a trap now. */
function delGuion(): Accion | null {
  const zonas = guion.adentro.get(H.ORVEK)
  if (!guion.orvek || !zonas?.size) return null
  Object.assign(prueba, guion.orvek).botones = TODOS
  for (const b of guion.binds) {
    if (!(b.flags & BOTON) || !zonas.has(b.zona)) continue
    if ((b.chara && b.chara !== H.ORVEK) || (b.ev && b.ev !== H.ENTRAR) || !guion.condicion(b, prueba))
      continue
    if (!haceAlgo(b.k === 'b' ? b.o : (guion.script?.procs[hex4(b.o)] ?? []))) continue
    ubicar(b)
    return ACCION[b.b & 3]
  }
  return null
}

function delAscensor(): Accion | null {
  const panel = E.din?.ascensorUI.alcance(rig.position)
  if (!panel?.ascensor) return null
  lugar.copy(panel.ascensor.o.position).y += MANO
  return 'circulo'
}

/** With nothing in his hands the fire button grabs whoever stands within reach. Another body cuts him down. */
function delGuardia(): Accion | null {
  if (!tieneFuego() || E.otroCuerpo?.activo || (E.armas && (E.inventario?.arma ?? -1) >= 0)) return null
  guardia = E.juego && alAlcance(E.juego)
  return guardia && 'cuadrado'
}

// ---------------------------------------------------------------- the label

const USAR = { en: 'Use', es: 'Usar' }
const AGARRAR = { en: 'Grab', es: 'Agarrar' }

const el = document.getElementById('pista')
let accion: Accion | null = null
/** What the page shows. */
let mostrada: Accion | null = null
/** Whom it would grab: the label goes with him. */
let guardia: Guardia | null = null
/** The label as it stands in the headset's world. */
const cartel = {
  pos: lugar,
  h: 0,
  msg: '',
  color: 'blanco' as const,
  sube: 0,
  cartel: false,
}
/** What the label says. */
let escrito: Frase | null = null
let falta = 0

/** His hands are free, and he sees what he does. */
const puede = (dt: number): boolean => {
  const s = E.orvekScript
  const llevado = sinPad() || s.frenado || s.destino !== null || s.motion !== null
  const libre = pantalla() === 'juego' && !sinDisplay() && !E.juego?.agarrado
  return dt > 0 && enJuegoReal() && !E.muerteOrvek && !llevado && libre
}

function mostrar(a: Accion | null): void {
  if (!el) return
  if (a !== mostrada) {
    mostrada = a
    el.hidden = !a
    // The touch controller lights up the button itself.
    document.body.dataset.pide = a ?? ''
    escrito = null
  }
  const frase = guardia ? AGARRAR : USAR
  if (!a || frase === escrito) return
  escrito = frase
  const boton = document.createElement('kbd')
  boton.textContent = nombreDe(a)
  el.replaceChildren(boton, ` ${decir(frase)}`)
  cartel.msg = mayusculas(`${nombreDe(a)} - ${decir(frase)}`)
}

const enX = (x: number) => ((x + 1) / 2) * innerWidth
const enY = (y: number) => ((1 - y) / 2) * innerHeight

/** Where it would lie on the player's own body it stands over his cap. */
function sobreEl(x: number, y: number): number {
  if (!terceraPersona()) return y
  const pies = enY(p.copy(rig.position).project(cam).y)
  p.copy(rig.position).y += CUERPO
  p.project(cam)
  const cabeza = enY(p.y)
  const ancho = MEDIA_PISTA + (pies - cabeza) / 5
  const tapa = Math.abs(x - enX(p.x)) < ancho && y > cabeza - ALTO_PISTA && y < pies
  return tapa ? Math.max(ALTO_PISTA, cabeza - ALTO_PISTA) : y
}

/** Keeps the label on its thing, and in the picture. */
function seguir(): void {
  if (!el) return
  if (guardia) lugar.copy(guardia.o.position).y += MANO
  cam.updateWorldMatrix(true, false)
  const detras = p.copy(lugar).applyMatrix4(cam.matrixWorldInverse).z > -ENCIMA
  if (detras) p.set(0, -0.35, 0)
  else p.copy(lugar).project(cam)
  const x = enX(limitar(p.x, -BORDE, BORDE))
  const y = sobreEl(x, enY(limitar(p.y, -BORDE, BORDE)))
  el.style.transform = `translate(${Math.round(x)}px, ${Math.round(y)}px) translate(-50%, -50%)`
}

/** In the headset it floats over its thing. */
export function verPista(ver: (c: CartelMundo) => void): void {
  if (!accion) return
  if (guardia) lugar.copy(guardia.o.position).y += MANO
  ver(cartel)
}

/** The thing is right before him: his hand goes there, and not to the wall. */
const enLaMano = (): boolean =>
  accion === 'circulo' && Math.hypot(lugar.x - rig.position.x, lugar.z - rig.position.z) < BRAZO

export function conectarPistas(): void {
  ganchos.enLaMano = enLaMano
  ganchos.agarra = () => guardia !== null
  alCambiarNombres(() => {
    escrito = null
  })
  PASOS.pantalla.pistas = (dt, dtReal) => {
    falta -= dtReal
    if (!puede(dt)) accion = guardia = null
    else if (falta <= 0) {
      falta = CADA
      guardia = null
      accion = delGuion() ?? delAscensor() ?? delGuardia()
    }
    mostrar(accion)
    if (accion && !enVR()) seguir()
  }
}
