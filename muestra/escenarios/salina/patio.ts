// The yard in the east: two sheds on piers, the great pipe, salt ready for the trucks.
import type { Libreto } from '../../guion/libreto'
import type { Escenario } from '../../mundo/escenario'
import { barriles, bolsas, cano, enPared, farol, foco, pila, poste, valvula } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { SALINA } from './nombres'

export const patio: Aporte = {
  nombre: 'patio',
  mundo,
  guion,
}

function mundo(e: Escenario): void {
  // At its northern wall lies the way to its steps: from straight above one sees past so short an eave.
  galpon(e, 13, 22, 9, 15, 0.12)
  galpon(e, 13, 22, -7, -1)
  deposito(e)
  galponCerrado(e)
  canoMayor(e)
  carga(e)
}

/** The southern shed is open towards the yard: a store with a lamp. */
function deposito(e: Escenario): void {
  e.hueco(13.2, 21.8, 0.85, 3.3, 9.2, 14.8, 'revoque')
  e.solido(13.2, 21.8, 0.7, 0.9, 9.2, 14.8, 'madera')
  e.hueco(16.8, 18.2, 0.9, 3, 9, 9.2)
  e.escalera(16.7, 18.3, 0, 0.8, 7.8, 9, 'sur', 'madera')
  // All along the southern wall: the view from above stands in it, and sees nobody at its foot.
  e.solido(13.4, 14.4, 0.9, 1.9, 13.8, 14.8, 'cajon')
  e.solido(14.4, 15.4, 0.9, 1.9, 13.8, 14.8, 'cajon')
  e.solido(15.4, 19.4, 0.9, 1.7, 13.9, 14.8, 'madera')
  bolsas(e, 21.2, 14.3, 0.9, 5)
  bolsas(e, 20, 14.3, 0.9, 3)
  foco(e, [17.5, 2.6, 14.8], 'norte', 'sodio', { fuerza: 3.2, alcance: 8 })
  e.trampa(SALINA.zonas.galpon, 13.2, 21.8, 0.9, 3, 9.2, 14.8)
  enPared(e, 'ventana_luz', [15, 1.8, 15], 'sur', 1, 0.8)
  enPared(e, 'ventana_luz', [20, 1.8, 15], 'sur', 1, 0.8)
  enPared(e, 'ventana', [13, 1.8, 12], 'oeste', 1, 0.8)
}

/** The northern shed stays shut: steps, a door, dark windows. */
function galponCerrado(e: Escenario): void {
  enPared(e, 'puerta_azul', [17.5, 0.85, -1], 'sur', 1.1, 2.1, { grueso: 0.05 })
  e.escalera(16.7, 18.3, 0, 0.8, -1, 0.2, 'norte', 'madera')
  enPared(e, 'ventana', [15, 1.8, -1], 'sur', 1, 0.8)
  enPared(e, 'ventana', [20.4, 1.8, -1], 'sur', 1, 0.8)
  foco(e, [19, 2.9, -1], 'sur', 'sodio', { fuerza: 1.5, alcance: 7 })
}

/** The great pipe, waist-high: it hides whoever creeps along it. Gaps where the road crosses. */
function canoMayor(e: Escenario): void {
  cano(e, { r: 0.42, solido: true }, [10, 0.45, 19], [10, 0.45, 8.2])
  cano(e, { r: 0.42, solido: true }, [10, 0.45, 3], [10, 0.45, -8.6])
  cano(e, { r: 0.3 }, [10, 0.45, 8.2], [10, 3.4, 8.2], [10, 3.4, 3], [10, 0.45, 3])
  for (const z of [17, 13.5, 10, 1, -2.5, -6]) e.solido(9.5, 10.5, 0, 0.2, z - 0.15, z + 0.15, 'hormigon')
  valvula(e, [10, 0.85, 12], 'foco_rojo')
  valvula(e, [10, 0.85, -4], 'foco_rojo')
}

