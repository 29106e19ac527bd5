// Bottom of the pit: stairs, the pumps, a sump, the lift.

import { PALABRA } from '../../../visor/comun/palabras'
import { PARED } from '../../../visor/comun/tipos_nivel'
import { type Libreto, no, y } from '../../guion/libreto'
import type { Escenario } from '../../mundo/escenario'
import type { Malla } from '../../mundo/malla'
import { ascensor } from '../../mundo/mecanismos'
import { barriles, cano, colgante, foco, obstaculo, tanque, valvula } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { BOMBAS, FOSO } from './nombres'

export const foso: Aporte = {
  nombre: 'foso',
  mundo,
  guion,
}

function mundo(e: Escenario): void {
  e.solido(-10, 10, FOSO - 0.4, FOSO, -7, 7, 'foso')
  escalera(e)
  sumidero(e)
  bombas(e)
  montacargas(e)
  // What the pumps lift leaves under the gallery.
  cano(e, { r: 0.16, tex: 'cano_verde' }, [-3.6, FOSO - 0.3, -6.8], [-3.6, -0.6, -6.8], [9.6, -0.6, -6.8])
  // Green: the lift. Sodium: the foot of the stairs, which the gallery overlooks, and the round in the south.
  foco(e, [5.15, FOSO + 2.1, 1.24], 'sur', 'verde', { fuerza: 1.2, alcance: 5, tam: 0.18 })
  foco(e, [5.15, FOSO + 2.1, -1.24], 'norte', 'verde', { fuerza: 1.2, alcance: 5, tam: 0.18 })
  foco(e, [-7.4, -0.5, -2.6], 'este', 'sodio', { fuerza: 2.2, alcance: 6, tam: 0.24 })
  e.actor('PATOLAMP', BOMBAS.baliza, [7.3, 2.42, -1.2], { modelo: 'actores/baliza.glb', opts: { s: [181] } })
  for (const s of [-1, 1]) {
    colgante(e, [s * 8.6, -0.25, -5.6], 0.35, 'frio', { fuerza: 1.6, alcance: 5.5 })
    foco(e, [s * 10, -0.55, 5.9], s < 0 ? 'este' : 'oeste', 'sodio', { fuerza: 3, alcance: 8.5, tam: 0.24 })
  }
  barriles(e, FOSO, [-9.6, -2.8], [-9.6, -2.1], [9.6, -6.5])
  e.solido(9, 10, FOSO, FOSO + 1, -3.6, -2.6, 'cajon')
  e.solido(-1, 0, FOSO, FOSO + 1, 6, 7, 'cajon_verde')
  e.solido(0, 1, FOSO, FOSO + 1, 6, 7, 'cajon')
}

/** Down from the gallery. */
function escalera(e: Escenario): void {
  e.escalera(-7.3, -5.8, FOSO, 0, -1, 4.4, 'sur', 'acero')
  // Its handrail keeps hurried men from falling off.
  e.malla.tubo('franja', [-5.84, FOSO + 1, -0.9], [-5.84, 0.95, 4.4], 0.04, { lados: 5 })
  for (const t of [0, 0.33, 0.66])
    e.malla.tubo(
      'franja',
      [-5.84, FOSO + 0.1 - t * FOSO, -0.9 + t * 5.3],
      [-5.84, FOSO + 1 - t * (FOSO - 0.05), -0.9 + t * 5.3],
      0.03,
      { lados: 4 },
    )
  e.pared([-5.8, FOSO, -0.8], [-5.8, FOSO, 4.4], 0.95 - FOSO, 4)
}

/** The sump from which the pumps drink. */
function sumidero(e: Escenario): void {
  e.hueco(-4.6, 5, FOSO - 0.5, FOSO, -6.6, -5, 'salmuera')
  e.superficie('agua', -4.6, 5, FOSO - 0.2, -6.6, -5)
  e.trampa('pool', -4.6, 5, FOSO - 0.5, FOSO + 1.2, -6.6, -5)
}

