/*
 * Runs the stages' scripts in a `GuionVivo` with no picture or sound behind it and checks what
 * they ask for. `entrar` loads a stage from `guionDe` and gathers messages and scenes in arrays
 * that stay live while the test goes on. Time passes only through `g.actualizar(TIC, en(...))`, so
 * a test places the player, lets ticks run, and compares the gathered strings with those from
 * `mandado`. The first group of tests runs for each stage, the later ones play a single place.
 */
import { beforeAll, describe, expect, test } from 'vitest'
import { strcode } from '../../visor/comun/hash'
import { type ActorGuion, ASCENSOR, ESTADO, GuionVivo, type Jugador, PAD } from '../../visor/guion_vivo'
import { Partida } from '../../visor/partida'
import { LV } from '../../visor/partida/constantes'
import { palabra } from '../../visor/partida/punto'
import { ESCENARIOS, escenario, type IdEscenario } from '../escenarios'
import { BOMBAS } from '../escenarios/bombas'
import { PASO } from '../escenarios/bombas/nombres'
import { PRUEBA } from '../escenarios/prueba'
import { RUMBO } from '../mundo/escenario'
import { guionDe } from '.'
import { MENSAJE, SORDOS } from './libreto'

const TIC = 1 / 30
/**
 * Positions are in metres. `mas` comes last, so it overrides the resting defaults, such as posture
 * 0 and no buttons.
 */
const en = ([x, y, z]: readonly number[], mas: Partial<Jugador> = {}): Jugador => ({
  pos: { x, y, z },
  dir: 0,
  estado: 0,
  botones: 0,
  primeraPersona: false,
  ...mas,
})

/** Enters a stage with its own script, and keeps what the script asks for. */
async function entrar(st: IdEscenario) {
  const mensajes: string[] = []
  const escenas: number[] = []
  const crear = (_: ActorGuion) => true
  const g = new GuionVivo({
    // The round trip through JSON hands over a copy, as a file from the pack would: `undefined`
    // fields vanish, and the zone boxes that `Libreto` shares with the built stage stay out of the
    // engine's hands.
    cargarJSON: async () => JSON.parse(JSON.stringify(guionDe(st))),
    // Keeps only the first value, the message itself; whatever follows, such as the number of a
    // round, can't be told apart here. `push` answers the new length, so the reply is true.
    mensaje: (d, v) => mensajes.push(`${d} ${v[0]}`) > 0,
    crearActor: crear,
    efecto: crear,
    demo: async n => escenas.push(n),
  })
  await g.cargarEscenario(st, { nivel: escenario(st).nivel })
  return { g, mensajes, escenas }
}

beforeAll(() => {
  for (const st of Object.keys(ESCENARIOS) as IdEscenario[]) escenario(st)
})

describe.each(Object.keys(ESCENARIOS) as IdEscenario[])('%s', st => {
  test('the script knows every actor of its level, and nothing is made twice', async () => {
    const { g } = await entrar(st)
    expect(g.nivel).toBe(escenario(st).nivel)
    expect(g.traza.filter(t => t.que === 'aviso' || t.que === 'entrada-sin-crear')).toEqual([])
    expect([...g.presupuesto.values()].filter(n => n > 0)).toEqual([])
  })

  test('nobody is told anything before he can hear it, whatever the player did on earlier visits', async () => {
    const { nivel } = escenario(st)
    const enVano: string[] = []
    const g = new GuionVivo({
      cargarJSON: async () => JSON.parse(JSON.stringify(guionDe(st))),
      mensaje: (d, [que], { entrada }) => {
        const tipo = nivel.actores.find(a => a.nombre === d)?.tipo ?? ''
        return entrada && SORDOS.has(tipo) && enVano.push(`${tipo} ${que}`) > 0
      },
    })
    // Once with the memory blank and once with all its bits set, so conditions on a single flag
    // are met both ways. Mixtures of flags aren't tried.
    for (const hecho of [0, 0xff]) {
      g.vars.g.fill(hecho, 0x100, 0x800)
      await g.cargarEscenario(st, { nivel, entrada: 'partida' })
    }
    expect(enVano).toEqual([])
  })

  test('each exit tells where it leads', async () => {
    const { g } = await entrar(st)
    for (const s of escenario(st).nivel.salidas) {
      const [min, max] = s.cajas[0]
      // First far away, so that the next tick is a step into the zone.
      g.actualizar(TIC, en([99, 0, 99]))
      // Middle of the exit's first box, at its lowest height, from mm to metres: edges at -2000
      // and 4000 give 1.
      const medio = [(min[0] + max[0]) / 2, min[1], (min[2] + max[2]) / 2].map(v => v / 1000)
      // Some exits are low.
      g.actualizar(TIC, en(medio, { estado: ESTADO.GROUND }))
      expect(g.ultimaCarga).toMatchObject({ dest: s.destino, zona: s.zona, info: { p: s.p, rot: s.rot } })
    }
  })
})

