// Small life that matters: bad air, which a mask makes bearable, and birds that give away who doesn't crouch.
import type { Page } from 'playwright-core'
import { expect, inject, test } from 'vitest'
import { BOMBAS } from '../muestra/escenarios/bombas'
import { VIVERO } from '../muestra/escenarios/vivero'
import { IT } from '../visor/comun/equipo'
import { strcode } from '../visor/comun/hash'
import { abrirPagina } from './navegador'
import { abrirEscenario, hasta, jugada, leerCuando, MINIMA, navegador, sinGuardias } from './sitio'

/**
 * Both are replaced whenever a test opens its page, and salir reads them, so these tests have to
 * run one after the other.
 */
let pagina: Page
let errores: string[]

/** Nobody else walks about. */
async function entrar(st: string): Promise<void> {
  ;({ pagina, errores } = await abrirEscenario(st, MINIMA))
  await sinGuardias(pagina)
  // Reads the frame counter afresh at each call, so the waits below count the game's own ticks and
  // not milliseconds.
  await pagina.evaluate('{ globalThis.tics = () => __qvr.din.extras.cuadros }')
}

async function salir(): Promise<void> {
  // Entries with 404 in them are tolerated; any other error collected since the page was opened
  // fails the test here.
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await pagina.context().close()
}

test('the gas room kills who lingers there, and not who wears a mask', async () => {
  const gas = strcode(BOMBAS.gasVisto)
  /** Stays in the gas with a tenth of his air and his life; answers the ticks until he was dead, or those given. */
  const aguantar = async (item: number, cuanto: number) => {
    await entrar('bombas')
    // A tenth of air and life shortens the wait for death. The mask is carried in both runs, so
    // only the selected item differs between them. desde is set last: ticks count from the moment
    // he stands in the gas.
    await pagina.evaluate(`{
      const { juego, inventario, rig } = __qvr
      inventario.items[${IT.GASMASK}] = 1
      inventario.item = ${item}
      juego.o2 /= 10
      juego.vida /= 10
      rig.position.set(-13, -3.6, -3.4)
      globalThis.desde = tics()
    }`)
    const como = await leerCuando<{ t: number; muerto: boolean; verde: boolean }>(
      pagina,
      `__qvr.juego.muerto || tics() - desde >= ${cuanto}`,
      `{
        t: tics() - desde,
        muerto: __qvr.juego.muerto,
        verde: __qvr.din.extras.porNombre.get(${gas})[0].objs[0].visible,
      }`,
    )
    await salir()
    return como
  }
  // The mask is in the inventory but not selected, which must not protect him. 900 ticks are the
  // limit if he doesn't die.
  const sin = await aguantar(-1, 900)
  expect([sin.muerto, sin.verde]).toEqual([true, true])
  // The first death sets the measure: had it come at tick 400, he would have to be alive with the
  // mask at tick 430.
  const con = await aguantar(IT.GASMASK, sin.t + 30)
  expect([con.muerto, con.verde]).toEqual([false, true])
})

test('crows let pass who crouches; who stands up wakes them, and a guard comes to see', async () => {
  await entrar('vivero')
  // antes holds how many crows fly before he comes near, so later checks count only those that
  // were roused.
  await pagina.evaluate(`{
    const { juego, rig, escena } = __qvr
    globalThis.aves = []
    escena.traverse(o => { if (o.userData.actor?.nombre === ${strcode(VIVERO.duermen)}) aves.push(o) })
    globalThis.vuelan = () => __qvr.din.extras.actores.filter(x => x.a.tipo === 'ELEVCROW').length
    globalThis.guardia = juego.ctx.guardias.find(g => g.nombre === ${strcode(VIVERO.guardias.este)})
    rig.position.set(0, 0, 3)
    globalThis.antes = vuelan()
    globalThis.desde = tics()
  }`)
  // KeyC toggles: this press makes him crouch, the one further down stands him up. He gets eight
  // ticks to go down before he is put near the birds.
  await pagina.keyboard.press('KeyC')
  await hasta(pagina, 'tics() > desde + 8')
  await pagina.evaluate('{ __qvr.rig.position.set(3.5, 0, 3); globalThis.desde = tics() }')
  await hasta(pagina, 'tics() > desde + 20')
  expect(await pagina.evaluate('[aves.length > 0, aves[0].visible, vuelan() - antes]')).toEqual([
    true,
    true,
    0,
  ])

  // The guard starts at z 8, and the test ends once he is between z 3.6 and 4.8.
  await pagina.evaluate(`{
    guardia.inactivo = false
    guardia.o.position.set(10.1, 0, 8)
    __qvr.juego.reanudarRuta(guardia)
  }`)
  await jugada(pagina, () => pagina.keyboard.press('KeyC'), '!aves[0].visible && vuelan() > antes')
  // On his own round he would have gone the other way first.
  await hasta(pagina, 'Math.abs(guardia.o.position.z - 4.2) < 0.6')
  await salir()
})

test('what the script alone makes is there when the stage begins, hears what was said to it, and ends with a restart', async () => {
  ;({ pagina, errores } = await abrirPagina(navegador, 'about:blank', { ...MINIMA, serviceWorkers: 'block' }))
  const NIEBLA = 0x7777
  const id = (n: number) => ({ id: n })
  // The route has to be laid before the stage is asked for, hence the blank page first. Service
  // workers are blocked because requests that they handle would pass it by.
  await pagina.route('**/guion/st/prueba.json', async ruta => {
    const respuesta = await ruta.fetch()
    const doc: { main: object[] } = await respuesta.json()
    // The message follows the command that makes its receiver, since it is addressed by that name.
    doc.main.push(
      { cmd: 'chara', tipo: 'GASEFFECT', k: 5000, args: [id(strcode('GASEFFECT')), id(NIEBLA)] },
      { cmd: 'mesg', args: [id(NIEBLA), id(0xd182)] },
    )
    await ruta.fulfill({ response: respuesta, json: doc })
  })
  await pagina.goto(`${inject('sitio')}visor/?esc=prueba`)
  await hasta(pagina, 'globalThis.__qvr?.juego && !__qvr.trabas.carga')
  // The empty list lets the waits poll before anything bears the name.
  await pagina.evaluate(`globalThis.niebla = () => __qvr.din.extras.porNombre.get(${NIEBLA}) ?? []`)
  await hasta(pagina, 'niebla().length === 1 && niebla()[0].objs[0].visible')
  // The old object is kept by reference: after the restart it must be dead, with exactly one
  // successor under its name.
  await pagina.evaluate('{ globalThis.primera = niebla()[0]; __qvr.guion.reiniciar = true }')
  await hasta(pagina, 'primera.muerto && niebla().length === 1')
  await salir()
})
