// The floor that kills, and behind it the switch that stops the pumps. The way on opens when they stand still.
// The current can be cut upstairs, but not for long.
import { PARED } from '../../../visor/comun/tipos_nivel'
import { type Libreto, no, op, y } from '../../guion/libreto'
import { type Escenario, RUMBO } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { armarios, barriles, cano, colgante, enPared, foco } from '../../mundo/utileria'
import { sabel } from '../../radio/gente'
import { escribirSuelta } from '../../radio/suelta'
import { SONIDO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'
import { BOMBAS, FOSO } from './nombres'
import { marcar } from './tableros'

/** Seconds for which the current stays off, and how long before its return the horn warns. */
const SIN_CORRIENTE = 60
const AVISO = 8
/** For so long the floor glows with each call of the horn, harmlessly. */
const DESTELLO = 0.4
/**
 * When the man from the store sets out to see why it is dark, and when he gives up and goes back. Whoever hears Sabel
 * out at the switch is on the lift by then, or back in the duct.
 */
const ACUDE = 15
const VUELVE = 50

/** What Sabel says to each switch, the first time. */
const VOZ = { corriente: 5892, bombas: 5893 } as const

export const corriente: Aporte = {
  nombre: 'corriente',
  mundo,
  guion,
  archivos: p => {
    escribirSuelta(p, VOZ.corriente, [
      sabel(
        "The floor's off. Take the lift down. One minute.",
        'Ya no hay corriente. Baja en el ascensor. Un minuto.',
      ),
    ])
    escribirSuelta(p, VOZ.bombas, [
      sabel(
        "They're all staring at the pumps. The red door, now.",
        'Todos miran las bombas. La puerta roja, ahora.',
      ),
    ])
  },
  objetos: {
    /** Glow over the electrified floor of the pump house, in the stage's own coordinates. */
    piso_electrico: m => {
      m.plano('rayos', [11, -3.56, 1.4], [6.6, 0, 0], [0, 0, -2.8], { paso: 4, luz: [1, 1, 1] })
    },
  },
}

function mundo(e: Escenario): void {
  piso(e)
  mando(e)
}

/** The electric floor, its sparks and its burnt cable. */
function piso(e: Escenario): void {
  e.hueco(10, 18.4, FOSO, FOSO + 2.6, -1.4, 1.4, 'maquinas')
  e.solido(11, 17.6, FOSO - 0.2, FOSO + 0.02, -1.4, 1.4, 'chapa')
  enPared(e, 'cartel_tension', [10, FOSO + 2.7, 0], 'oeste', 1.6, 0.4)
  // What tells whether it bites are the lamps that change (see `tableros`).
  for (const x of [12, 14.6, 17])
    foco(e, [x, FOSO + 2.15, -1.4], 'sur', 'frio', { fuerza: 0.5, alcance: 4, tam: 0.16 })
  cano(e, { r: 0.12 }, [10.1, FOSO + 2.46, -1.26], [18.3, FOSO + 2.46, -1.26])
  // They have seen what it does: no guard sets foot on it, whoever he is after.
  e.pared([10.9, FOSO, -1.4], [10.9, FOSO, 1.4], 2, PARED.jugador | PARED.vista | PARED.sinRadar)
  e.trampa(BOMBAS.zonas.piso, 11, 17.6, FOSO, FOSO + 1.8, -1.4, 1.4)
  e.actor('ELECFLOOR', BOMBAS.piso, [14.3, FOSO, 0], { opts: { a: [1] } })
  const y = FOSO * 1000 + 40
  e.actor('FLR_SPA', BOMBAS.chispas, [14.3, FOSO, 0], {
    opts: { b: [11000, y, -1400, 17600, y, 1400], t: [24], l: [900] },
  })
  // The cable that feeds it has burnt through where it comes out of the wall.
  e.actor('WALLSPARK', BOMBAS.pared, [10.5, FOSO, -1.36], {
    opts: { b: [10450, FOSO * 1000, -1360, 11300, FOSO * 1000, -1360], h: [1700] },
  })
  e.actor('ELECDAMAGE', BOMBAS.descarga, [14.3, FOSO, 0], { opts: { s: [1280], c: [30] } })
}

/** Behind the shutter: the switch that stops the pumps. */
function mando(e: Escenario): void {
  e.hueco(18.4, 24, FOSO, FOSO + 3, -5.4, 4, 'maquinas')
  puerta(e, BOMBAS.persiana, [18.2, FOSO, 0], {
    eje: 'z',
    ancho: 2.8,
    alto: 2.6,
    hacia: 'arriba',
    tipo: 'SHUTTER',
    textura: 'persiana',
    nivel: null,
    ticks: 60,
  })
  enPared(e, 'tablero', [24, FOSO + 0.9, 0], 'oeste', 2, 1.6, { grueso: 0.25 })
  foco(e, [24, FOSO + 2.8, 0], 'oeste', 'verde', { fuerza: 1.3, alcance: 6, tam: 0.26 })
  armarios(e, [20.6, FOSO, 4], 'norte', 5)
  colgante(e, [21, FOSO + 3, 0], 0.3, 'frio', { tubo: 'z', fuerza: 1.6, alcance: 6 })
  barriles(e, FOSO, [23.4, 3.4], [22.7, 3.5])
  e.trampa(BOMBAS.zonas.parar, 22.4, 24, FOSO, FOSO + 2, -1.2, 1.2)
}

/** The floor, its switch, the pumps and the door that waits for them. */
function guion(l: Libreto): void {
  const { guardias, motores, persiana, puertas, zonas } = BOMBAS
  // The one over the way to the floor hangs on the same wire.
  const camara = BOMBAS.camaras[1]
  const paradas = l.bandera('paradas')
  const hayCorriente = l.bandera('hayCorriente')
  const encima = l.bandera('encima')
  const late = l.bandera('late')
  const afuera = l.bandera('afuera')
  for (const b of [encima, late, afuera]) l.poner(b, 0)
  l.poner(hayCorriente, no(paradas))

  // A shock in every second in which somebody stands there.
  const latido = l.escena(yo =>
    l.si(
      y(hayCorriente, encima),
      () => {
        l.poner(late, 1)
        l.mensaje(BOMBAS.descarga, 'ON2')
        l.crear('DEATHSPARK', 'BOMBAS_RAYOS', op('t', 18))
        l.esperar(1, () => l.correr(yo))
      },
      () => l.poner(late, 0),
    ),
  )
  l.alEntrar(zonas.piso, () => {
    l.poner(encima, 1)
    l.si(no(late), () => l.correr(latido))
  })
  l.alSalir(zonas.piso, () => l.poner(encima, 0))

  const apagar = l.escena(() => {
    l.poner(hayCorriente, 0)
    marcar(l, 'corriente', false)
    l.mensaje(BOMBAS.piso, 'OFF2')
    l.mensaje(camara, 'SALIR')
    for (const c of [BOMBAS.chispas, BOMBAS.pared]) l.mensaje(c, 'PARA')
    l.mensaje(persiana, 'ABRE')
  })
  const encender = l.escena(() => {
    l.poner(hayCorriente, 1)
    marcar(l, 'corriente', true)
    l.mensaje(BOMBAS.piso, 'ON2')
    l.mensaje(camara, 'ENTRAR')
    for (const c of [BOMBAS.chispas, BOMBAS.pared]) l.mensaje(c, 'EMPIEZA')
    l.mensaje(persiana, 'CIERRA')
    l.si(no(late), () => l.correr(latido))
  })
  // Whoever plays without sound sees the current come back, too.
  const parpadear = l.escena(() => {
    marcar(l, 'corriente', true)
    l.mensaje(BOMBAS.piso, 'ON2')
    l.esperar(DESTELLO, () =>
      l.si(no(hayCorriente), () => {
        marcar(l, 'corriente', false)
        l.mensaje(BOMBAS.piso, 'OFF2')
      }),
    )
  })
  const callar = l.escena(() => {
    l.correr(apagar)
    marcar(l, 'bombas', false)
    for (const m of motores) l.mensaje(m, 'TIEMBLA', 0, 1)
    for (const r of BOMBAS.rumores) l.mensaje(r, 'CALLA')
    l.abrir(puertas.norte)
  })

  // As the player left it.
  l.esperar(0.1, () =>
    l.si(
      paradas,
      () => l.correr(callar),
      () => {
        for (const c of [BOMBAS.chispas, BOMBAS.pared]) l.mensaje(c, 'EMPIEZA')
      },
    ),
  )

  const dice = (que: keyof typeof VOZ) =>
    l.unaVez(`dicho_${que}`, () => l.esperar(1, () => l.orden('sound', op('v', VOZ[que]))))

  // Upstairs, behind the glass. The glow below goes out, and the man from the store comes to see why.
  l.alPulsar(
    zonas.llave,
    () =>
      l.si(hayCorriente, () => {
        l.sonar(SONIDO.valvula)
        l.correr(apagar)
        dice('corriente')
        // Whoever minds the gauges looks at the dark floor from the railing, until it glows again.
        l.ronda(guardias.control, BOMBAS.alApagon)
        l.esperar(ACUDE, () => l.ronda(guardias.deposito, BOMBAS.aLaLlave))
        l.esperar(VUELVE, () => l.si(no(paradas), () => l.ronda(guardias.deposito, BOMBAS.deLaLlave)))
        for (const s of [0, 2, 4])
          l.esperar(SIN_CORRIENTE - AVISO + s, () =>
            l.si(no(paradas), () => {
              l.sonar(SONIDO.bocina)
              l.correr(parpadear)
            }),
          )
        l.esperar(SIN_CORRIENTE, () =>
          l.si(no(paradas), () => {
            l.correr(encender)
            l.ronda(guardias.control, guardias.control)
          }),
        )
      }),
    RUMBO.norte,
  )

  // Behind the shutter. The silence gives him away, but not at once.
  l.alPulsar(
    zonas.parar,
    () =>
      l.si(no(paradas), () => {
        l.poner(paradas, 1)
        l.sonar(SONIDO.valvula)
        l.temblor(0.5)
        l.correr(callar)
        for (const g of ['galeria', 'foso', 'control'] as const) l.ronda(guardias[g], BOMBAS.alSilencio[g])
        dice('bombas')
        l.esperar(35, () => l.si(no(afuera), () => l.sonar(SONIDO.bocina)))
        l.esperar(50, () => l.si(no(afuera), () => l.alarma()))
      }),
    RUMBO.este,
  )
  l.alEntrar(zonas.norte, () => l.poner(afuera, 1))
}