const mandado = (nombre: string, que: keyof typeof MENSAJE) => `${strcode(nombre)} ${MENSAJE[que]}`

test('in the test yard the action button sends the lift up and down', async () => {
  const { g, mensajes } = await entrar('prueba')
  const lift = escenario('prueba').nivel.actores.find(a => a.nombre === strcode(PRUEBA.ascensor))!
  // The second tick lets the button go; without it the next call would be one long press.
  const pulsar = () => {
    g.actualizar(TIC, en([0, 0, 0], { botones: PAD.CIRCULO }))
    g.actualizar(TIC, en([0, 0, 0]))
  }
  pulsar()
  g.alElevador(lift, ASCENSOR.arriba)
  pulsar()
  expect(mensajes).toEqual([mandado(PRUEBA.ascensor, 'SUBIR'), mandado(PRUEBA.ascensor, 'BAJAR')])
})

test('in the pump house the floor harms while it is under current; the pumps end that for good', async () => {
  const { g, mensajes } = await entrar('bombas')
  /** Stays somewhere and answers how often something was told something meanwhile. */
  const estar = (
    segundos: number,
    donde: readonly number[],
    nombre: string,
    que: keyof typeof MENSAJE,
    mas = {},
  ) => {
    // Emptied in place, because `entrar` handed out this very array.
    mensajes.length = 0
    // `mas` holds for this first tick only, which makes a button in it a single short press. The
    // loop adds the rest: 2.5 s are 75 ticks in all.
    g.actualizar(TIC, en(donde, mas))
    for (let i = 1; i < segundos * 30; i++) g.actualizar(TIC, en(donde))
    return mensajes.filter(m => m === mandado(nombre, que)).length
  }
  const piso = [14, -3.6, 0]
  const fuera = [0, 0, 0]
  const descarga = [BOMBAS.descarga, 'ON2'] as const
  expect(estar(2.5, piso, ...descarga)).toBe(3)
  expect(estar(2.5, fuera, ...descarga)).toBe(0)

  const llave = { botones: PAD.CIRCULO, dir: RUMBO.norte }
  expect(estar(1, [14, 0, -6.3], BOMBAS.persiana, 'ABRE', llave)).toBe(1)
  expect(estar(50, piso, ...descarga)).toBe(0)
  // The clock has run on since the press: 1 + 50 + 11.5 s. Three shocks took 75 ticks at first,
  // and here no more than three fall in 345, so the current comes back late in this span.
  expect(estar(11.5, piso, ...descarga)).toBe(3)

  const parar = { botones: PAD.CIRCULO, dir: RUMBO.este }
  expect(estar(1, [23, -3.6, 0], BOMBAS.puertas.norte, 'ENTRAR', parar)).toBe(1)
  // Longer than the 62.5 s within which the current came back before, so silence here means more
  // than another pause.
  expect(estar(70, piso, ...descarga)).toBe(0)
})

test('whichever way he lies before the grate, one press opens it, and once', async () => {
  // Thirteen directions, about 30 degrees apart. `alPulsar` ties one trap to 1100 either side of
  // the grate and another to 947 either side of its opposite. A look 1023 off belongs to the
  // first; one 1364 off is 684 from the opposite and belongs to the second. A gap would give no
  // message, an overlap two.
  for (let dir = 0; dir < 4096; dir += 341) {
    const { g, mensajes } = await entrar('bombas')
    const echado = { dir, estado: ESTADO.GROUND }
    g.actualizar(TIC, en([PASO.x, 0, PASO.sur], echado))
    g.actualizar(TIC, en([PASO.x, 0, PASO.sur], { ...echado, botones: PAD.CIRCULO }))
    expect(
      mensajes.filter(m => m === mandado(BOMBAS.rejas[0], 'ENTRAR')),
      `looking to ${dir}`,
    ).toHaveLength(1)
  }
})

