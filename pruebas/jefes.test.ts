// The foreman's fight with real keys: won with his own valves, ended with a word, and lost to his steam.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { bandera } from '../muestra/radio/etapa'
import { empezarDeNuevo } from './navegador'
import { abrirVisor, detenerCuando, hasta, jugada, MINIMA, mientras, poner } from './sitio'

let pagina: Page
let errores: string[]

const leer = (nombre: string) => pagina.evaluate<number>(`__qvr.guion.vars.get('${bandera(nombre).var}')`)

/** `mas`: what else the address says; `esta`: how he is found, once he is there. */
async function entrar(mas = '', esta = 'j.listo'): Promise<void> {
  ;({ pagina, errores } = await abrirVisor(`?esc=cima${mas}`, MINIMA))
  await hasta(
    pagina,
    `(globalThis.odrel = __qvr.jefes?.lista.find(j => j.vivo && j.actor.tipo === 'ODREL' && ${esta})) && !__qvr.trabas.carga`,
  )
}

/** He walks into the hall, and the fight begins. */
async function empezar(): Promise<void> {
  await mientras(pagina, 'KeyW', 'odrel.fase === 1')
}

/** The rules' clock runs ahead of the slow picture. */
const adelante = (condicion: string) =>
  pagina.evaluate(`{
    let n = 0
    while (!(${condicion}) && ++n < 2000) __qvr.juego.cuadro()
    if (n === 2000) throw new Error(odrel.fase + ' ' + odrel.lucha.hace)
  }`)

/**
 * Waits for a moment of the fight, stands before a wheel and turns it. Its pressure lasts some seconds, and none may
 * pass in between. `luego` comes before any other step.
 */
async function girar(cuando: string, rueda: string, luego?: () => Promise<unknown>): Promise<void> {
  await detenerCuando(pagina, 'true')
  await adelante(cuando)
  const vida = await pagina.evaluate<number>('odrel.lucha.vida')
  const [x, z, yaw] = await pagina.evaluate<[number, number, number]>(`{
    const i = ${rueda}
    const { x, z } = odrel.lucha.planta.ruedas[i]
    const [ox, , oz] = odrel.opts.o.slice(i * 3)
    ;[x / 1000, z / 1000, Math.atan2(x - ox, z - oz)]
  }`)
  await poner(pagina, [x, 0, z], yaw)
  await detenerCuando(
    pagina,
    "__qvr.guion.adentro.get(0x21ca)?.size > 0 && !document.getElementById('pista').hidden",
  )
  await pagina.keyboard.down('KeyG')
  await jugada(
    pagina,
    `odrel.lucha.vida < ${vida} || odrel.lucha.rejas.some(b => b.ajena && b.estado !== 'quieta')`,
    async () => {
      await pagina.keyboard.up('KeyG')
      await luego?.()
    },
  )
}

const cancion = () =>
  pagina.evaluate(`new Promise(f => {
    __qvr.audio.alMensaje = m => f(m.play & 15)
    __qvr.audio.enviar({ tipo: 'estado' })
  })`)

test('his own valves beat him; then the way down is open', async () => {
  await entrar()
  await empezar()
  // Steam comes for whoever only stands there and listens.
  await detenerCuando(pagina, 'true')
  expect(await leer('cima.radio.acosado')).toBe(1)
  await expect.poll(cancion).toBe(3)
  for (const fase of [1, 1, 2, 2])
    await girar(`odrel.fase === ${fase} && odrel.lucha.viva >= 0`, 'odrel.lucha.viva')
  for (const rueda of [1, 2]) {
    // He comes to whoever waits at a wheel, over its grate.
    await pagina.evaluate(`{
      const { x, z } = odrel.lucha.planta.ruedas[${rueda}]
      __qvr.rig.position.set(x / 1000, 0, z / 1000)
      const r = odrel.lucha.planta.rejas[${rueda}]
      globalThis.cerca = () => odrel.lucha.hace === 'persigue' && Math.hypot(r.x - odrel.lucha.p.x, r.z - odrel.lucha.p.z) < 1700
    }`)
    await girar('odrel.fase === 3 && cerca()', String(rueda))
    await adelante('odrel.lucha.caido')
  }
  await adelante('odrel.fase === 4 && odrel.mgr.ganado')
  await hasta(pagina, '!__qvr.demo?.ocupada')
  expect(await leer('cima.odrel.odrelVencido')).toBe(1)
  expect(await leer('cima.odrel.odrelHablado')).toBe(0)
  expect(await leer('cima.radio.acosado')).toBe(0)

  await poner(pagina, [0, 0, 9.4], Math.PI)
  await mientras(pagina, 'KeyW', "__qvr.nivel?.id === 'torre' && !__qvr.trabas.carga")
  // What he did up there holds below, also without a campaign: the tank runs out.
  await hasta(pagina, "__qvr.jefes?.lista.some(j => j.actor.tipo === 'COUNTDOWN2')")
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await pagina.context().close()
})

test('who has the ledger and goes up to him on his knees ends it with a word', async () => {
  await entrar()
  await pagina.evaluate(`__qvr.guion.vars.set('${bandera('torre.libro.tomado').var}', 1)`)
  await empezar()
  // He won't stay on his knees for long.
  await girar('odrel.lucha.viva >= 0', 'odrel.lucha.viva', () => poner(pagina, [1, 2.2, -7.6]))
  await hasta(pagina, 'odrel.fase === 5')
  await adelante('odrel.mgr.ganado')
  expect(await leer('cima.odrel.odrelHablado')).toBe(1)
  expect(await leer('cima.odrel.odrelVencido')).toBe(1)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await pagina.context().close()
})

test('who stands in the steam dies of it, reads so, and begins anew at the door', async () => {
  await entrar()
  await empezar()
  await pagina.evaluate('__qvr.juego.vida = 0.1')
  await poner(pagina, [2.5, 0, 6])
  await adelante('__qvr.juego.muerto')
  expect(await pagina.textContent('#aviso')).toContain('The steam scalded you')
  await empezarDeNuevo(pagina)
  await hasta(pagina, '__qvr.jefes?.lista.some(j => j.listo && j.fase === 0)')
  expect(await pagina.evaluate('__qvr.juego.vida')).toBe(1)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await pagina.context().close()
})

test('the address may ask for the fight itself', async () => {
  await entrar('&jefes', 'j.fase === 1')
  await pagina.context().close()
})
