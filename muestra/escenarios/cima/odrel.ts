// Odrel's fight, as the story sees it: what it begins with, what his plant answers, and how it ends. He can be
// beaten with his own valves; and who has the ledger with him may go up to him while he is on his knees.

import { strcode } from '../../../visor/comun/hash'
import { MENSAJE_ODREL, SUCESO } from '../../../visor/jefes/odrel/mensajes'
import type { Argumento } from '../../../visor/vocast_zsl'
import { igual, no, procDe, y } from '../../guion/libreto'
import type { Malla } from '../../mundo/malla'
import { odrel as dice, type Linea } from '../../radio/gente'
import { escribirSuelta } from '../../radio/suelta'
import { numeroCancion } from '../../sonido/canciones'
import { SONIDO_CIMA as S, SONIDO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'
import { HABLADO, VENCIDO } from './finales'
import { ANILLO, CIMA, LUGARES } from './nombres'
import { huso } from './planta'

const RUEDA = 'cima_rueda'
/** Songs of the stage: the theme upside down, the calm one, and the theme in the dark. */
const CANCIONES = (['odrel', 'calma', 'odrelOscuro'] as const).map(c => numeroCancion('torre', c))

/** In the order in which the engine knows them. */
const DICE: Linea[] = [
  dice('My hall, Orvek. My steam.', 'Mi sala, Orvek. Mi vapor.'),
  dice('Then learn to swim.', 'Entonces aprende a nadar.'),
  dice('Lights out. I know the way.', 'Apago la luz. Yo conozco el camino.'),
  dice('My own steam!', '¡Mi propio vapor!'),
  dice('Who greased that wheel?', '¿Quién engrasó esa rueda?'),
  dice('That book. Am I in it?', 'Ese libro. ¿Salgo yo?'),
]
const VOZ = 5900

const mm = (v: readonly number[]) => v.map(x => Math.round(x * 1000))
const llano = (lugares: readonly (readonly [number, number, number])[]) =>
  lugares.flatMap(([x, , z]) => mm([x, z]))

export const odrel: Aporte = {
  nombre: 'odrel',
  mundo: e => {
    const { canales, valvulas, vapor, baja, odrel: p } = LUGARES
    e.actor('ODREL', CIMA.odrel, p, {
      modelo: 'personajes/odrel.glb',
      anims: 'odrel',
      opts: {
        v: llano(valvulas.map(v => v.p)),
        r: llano(vapor),
        b: [...mm([p[0], p[2]]), ...baja.flatMap(mm)],
        c: [...mm([canales.desde]), ...canales.todos.flatMap(c => mm([c.x, c.hasta]))],
        o: valvulas.flatMap((_, i) => mm(huso(i))),
        // Before the pipe, or the wall would swallow the light.
        a: mm([ANILLO.radio - 0.35, ANILLO.alto]),
        w: [`actores/${RUEDA}.glb`],
        s: [
          S.silba,
          S.chorro,
          SONIDO.bocina,
          S.torrente,
          S.raspa,
          S.llavazo,
          SONIDO.valvula,
          S.trabada,
          S.apagon,
          S.botaOdrel,
          S.presion,
        ],
        h: DICE.map((_, i) => VOZ + i),
        m: CANCIONES,
        e: [{ proc: procDe(CIMA.odrel) }],
      },
    })
  },
  objetos: { [RUEDA]: rueda },
  archivos: p => {
    DICE.forEach((linea, i) => {
      escribirSuelta(p, VOZ + i, [linea])
    })
  },
  guion: l => {
    const vencido = l.bandera('odrelVencido')
    const hablado = l.bandera('odrelHablado')
    const acosado = l.bandera('radio.acosado')
    const libro = l.bandera('torre.libro.tomado')
    const { odrel: el, compuertas, puerta, zonas } = CIMA

    const decirle = (que: keyof typeof MENSAJE_ODREL, ...v: Argumento[]) =>
      l.orden('mesg', { id: strcode(el) }, { id: MENSAJE_ODREL[que] }, ...v)

    l.si(vencido, () => {
      decirle('vete')
      l.abrir(puerta)
    })
    l.alEntrar(zonas.arena, () =>
      l.si(no(vencido), () => {
        l.si(libro, () => decirle('oye'))
        decirle('empieza')
        // Should nobody answer, because he is missing from the pack, the way out stays open.
        l.esperar(5, () =>
          l.si(y(no(vencido), no(acosado)), () => {
            l.poner(vencido, 1)
            l.orden('varsave', vencido)
            l.abrir(puerta)
          }),
        )
      }),
    )
    zonas.valvulas.forEach((zona, i) => {
      l.alPulsar(zona, () => decirle('gira', i), LUGARES.valvulas[i]!.rumbo)
    })

    const suceso = (n: number, f: () => void) => l.si(igual({ arg: 1 }, n), f)
    const compuerta = (n: number, que: 'ABRE' | 'CIERRA') =>
      suceso(n, () => {
        compuertas.forEach((c, i) => {
          l.si(igual({ arg: 2 }, i), () => l.mensaje(c, que))
        })
      })
    /** Whoever dies further on needn't fight him again. */
    const fin = (escena: number) => {
      l.poner(vencido, 1)
      l.orden('varsave', vencido)
      l.poner(acosado, 0)
      l.filme(escena, () => l.abrir(puerta))
    }
    l.alLlamar(el, () => {
      suceso(SUCESO.empieza, () => l.poner(acosado, 1))
      compuerta(SUCESO.abreCompuerta, 'ABRE')
      compuerta(SUCESO.cierraCompuerta, 'CIERRA')
      suceso(SUCESO.vencido, () => fin(VENCIDO))
      suceso(SUCESO.hablado, () => {
        l.poner(hablado, 1)
        l.orden('varsave', hablado)
        fin(HABLADO)
      })
    })
  },
}

/** About its spindle. */
function rueda(m: Malla): void {
  const R = 0.32
  m.tubo('oxido', [0, -0.12, 0], [0, 0.05, 0], 0.05, { lados: 6 })
  for (const k of [0, 1, 2]) {
    const g = (k * Math.PI) / 3
    const [c, s] = [Math.cos(g) * R, Math.sin(g) * R]
    m.tubo('puerta_roja', [-c, 0, -s], [c, 0, s], 0.028, { lados: 4 })
  }
  const en = (j: number) => {
    const g = (j / 12) * Math.PI * 2
    return [Math.cos(g) * R, 0, Math.sin(g) * R] as const
  }
  for (let k = 0; k < 12; k++) m.tubo('puerta_roja', en(k), en(k + 1), 0.04, { lados: 5 })
}
