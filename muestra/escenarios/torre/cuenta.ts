// After the fight the tank empties into the tower: the soldiers have run, the water climbs, and a clock tells how long
// the way out stays open. It is the trucks' gate at the foot of the stairs, which the water itself lifts.
import { PALABRA } from '../../../visor/comun/palabras'
import { escena, filmar } from '../../escenas/pelicula'
import { igual, type Libreto, no, op, procDe } from '../../guion/libreto'
import { mm, type Tramo } from '../../mundo/bloques'
import { escribirDicho } from '../../mundo/dichos'
import type { Escenario } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { foco } from '../../mundo/utileria'
import { numeroCancion } from '../../sonido/canciones'
import { SONIDO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'
import { LLEGADAS } from '../llegadas'
import { encenderFlechas, flechas } from './flechas'
import { ARCHIVO, GALERIA, TORRE } from './nombres'

/** Who knows the stairs needs a third of it. */
const SEGUNDOS = 120
/** So many seconds before the end he is told, and from then on the horn doesn't rest. */
const AVISO = 30
/** From below the floor the water gets up to his chin by then; m. */
const AGUA = { desde: -0.3, sube: 1.8 } as const
/** Then the tank breaks: m a second, up to the roof. */
const DESBORDA = 2.1

const RELOJ = 'TORRE_RELOJ'
const CRECIDA = 'TORRE_CRECIDA'
const AHOGO = 'TORRE_AHOGO'
const PORTON = 'TORRE_PORTON'
const PENUMBRA = 'TORRE_PENUMBRA'
const VOZ = 9214
/** Beacons over the head of each flight, and at last beside the gate. */
const BALIZAS = {
  TORRE_BALIZA_2: [7.8, ARCHIVO + 2.4, 3.7],
  TORRE_BALIZA_1: [-7.8, GALERIA + 2.4, 3.7],
  TORRE_BALIZA: [6.3, 2.3, 7.8],
} as const
const MUELLE = 'tor_muelle'
/** Where the gate leads: the trucks leave from there. */
const SIGUE = 'camino'

/** The gate in the southern wall, and the dock behind it. */
const X: Tramo = [3.4, 5.8]
const MEDIO = (X[0] + X[1]) / 2
const [MURO, FONDO] = [8, 11]
/** The way in from the glasshouse: its door, and the corridor. */
const ENTRADA = { puerta: [-0.7, 0.7, 8, 8.8], pasillo: [-1.2, 1.2, 8.8, 13.8] } as const

const salida = escena(132, 'torre', p => {
  const orvek = p.actor('orvek')
  p.toma(
    5,
    { ojo: [-4.4, ARCHIVO + 1.4, 1.4], mira: orvek, lente: 300 },
    { ojo: [-4.8, ARCHIVO + 1.5, 0.8], mira: orvek, lente: 330 },
  )
  p.aclara(0.4)
  p.suena('crujido', 0, 0.6)
  p.suena('crecida', 0, 0.3)
  orvek.en([-7.3, ARCHIVO + 2.4, -4.7], 'sur').mira([-7.3, ARCHIVO + 5, -6], 0.4)
  p.dice(
    orvek,
    'There goes the tank. All of it, down the stairs.',
    'Ahí va el tanque. Entero, escaleras abajo.',
    1,
  )

  p.toma(
    6,
    { ojo: [1.2, 2.2, 0.6], mira: [MEDIO, 1, MURO] },
    { ojo: [2.2, 1.5, 3.4], mira: [MEDIO, 1.1, MURO] },
  )
  p.dice(
    'orvek',
    'The truck gate floats up with the water. I built it that way.',
    'El portón de los camiones sube con el agua. Así lo hice.',
    0.6,
  )
  p.oscurece(0.4)
})

export const cuenta: Aporte = {
  nombre: 'cuenta',
  mundo: e => {
    muelle(e)
    agua(e)
    flechas(e)
    // Whoever is under water has air for five seconds, then life for two more.
    e.actor('FEWDAMAGE', AHOGO, [0, 0, 0], {
      opts: { o: [28000, 18000], i: [0, 0], h: [0], m: [1], r: [16384] },
    })
    // The current fails: what still shines counts.
    e.actor('REDALERT', PENUMBRA, [0, 0, 0], { opts: { t: [45], s: [2], c: [186, 196, 214, 204, 214, 228] } })
  },
  archivos: p => {
    filmar(p, salida)
    const t = {
      en: 'Half a minute. Then the bottom of the tank goes.',
      es: 'Medio minuto. Después se rompe el fondo del tanque.',
    }
    escribirDicho(p, VOZ, [{ quien: 'orvek', t }])
  },
  guion: l => {
    const correr = l.escena(() => l.esperar(0.5, () => empezar(l)))
    const visto = l.bandera('visto')
    l.si(l.bandera('cima.odrel.odrelVencido'), () => {
      l.si(
        no(visto),
        () => {
          l.poner(visto, 1)
          l.orden('varsave', visto)
          l.filme(salida.numero, () => l.correr(correr))
        },
        () => l.correr(correr),
      )
    })
  },
}

function muelle(e: Escenario): void {
  // As high as the tower, so that the view from above looks in.
  e.solido(X[0] - 0.8, X[1] + 0.8, -1, ARCHIVO + 5.6, MURO + 0.8, FONDO + 0.6, 'ladrillo')
  e.hueco(...X, 0, 2.6, MURO, FONDO, 'maquinas')
  // Behind the eye of the view from above, also when it is up.
  puerta(e, PORTON, [MEDIO, 0, MURO + 0.72], {
    eje: 'x',
    ancho: X[1] - X[0],
    alto: 2.6,
    hacia: 'arriba',
    tipo: 'SHUTTER',
    nivel: null,
    textura: 'persiana',
    ticks: 90,
  })
  for (const [nombre, p] of Object.entries(BALIZAS))
    e.actor('PATOLAMP', nombre, p, { modelo: 'actores/baliza.glb' })
  foco(e, [MEDIO, 2.2, FONDO], 'norte', 'sodio', { fuerza: 5, alcance: 9, tam: 0.36 })
  e.salida(MUELLE, ...X, 0, 2.4, MURO + 0.9, FONDO, SIGUE, LLEGADAS[SIGUE])
}

/** Its surface has the light of the room, not of the dark below the floor. */
function agua(e: Escenario): void {
  const lejos = 0.7
  const modelo = e.movil('CRECIDA', [0, lejos, 0], m => {
    const hoja = (x0: number, x1: number, z0: number, z1: number) =>
      m.plano('agua', [x0, lejos, z1], [x1 - x0, 0, 0], [0, 0, z0 - z1], { paso: 2 })
    hoja(-8, 8, -8, 8)
    hoja(...X, MURO, FONDO)
    hoja(...ENTRADA.puerta)
    hoja(...ENTRADA.pasillo)
  })
  e.actor('CRECIDA', CRECIDA, [0, AGUA.desde, 0], {
    modelo,
    opts: {
      b: [-8, AGUA.desde, -8, 8, ARCHIVO + 5, FONDO].map(mm),
      c: [52, 100, 110],
      h: [mm(AGUA.sube)],
      t: [SEGUNDOS * 30],
      v: [mm(DESBORDA / 30)],
      e: [{ proc: procDe(CRECIDA) }],
    },
  })
}

function empezar(l: Libreto): void {
  const decirle = (que: 'EMPIEZA' | 'ABRE') => l.mensaje(CRECIDA, que)
  const sacudir = (fuerza: number, segundos: number) => {
    l.temblor(segundos)
    l.crear(
      'CAMERASHAKE',
      'TORRE_SACUDON',
      op('p', 0, mm(GALERIA), 0),
      op('r', 60000),
      op('s', fuerza),
      op('l', segundos * 30),
    )
  }
  const rompe = l.escena(() =>
    // With seconds left he has got out.
    l.si(igual({ arg: 1 }, 0), () => {
      l.sonar(SONIDO.reventon)
      sacudir(220, 4)
      decirle('ABRE')
    }),
  )
  l.alLlamar(CRECIDA, () => {
    l.si(igual({ arg: 1 }, PALABRA.CABEZA_ENTRA), () => l.mensaje(AHOGO, 'AHOGA'))
    l.si(igual({ arg: 1 }, PALABRA.CABEZA_SALE), () => l.mensaje(AHOGO, 'DEJA_RESPIRAR'))
  })
  // Nobody pays them to swim.
  for (const g of Object.values(TORRE.guardias)) l.mensaje(g, 'KILL')
  l.crear('COUNTDOWN2', RELOJ, op('t', SEGUNDOS), op('p', rompe))
  decirle('EMPIEZA')
  l.mensaje(PORTON, 'ABRE')
  l.mensaje(PENUMBRA, 'ABRE')
  for (const b of Object.keys(BALIZAS)) l.mensaje(b, 'ABRE')
  encenderFlechas(l)
  // The song of alarms, although nobody is left to raise one.
  const alerta = numeroCancion('torre', 'alerta')
  l.orden('sound', op('b', alerta, alerta), op('n'))
  const apura = l.bandera('apura')
  l.poner(apura, 0)
  const sirena = l.escena(yo => {
    l.sonar(SONIDO.bocina, 40)
    l.si(
      apura,
      () => l.esperar(3, () => l.correr(yo)),
      () => l.esperar(9, () => l.correr(yo)),
    )
  })
  l.correr(sirena)
  l.esperar(SEGUNDOS - AVISO, () => {
    l.poner(apura, 1)
    l.orden('sound', op('v', VOZ))
    sacudir(120, 2)
  })
  l.esperar(SEGUNDOS - AVISO / 3, () => sacudir(160, 2))
}