/** Salt ready for the trucks, and what stands about. */
function carga(e: Escenario): void {
  pila(e, 28, 8.4, 2.4, 3.2)
  pila(e, 28.2, 3.4, 2, 2.5)
  pila(e, 28, -3.6, 2.3, 2.9)
  cinta(e)
  e.solido(12.6, 13.6, 0, 1, 0.6, 1.6, 'cajon')
  e.solido(12.6, 13.6, 0, 1, 1.6, 2.6, 'cajon')
  e.solido(12.6, 13.6, 1, 2, 1.1, 2.1, 'cajon_verde')
  e.solido(23, 24, 0, 1, -6, -5, 'cajon')
  e.solido(22.8, 23.8, 0, 1, 17, 18, 'cajon_verde')
  barriles(e, 0, [12.8, 16], [13.5, 16.2], [13.1, 16.8], [22.7, 0.4], [23.3, 0.8])
  farol(e, 12.7, 7.6, 'oeste')
  farol(e, 23.4, -8.6, 'sur')
  farol(e, 29, 16, 'oeste', { fuerza: 6 })
}

/** A shed on brick piers: one can crawl below its floor. */
function galpon(e: Escenario, x0: number, x1: number, z0: number, z1: number, alero = 0.5): void {
  const piso = 0.7
  const techo = 3.5
  e.solido(x0, x1, piso, techo, z0, z1, 'chapa')
  e.solido(x0 - 0.5, x1 + 0.5, techo, techo + 0.14, z0 - alero, z1 + 0.5, 'techo')
  e.solido(x0 + 2, x1 - 2, techo + 0.14, techo + 0.6, z0 + 1.4, z1 - 1.4, 'techo')
  for (const i of [0, 0.5, 1])
    for (const j of [0, 1]) {
      const px = x0 + 0.1 + (x1 - x0 - 0.6) * i
      const pz = z0 + 0.1 + (z1 - z0 - 0.6) * j
      poste(e, [px, px + 0.4, 0, piso, pz, pz + 0.4], 'ladrillo')
    }
  e.ducto(x0, x1, 0, piso, z0, z1)
}

/** The belt that carries salt to the top of the heap. */
function cinta(e: Escenario): void {
  const [x, z0, z1] = [28, 16.5, 9.2]
  const [y0, y1] = [0.7, 3.9]
  e.malla.plano('oxido', [x - 0.45, y0, z0], [0.9, 0, 0], [0, y1 - y0, z1 - z0])
  e.malla.plano('tablones', [x + 0.45, y0 - 0.12, z0], [-0.9, 0, 0], [0, y1 - y0, z1 - z0])
  for (const s of [-1, 1]) {
    const a = [x + s * 0.5, y0 - 0.1, z0] as const
    const b = [x + s * 0.5, y1 - 0.1, z1] as const
    e.malla.tubo('cano_verde', a, b, 0.07, { lados: 4 })
    for (const t of [0.05, 0.45, 0.8]) {
      const p = [a[0], a[1] + (b[1] - a[1]) * t, a[2] + (b[2] - a[2]) * t] as const
      e.malla.tubo('cano_verde', [p[0] + s * 0.15, 0, p[2]], p, 0.05, { lados: 4 })
    }
  }
  e.solido(x - 0.7, x + 0.7, 0, 0.9, 16.5, 17.7, 'maquina')
  e.pared([x - 0.6, 0, 16.5], [x - 0.6, 0, 12], 1.6)
  e.pared([x + 0.6, 0, 16.5], [x + 0.6, 0, 12], 1.6)
  e.pared([x - 0.6, 0, 12], [x + 0.6, 0, 12], 1.6)
}

function guion(l: Libreto): void {
  const { zonas, guardias } = SALINA
  // The southern shed is lit. Who lingers there throws a shadow that the road's guard comes to look at.
  const aLaLuz = l.bandera('aLaLuz')
  l.poner(aLaLuz, 0)
  l.alEntrar(zonas.galpon, () => {
    l.poner(aLaLuz, 1)
    l.esperar(12, () => l.si(aLaLuz, () => l.ronda(guardias.camino, guardias.patio)))
  })
  l.alSalir(zonas.galpon, () => l.poner(aLaLuz, 0))
}