/** Three pumps in a row. */
function bombas(e: Escenario): void {
  BOMBAS.motores.forEach((nombre, i) => {
    const x = -3 + i * 3.1
    bomba(e, x, FOSO)
    obstaculo(e, [x, FOSO, -2], 0.2, 2)
    // Nobody gets caught in the notches between bell and pipe.
    for (const s of [-1, 1])
      e.pared([x + s * 0.88, FOSO, -1.26], [x + s * 0.2, FOSO, -2.2], 2, PARED.vista | PARED.sinRadar)
    // Behind the pumps nobody looks.
    foco(e, [x + 0.62, FOSO + 1.5, -1.62], 'norte', 'verde', { fuerza: 1.5, alcance: 5, tam: 0.16 })
    const p = [x, FOSO + BASE, 0.9] as const
    const modelo = e.movil(nombre, p, m => motor(m, x, FOSO))
    e.pared([x - 0.6, p[1], 1.4], [x + 0.6, p[1], 1.4], 1.1)
    e.pared([x - 0.6, p[1], -0.2], [x - 0.6, p[1], 1.4], 1.1)
    e.pared([x + 0.6, p[1], -0.2], [x + 0.6, p[1], 1.4], 1.1)
    e.actor('SHAKEMODEL', nombre, p, { modelo, opts: { a: [1], s: [12] } })
    foco(e, [x + 0.9, FOSO + 2, 1.5], 'sur', 'verde', { fuerza: 0.7, alcance: 3.5, tam: 0.14 })
  })
  e.solido(-4, 4.2, FOSO + 1.9, FOSO + 2.1, 1.42, 1.5, 'acero')
}

/** The lift, between its four posts. */
function montacargas(e: Escenario): void {
  e.hueco(5.2, 7.4, FOSO - 0.15, FOSO, -1.1, 1.1)
  ascensor(e, BOMBAS.ascensor, [6.3, FOSO, 0], { ancho: 2.2, fondo: 2.2, sube: -FOSO, arriba: true })
  e.trampa(BOMBAS.zonas.ascensor, 5.2, 7.4, FOSO, 2, -1.1, 1.1)
  for (const z of [-1.2, 1.2])
    for (const x of [5.15, 7.3]) e.malla.caja('acero_azul', x - 0.04, x + 0.04, FOSO, 2.4, z - 0.04, z + 0.04)
}

/** Height of a pump's base. */
const BASE = 0.35

/** A base, a bell, a pipe down into the sump, and the valve; `y` is the floor. */
export function bomba(e: Escenario, x: number, y: number): void {
  e.solido(x - 1.05, x + 1.05, y, y + BASE, -1.9, 1.5, 'franja')
  tanque(e, x, -0.9, 0.85, 2.1, { y: y + BASE, tex: 'acero_verde' })
  // Close behind the bell, so that it hides neither the red door nor anybody below.
  cano(e, { r: 0.2 }, [x, y + 2.4, -0.9], [x, y + 2.75, -0.9], [x, y + 2.75, -2], [x, y, -2])
  valvula(e, [x, y + 1.5, 1], 'foco_rojo')
}

/** It shakes, so it is a model of its own. */
export function motor(m: Malla, x: number, y: number): void {
  m.caja('maquina', x - 0.55, x + 0.55, y + BASE, y + BASE + 1.1, 0.45, 1.35, { entera: true })
  m.tubo('oxido', [x, y + BASE + 0.6, 0.1], [x, y + BASE + 0.6, 0.5], 0.2, { lados: 8 })
}

