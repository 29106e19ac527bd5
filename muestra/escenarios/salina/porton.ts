// The pump house at the far end, with its lit gate.
import { type Libreto, no, y } from '../../guion/libreto'
import type { Tramo } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { cano, enPared, farol, foco } from '../../mundo/utileria'
import { SONIDO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'
import { LLEGADAS } from '../llegadas'
import { SALINA } from './nombres'

/** The front wall, and the gap in it. */
const FRENTE = -18
const PASO: Tramo = [1.8, 5.2]

export const porton: Aporte = {
  nombre: 'porton',
  mundo,
  guion,
}

function mundo(e: Escenario): void {
  edificio(e)
  entrada(e)
  frentes(e)
  e.salida(SALINA.zonas.alPorton, ...PASO, 0, 3, -22.5, -20.4, 'bombas', LLEGADAS.bombasPorton)
  e.solido(-3.6, -2.6, 0, 1, -17.3, -16.3, 'cajon')
  e.solido(-4.6, -3.6, 0, 1, -17.3, -16.3, 'cajon_verde')
  e.solido(11.6, 12.6, 0, 1, -17.88, -16.88, 'cajon')
  farol(e, -12.6, -9.5, 'norte')
}

/** The long brick house, higher in its middle. */
function edificio(e: Escenario): void {
  e.solido(-16, 24, 0, 6, -26.4, FRENTE, 'ladrillo')
  e.solido(-16.3, 24.3, 6, 6.25, -26.4, FRENTE + 0.3, 'hormigon')
  e.solido(-16, 24, 0, 0.6, FRENTE, FRENTE + 0.12, 'hormigon')
  // The tall middle with the gate.
  e.solido(-1.5, 8.5, 0, 7.6, -26.4, FRENTE + 0.5, 'revoque')
  e.solido(-1.8, 8.8, 7.6, 7.9, -26.4, FRENTE + 0.8, 'hormigon')
}

/** The gate, its frame, its beacon and the light that falls on it. */
function entrada(e: Escenario): void {
  e.hueco(...PASO, 0, 3, -22.5, FRENTE + 0.5, 'ladrillo')
  e.hueco(...PASO, 0, 3.4, -22.5, FRENTE - 0.8, 'revoque')
  e.solido(1.3, 1.8, 0, 3.4, FRENTE + 0.5, FRENTE + 0.72, 'hormigon')
  e.solido(5.2, 5.7, 0, 3.4, FRENTE + 0.5, FRENTE + 0.72, 'hormigon')
  e.solido(1.3, 5.7, 3, 3.5, FRENTE + 0.5, FRENTE + 0.75, 'hormigon')
  puerta(e, SALINA.porton, [3.5, 0, FRENTE - 0.1], {
    eje: 'x',
    ancho: 3.4,
    alto: 3,
    hacia: 'arriba',
    textura: 'persiana',
    ticks: 45,
    // The script opens it to whoever comes, but not in an alarm.
    nivel: null,
  })
  e.actor('PATOLAMP', SALINA.baliza, [5.45, 3.5, FRENTE + 0.63], {
    modelo: 'actores/baliza.glb',
    opts: { c: [255, 70, 36] },
  })
  enPared(e, 'cartel_bombas', [3.5, 3.7, FRENTE + 0.5], 'sur', 3.2, 0.8, { grueso: 0.08 })
  foco(e, [0.6, 3.1, FRENTE + 0.5], 'sur', 'sodio', { fuerza: 4, alcance: 11, tam: 0.42 })
  foco(e, [6.4, 3.1, FRENTE + 0.5], 'sur', 'sodio', { fuerza: 4, alcance: 11, tam: 0.42 })
  foco(e, [3.5, 2.7, -22.5], 'sur', 'sodio', { fuerza: 1.6, alcance: 6 })
}

/** Windows, and what climbs the walls beside the gate. */
function frentes(e: Escenario): void {
  for (const x of [-0.2, 3.5, 7.2])
    enPared(e, 'ventana_luz', [x, 5.2, FRENTE + 0.5], 'sur', 1.2, 1.6, { grueso: 0.05 })
  for (const x of [-13.5, -10.5, -7.5, -4.5, 11.5, 14.5, 17.5, 20.5])
    enPared(e, x === -7.5 || x === 14.5 ? 'ventana_luz' : 'ventana', [x, 2.9, FRENTE], 'sur', 1.2, 1.6, {
      grueso: 0.05,
    })
  cano(
    e,
    { r: 0.16, tex: 'cano_verde' },
    [-15, 0.2, FRENTE + 0.35],
    [-15, 5.4, FRENTE + 0.35],
    [-12, 5.4, FRENTE + 0.35],
  )
  cano(e, { r: 0.2 }, [9.4, 0, FRENTE + 0.4], [9.4, 4.6, FRENTE + 0.4], [23, 4.6, FRENTE + 0.4])
  enPared(e, 'tablero', [10.4, 1.1, FRENTE], 'sur', 1, 1, { grueso: 0.15 })
  foco(e, [10.4, 2.4, FRENTE], 'sur', 'rojo', { fuerza: 0.8, alcance: 4, tam: 0.16 })
}

/** The gate opens to whoever comes, but an alarm bars it: then only the drain leads out. */
function guion(l: Libreto): void {
  const barrado = l.bandera('barrado')
  const abierto = l.bandera('abierto')
  const delante = l.bandera('delante')
  for (const b of [barrado, abierto, delante]) l.poner(b, 0)
  const abrir = () => {
    l.poner(abierto, 1)
    l.abrir(SALINA.porton)
  }
  const cerrar = () =>
    l.si(abierto, () => {
      l.poner(abierto, 0)
      l.cerrar(SALINA.porton)
    })
  const umbral = l.lugar('SALINA_UMBRAL', 1.4, 5.6, -0.2, 3, -20.3, -15)
  l.alEntrar(umbral, () => {
    l.poner(delante, 1)
    l.si(no(barrado), abrir)
  })
  l.alSalir(umbral, () => {
    l.poner(delante, 0)
    cerrar()
  })
  l.alAlertar({
    alerta: () => {
      for (const s of [0.1, 1.2, 2.3]) l.esperar(s, () => l.sonar(SONIDO.bocina))
      l.poner(barrado, 1)
      l.mensaje(SALINA.baliza, 'ABRE')
      cerrar()
    },
    calma: () => {
      l.poner(barrado, 0)
      l.mensaje(SALINA.baliza, 'CIERRA')
      l.si(y(delante, no(abierto)), abrir)
    },
  })
}