test('the pump house lift comes down to whoever stands beside it, and to whoever makes room for it', async () => {
  const { g, mensajes } = await entrar('bombas')
  const lift = escenario('bombas').nivel.actores.find(a => a.nombre === strcode(BOMBAS.ascensor))!
  const llamado = (donde: readonly number[], segundos = 0.7) => {
    mensajes.length = 0
    for (let i = 0; i < segundos * 30; i++) g.actualizar(TIC, en(donde))
    return mensajes.includes(mandado(BOMBAS.ascensor, 'BAJAR'))
  }
  const lejos = [-2, -3.6, 3]
  for (const junto of [
    [4.3, -3.6, 0],
    [8.4, -3.6, 0],
    [6.3, -3.6, 2.1],
  ]) {
    expect(llamado(lejos)).toBe(false)
    expect(llamado(junto)).toBe(true)
    // It may have moved just then, or stood still in an alarm.
    expect(llamado(junto)).toBe(true)
  }
  // The answer doesn't matter; this only puts him beneath the lift before it reports that it is
  // up.
  llamado([6.3, -3.6, 0], 2)
  // It has turned back over his head.
  g.alElevador(lift, ASCENSOR.arriba)
  expect(llamado([6.3, -3.6, 0], 2)).toBe(true)
  expect(llamado([6.3, -3.6, 1.8])).toBe(true)
})

test('whoever has crossed the salt works goes on before the drain, well again; not in the middle of a hunt', async () => {
  const { g } = await entrar('salina')
  const p = new Partida().conectar({ guion: g })
  const herido = 40
  p.setL(LV.VitalityMax, 256)
  p.setL(LV.Vitality, herido)
  const enElPunto = (i: number) => palabra(p.punto.l, i)
  const llegar = () => {
    for (const donde of [
      [-26.5, -1.2, 0],
      [-26.5, 0, -20],
    ])
      g.actualizar(TIC, en(donde))
  }
  // Runs the procedure that `alAlertar` registers, with the mood as its argument: 2 is alert, 1
  // search, 0 calm.
  const animo = (n: number) => g.correrProc(g.procSistema.a ?? 0, [n])
  animo(2)
  llegar()
  expect(enElPunto(LV.PlayerPosZ)).toBe(0)
  animo(0)
  llegar()
  // The point holds the script's own mark, 20.6 m along, not the -20 where he stands. Only the
  // saved vitality is full; the running game keeps its 40.
  expect([enElPunto(LV.PlayerPosZ), enElPunto(LV.Vitality), p.getL(LV.Vitality)]).toEqual([
    -20600,
    256,
    herido,
  ])
})

test('the salt works open with their scenes, once in the game', async () => {
  const { g, escenas } = await entrar('salina')
  const jugar = async () => {
    for (let i = 0; i < 10; i++) {
      g.actualizar(TIC, en([0, 0, 24]))
      // Lets the promise of a finished scene settle, since `estreno` starts each further scene
      // from the end of the one before.
      await Promise.resolve()
    }
  }
  await jugar()
  const vistas = escenas.length
  expect(vistas).toBeGreaterThan(0)
  // Not after a death either.
  g.continuar()
  await g.cargarEscenario('salina', { nivel: escenario('salina').nivel, entrada: 'partida', carga: {} })
  await jugar()
  expect(escenas).toHaveLength(vistas)
})

test('a place to look at leaves him alone while he is hunted, and waits for calm', async () => {
  const { g, mensajes } = await entrar('salina')
  const aqui = en([-6, 1.2, 24], { estado: ESTADO.GROUND })
  /** What the place hears when the guards' mood changes while he stands there. */
  const oye = (modo: number) => {
    mensajes.length = 0
    g.alerta(modo)
    for (let i = 0; i < 15; i++) g.actualizar(TIC, aqui)
    // The space after the name ends the number, so a longer number that begins with the same
    // digits doesn't match.
    return mensajes.filter(m => m.startsWith(`${strcode('sal_ventana')} `)).map(m => Number(m.split(' ')[1]))
  }
  const VUELVE = 0x42dc
  expect(oye(1)).toEqual([])
  // He hasn't moved since the alarm, so calm alone must bring the message. Others may come before
  // it, hence the last.
  expect(oye(0).at(-1)).toBe(MENSAJE.ENTRAR)
  // Should it have taken his eyes already, it gives them back.
  expect(oye(1)).toEqual([VUELVE])
})