function guion(l: Libreto): void {
  subeYBaja(l)
  const { ascensor, baliza, alarma } = BOMBAS
  const suena = l.bandera('suena')
  l.poner(suena, 0)
  l.alAlertar({
    alerta: () => {
      l.poner(suena, 1)
      for (const b of [baliza, alarma]) l.mensaje(b, 'ABRE')
    },
    calma: () => {
      l.poner(suena, 0)
      for (const b of [baliza, alarma]) l.mensaje(b, 'CIERRA')
    },
  })
  // Once told, the lamp no longer heeds the lift by itself. Its horn is the alarm's alone.
  for (const sale of [PALABRA.SALE_ARRIBA, PALABRA.SALE_ABAJO])
    l.alMoverse(ascensor, sale, () =>
      l.si(no(suena), () => {
        l.mensaje(baliza, 'ABRE')
        l.mensaje(baliza, 'BOCINA_CALLA')
      }),
    )
  for (const llega of [PALABRA.LLEGA_ARRIBA, PALABRA.LLEGA_ABAJO])
    l.alMoverse(ascensor, llega, () => l.si(no(suena), () => l.mensaje(baliza, 'CIERRA')))
}

/**
 * It comes to whoever waits beside it, and leaves with whoever stays on it. A moving lift takes no orders, nor does any
 * in an alarm: so it is told until it obeys. Who stands below it sees it come and turn back, until he makes room.
 */
function subeYBaja(l: Libreto): void {
  const nombre = BOMBAS.ascensor
  const [x0, x1, z0, z1] = [5.2, 7.4, -1.1, 1.1]
  const dentroDe = (bandera: string, zona: string) => {
    const esta = l.bandera(bandera)
    l.poner(esta, 0)
    l.alEntrar(zona, () => l.poner(esta, 1))
    l.alSalir(zona, () => l.poner(esta, 0))
    return esta
  }
  const arriba = l.bandera('arriba')
  l.poner(arriba, 1)
  l.alMoverse(nombre, PALABRA.LLEGA_ARRIBA, () => l.poner(arriba, 1))
  l.alMoverse(nombre, PALABRA.LLEGA_ABAJO, () => l.poner(arriba, 0))
  const junto = {
    arriba: dentroDe('junto_arriba', l.lugar('LLAMA_ARRIBA', x1, 10, -0.2, 2, -1.8, 1.8)),
    abajo: dentroDe('junto_abajo', l.lugar('LLAMA_ABAJO', 3.8, 9, FOSO - 0.2, FOSO + 2, -2.6, 2.6)),
  }
  const enLoAlto = dentroDe('en_lo_alto', l.lugar('SOBRE_ASCENS', x0, x1, -0.2, 2, z0, z1))
  const debajo = dentroDe('debajo', l.lugar('BAJO_ASCENS', x0, x1, FOSO - 0.2, FOSO + 1.2, z0, z1))

  // He stays in its shaft, and wants to get away from the end at which he came in.
  const espera = l.bandera('espera')
  const quiereBajar = l.bandera('quiere_bajar')
  const enElHueco = dentroDe('en_el_hueco', BOMBAS.zonas.ascensor)
  l.poner(espera, 0)
  l.alEntrar(BOMBAS.zonas.ascensor, () =>
    l.esperar(1, () =>
      l.si(enElHueco, () => {
        l.poner(quiereBajar, enLoAlto)
        l.poner(espera, 1)
      }),
    ),
  )
  l.alSalir(BOMBAS.zonas.ascensor, () => l.poner(espera, 0))

  const subir = () => l.subir(nombre)
  const bajar = () => l.bajar(nombre)
  const insistir = l.escena(yo => {
    l.si(
      enElHueco,
      () => l.si(espera, () => l.si(quiereBajar, bajar, () => l.si(y(debajo, arriba), bajar, subir))),
      () => l.si(junto.arriba, subir, () => l.si(junto.abajo, bajar)),
    )
    l.esperar(0.5, () => l.correr(yo))
  })
  l.esperar(0.5, () => {
    // It stands there: but whoever has been told once never sets out by itself.
    subir()
    l.correr(insistir)
  })
}
