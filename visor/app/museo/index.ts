// The museum: a hall in which the pack's characters stand in rows, each waiting in a motion of its own. One walks
// through it as through a stage.
import {
  CanvasTexture,
  Color,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  RepeatWrapping,
  SRGBColorSpace,
} from 'three'
import { strcode } from '../../comun/hash'
import type { Actor } from '../../comun/tipos_nivel'
import { aMm } from '../../comun/unidades'
import { recibirSombra } from '../../cuerpo'
import { decir } from '../../idioma'
import { prepararRejillas } from '../../rayos_camara'
import { aviso } from '../avisos'
import { esPersonaje, leerCatalogo, type Modelo, NO_CARGO, reposo } from '../catalogo/indice'
import { comoMoverse } from '../consejos'
import { dibujarSombras } from '../enlaces/sombras'
import { enVR, mundo, rig, scene } from '../escena_base'
import { E } from '../estado'
import { sostenerVista } from '../jugador/vistas'
import { rotularVuelo } from '../jugador/vuelo'
import { esperar, estatico } from '../nivel/actores'
import { cargarLugar, conBarra, type Vigente } from '../nivel/cargador'
import { mallaDeParedes, recalcular } from '../nivel/colisiones'
import { aplicarLuz } from '../nivel/materiales'
import { cargar } from '../nivel/modelos'
import { PASOS, ponerComponente } from '../orden'
import { alrededor, cerco, ENTRADA_MUSEO, type Lugar, lugares, suelo } from './filas'
import { crearPlaca, soltarPlacas } from './placas'

/** An actor record for somebody of the catalogue; `rumbo` in 4096ths: 0 looks along +z. */
export const actorDe = (m: Modelo, { x, z }: Lugar, y = 0, rumbo = 0): Actor => ({
  tipo: 'MUSEO',
  nombre: strcode(m.archivo),
  p: [aMm(x), aMm(y), aMm(z)],
  d: [0, rumbo, 0],
  opts: {},
  modelo: m.archivo,
  ...(m.anims ? { anims: m.anims } : {}),
})

/** Somebody of the catalogue in the world; null when the model can't be had, which the log then names. */
export async function ponerFigura(m: Modelo, a: Actor) {
  const o = await estatico(a, reposo(m)).catch(() => null)
  // People have their motion already.
  if (o && m.anims && !o.userData.muñeco) await esperar(o, m.anims, reposo(m))
  return o
}

/** A label lies this far before the feet. */
const DELANTE = 0.55

async function exponer(m: Modelo, l: Lugar): Promise<void> {
  const o = await ponerFigura(m, actorDe(m, l))
  const placa = crearPlaca(() => [decir(m.nombre), decir(o ? m.categoria : NO_CARGO)])
  placa.position.x = l.x
  placa.position.z = l.z + DELANTE
  mundo.add(placa)
}

/** The first of each kind, unless the box of the side menu wants everybody. */
function elegir(personajes: readonly Modelo[]): readonly Modelo[] {
  const caja = document.getElementById('mus-todos')
  if (caja instanceof HTMLInputElement && caja.checked) return personajes
  const vistas = new Set<string>()
  return personajes.filter(m => {
    const { en } = m.categoria
    return !vistas.has(en) && vistas.add(en)
  })
}

// ---------------------------------------------------------------- a floor where the pack has no hall

const LOSA = { metros: 2, puntos: 128 } as const
const FONDO = { claro: '#8d9498', junta: '#737b80', aire: 0x9aa6ad } as const

let piso: MeshBasicMaterial | null = null

function ponerPiso(todos: readonly Lugar[]): void {
  const [p, q] = suelo(todos)
  const [ancho, fondo] = [q.x - p.x, p.z - q.z]
  const lienzo = document.createElement('canvas')
  lienzo.width = lienzo.height = LOSA.puntos
  const c = lienzo.getContext('2d')
  if (c) {
    c.fillStyle = FONDO.junta
    c.fillRect(0, 0, LOSA.puntos, LOSA.puntos)
    c.fillStyle = FONDO.claro
    c.fillRect(1, 1, LOSA.puntos - 2, LOSA.puntos - 2)
  }
  const map = new CanvasTexture(lienzo)
  map.colorSpace = SRGBColorSpace
  map.wrapS = map.wrapT = RepeatWrapping
  map.repeat.set(ancho / LOSA.metros, fondo / LOSA.metros)
  piso = new MeshBasicMaterial({ map })
  recibirSombra(piso)
  const malla = new Mesh(new PlaneGeometry(ancho, fondo).rotateX(-Math.PI / 2), piso)
  malla.position.set((p.x + q.x) / 2, 0, (p.z + q.z) / 2)
  malla.userData.propio = true
  mundo.add(malla)
  scene.background = new Color(FONDO.aire)
}

// ---------------------------------------------------------------- in and out

function entrar(): void {
  const { x, z } = ENTRADA_MUSEO
  rig.position.set(x, 0, z)
  E.inicio.copy(rig.position)
  E.yaw = E.rumbo = E.pitch = 0
  E.agachado = E.reptando = E.vuelo = false
  E.vy = E.tAire = 0
  E.hayPisoSeguro = false
  rotularVuelo()
  // Plain steps on a plain floor.
  E.asioto = { tipo: 'ASIOTOKUN', nombre: 0, p: [0, 0, 0], d: [0, 0, 0], opts: {} }
}

async function construir(vigente: Vigente): Promise<void> {
  const { modelos, sala } = await vigente(leerCatalogo())
  const gente = elegir(modelos.filter(esPersonaje))
  const donde = lugares(gente.length)
  scene.background = new Color(0)
  const hall = sala ? await vigente(cargar(sala).catch(() => null)) : null
  if (hall) mundo.add(hall)
  else ponerPiso(donde)
  await conBarra(
    gente.map((m, i) => exponer(m, donde[i] ?? ENTRADA_MUSEO)),
    10,
    95,
    vigente,
  )
  const paredes = mallaDeParedes([...donde.flatMap(alrededor), ...(hall ? [] : cerco(...suelo(donde)))])
  paredes.userData.sinColision = false
  mundo.add(paredes)
  recalcular()
  // No step waits for a grid that isn't built yet.
  prepararRejillas(E.colisiones)
  // There is no body here that one could see from outside.
  sostenerVista('primera')
  entrar()
  aplicarLuz()
}

/** Who comes from the title may never have walked before. */
let dicho = false
const LEER = 5500 // ms

/** Builds it anew, with everybody whom the side menu's box asks for. */
export async function construirMuseo(): Promise<void> {
  await cargarLugar('museo', construir)
  if (dicho || E.modo !== 'museo' || E.cargaNivel || enVR()) return
  dicho = true
  aviso(comoMoverse(), LEER)
}

ponerComponente('museo', {
  soltar(): void {
    soltarPlacas()
    piso?.map?.dispose()
    piso?.dispose()
    piso = null
    sostenerVista(null)
  },
})

PASOS.reglas.museo = dt => {
  if (E.modo === 'museo') dibujarSombras(dt)
}
