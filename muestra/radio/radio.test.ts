import { expect, test } from 'vitest'
import { hex4 } from '../../visor/comun/hash'
import type { Evento } from '../../visor/vocast'
import { leerLlamada, recorrer } from '../../visor/vocast/llamada'
import { Guion } from '../../visor/vocast_zsl'
import type { Aporte } from '../escenarios/aporte'
import { radio as bombas } from '../escenarios/bombas/radio'
import { radio as camino } from '../escenarios/camino/radio'
import { radio as cima } from '../escenarios/cima/radio'
import { radio as salina } from '../escenarios/salina/radio'
import { radio as torre } from '../escenarios/torre/radio'
import { radio as vivero } from '../escenarios/vivero/radio'
import { Libreto } from '../guion/libreto'
import { Escenario } from '../mundo/escenario'
import { Paquete } from '../paquete'
import { FRECUENCIA } from './gente'

const p = new Paquete()
const RADIOS = { salina, bombas, vivero, torre, cima, camino }
const etapas = Object.entries(RADIOS)
for (const [, radio] of etapas) radio.archivos?.(p)
/** The radio's part of a story needs nothing of its stage. */
const negro = [0, 0, 0] as const
const cielo = { luna: [0, -1, 0] as const, colorLuna: negro, abierto: negro, cerrado: negro }
const vacio = new Escenario('vacio', { cielo, fondo: [0, 0, 0], ambiente: [0, 0, 0] }).construir()

const json = (ruta: string): unknown => JSON.parse(new TextDecoder().decode(p.leer(ruta)))

/** Runs the radio's part of a stage's story; `llaman` are the calls that came. */
function contar(st: string, { guion = () => {} }: Aporte) {
  const g = new Guion()
  const llaman: number[] = []
  g.vocast = {
    resetLlamada() {},
    // Only the code is kept: it names the call's file, and its repeats show how often somebody
    // rang.
    llamadaEntrante: (_, code) => void llaman.push(code),
    reproducirVoz: async () => {},
    estadoVoz: () => -1,
    pararVozJuego() {},
  }
  const l = new Libreto(st, vacio)
  l.contar('radio', guion)
  // Another piece of the story that listens to the guards, too.
  l.contar('otro', () => l.alAlertar({ alerta: () => {} }))
  g.script = l.documento()
  g.correrMain()
  const pasar = (segundos: number) => {
    // Time passes in steps of a thirtieth of a second, so 20 seconds are 600 updates and no real
    // waiting.
    for (let t = 0; t < segundos * 30; t++) g.update(1 / 30)
  }
  return { g, llaman, pasar }
}

test.each(etapas)('%s: both friends answer, and somebody calls', (st, radio) => {
  const { g, llaman, pasar } = contar(st, radio)
  pasar(20)
  const codigos = [...llaman, g.codigoDe(FRECUENCIA.mirta), g.codigoDe(FRECUENCIA.sabel)]
  // Two of the three are the friends' own codes, so exactly one call may have come: the next ring
  // follows only 40 seconds after the first.
  expect(codigos).toHaveLength(3)
  for (const c of codigos) expect(p.leer(`vocast/llamadas/${c}.json`), `call ${c}`).toBeDefined()
})

/** All lines of a call, whatever way it takes. */
const dichos = (code: number): string[] =>
  [...recorrer(leerLlamada(json(`vocast/llamadas/${code}.json`)).eventos)].flatMap(e =>
    e.tipo === 'hablar' ? [e.t] : [],
  )

test.each(etapas)(
  '%s: who calls rings until he is heard, and tells it also when he is called',
  (st, radio) => {
    const { g, llaman, pasar } = contar(st, radio)
    // Long enough for a second ring, which comes 40 seconds after an unheard one.
    pasar(100)
    expect(llaman.length).toBeGreaterThan(1)
    const code = llaman[0]!
    // The last line belongs to the story itself, not to what comes before it, which may differ
    // between calling and answering. So it can be looked for in the friends' answers.
    const [ultima] = dichos(code).slice(-1)
    const contestan = [FRECUENCIA.mirta, FRECUENCIA.sabel].map(f => g.codigoDe(f))
    // Odrel answers nobody: his call opens the radio by itself.
    if (st !== 'torre') expect(contestan.filter(c => dichos(c).includes(ultima!))).toHaveLength(1)

    // He has told it.
    for (const e of recorrer(leerLlamada(json(`vocast/llamadas/${code}.json`)).eventos))
      if (e.tipo === 'eval') g.v(e.expr)
    llaman.length = 0
    // Outlasts the 40 seconds of a ring still pending, which must now find the story told and
    // stop.
    pasar(100)
    expect(llaman).toEqual([])
  },
)

test('nobody calls into a fight; he does once it is over', () => {
  const { g, llaman, pasar } = contar('salina', salina)
  // Moves the guards' mood through the handler that the script registered: 2 raises the alert, 1
  // still holds the call back, 0 is calm.
  const animo = (n: number) => g.correrProc(g.procSistema.a ?? 0, [n])
  pasar(5)
  animo(2)
  pasar(20)
  animo(1)
  pasar(20)
  expect(llaman).toEqual([])
  animo(0)
  // A waiting caller tries every 4 seconds, so he gets through in this time, but 20 seconds are
  // too short for him to ring twice.
  pasar(20)
  expect(llaman).toHaveLength(1)
})

test.each(['', 'idiomas/es/'])(
  'calls in "%s" have a voice line for each text, and a face for each speaker',
  k => {
    const llamadas = p.rutas.filter(r => r.startsWith(`${k}vocast/llamadas/`))
    // Three for each stage: the call that comes by itself and the answers of both friends.
    expect(llamadas.length).toBe(etapas.length * 3)
    for (const ruta of llamadas) {
      const crudo = json(ruta)
      const { eventos, caras } = leerLlamada(crudo)
      // The reader's events must equal the raw ones, or the checks below would pass over whatever
      // it had dropped.
      expect({ eventos }, 'nothing was left out').toEqual({ eventos: Object(crudo).eventos })
      for (const e of recorrer(eventos)) {
        if (e.tipo === 'voz') {
          const lineas = e.eventos.filter((d): d is Evento<'hablar'> => d.tipo === 'hablar')
          // The voice is read from the same path for both languages, so its count of captions has
          // to suit the Spanish call too.
          const { sub } = Object(json(`vocast/vox/${e.vox}.json`))
          expect(sub, `${ruta}: voice ${e.vox}`).toHaveLength(lineas.length)
        }
        if (e.tipo === 'hablar') expect(caras.has(hex4(e.cara)), ruta).toBe(true)
      }
    }
  },
)
