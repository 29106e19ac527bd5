// What the sights cost on a phone's screen: painting each one once, and how often it is painted while nobody moves;
// what the weapon in view, its flash and its laser add to a picture; and what a hundred shots leave in the scene.
import { hud } from '../muestra/hud'
import { Paquete } from '../muestra/paquete'
import { abrirPagina, TELEFONO } from '../pruebas/navegador'
import { conModulos, conSitio } from './comun/paginas'

type Valores = Record<string, number>

/** In a page with nothing else. The phone has 844 × 390 points, and three pixels to each. */
const MEDIR_MIRAS = `(async () => {
  const cam = { matrixWorld: { elements: [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1] } }
  const mira = new MirasArmas.MiraArma()
  const binoculares = new MirasScope.MiraScope()
  while (mira.dibujos.size < 8 || !mira.atlas || !binoculares.dibujo || !binoculares.atlas)
    await new Promise(requestAnimationFrame)
  const VECES = 100
  const sale = {}
  const medir = (nombre, pintor) => {
    const pintar = () => pintor.lienzo(633, 293, 156, 26).getContext('2d').getImageData(0, 0, 1, 1)
    for (let n = 0; n < 20; n++) pintar()
    const t = performance.now()
    for (let n = 0; n < VECES; n++) pintar()
    sale[nombre + ': painted once (ms)'] = (performance.now() - t) / VECES
  }
  for (const tipo of mira.dibujos.keys()) {
    const e = { tipo, camara: cam, rapida: true }
    mira.actualizar(0, { tipo: null })
    mira.actualizar(0, e)
    medir(tipo, mira)
    mira.dibujar()
    const antes = mira.pantalla.pintadas
    for (let n = 0; n < 60; n++) {
      mira.actualizar(1 / 60, e)
      mira.dibujar()
    }
    sale[tipo + ': painted anew in a still second'] = mira.pantalla.pintadas - antes
  }
  for (let n = 0; n < 40; n++) binoculares.paso({ activo: true, camara: cam })
  binoculares.barras.fill(200)
  medir('binoculares', binoculares)
  return sale
})()`

/**
 * Runs in a page of its own, where the two modules are globals under the keys of modulos. The
 * package must be filled by hud() before the page starts to read from it.
 */
function pintar(): Promise<Valores> {
  const paquete = new Paquete()
  hud(paquete)
  const modulos = { MirasArmas: 'visor/mira_armas/index.ts', MirasScope: 'visor/mira_scope/index.ts' }
  return conModulos({ modulos, leer: ruta => paquete.leer(ruta) }, pagina => pagina.evaluate(MEDIR_MIRAS))
}

/** What the binoculars add to a frame of a stage. */
const MEDIR_BARRAS = `(() => {
  const { miras: { binoculares }, cam, escena } = __qvr
  const e = { activo: true, camara: cam, escena }
  for (let n = 0; n < 40; n++) binoculares.paso(e)
  const t = performance.now()
  for (let n = 0; n < 100; n++) binoculares.actualizar(1 / 60, e)
  const ms = (performance.now() - t) / 100
  binoculares.reiniciar()
  return { 'binoculares: frame, with the stage counted at every other one (ms)': ms }
})()`

/**
 * Draws three pictures: without weapon, with it, and with its flash as well. Were the calls 100,
 * 103 and 104, the weapon would cost 3 and the flash 1. The flash is a child of the weapon, so it
 * has to be hidden on its own for the second picture. Everything runs without a pause, so the
 * page's own loop can't draw in between, and both get back the visibility they had.
 */
const MEDIR_ARMA = `(() => {
  const { R, escena, cam } = __qvr
  const arma = cam.getObjectByName('arma_vista')
  const fogonazo = arma.children.find(o => o.isSprite)
  const llamadas = () => {
    R.render(escena, cam)
    return R.info.render.calls
  }
  const estaba = [arma.visible, fogonazo.visible]
  fogonazo.visible = false
  arma.visible = false
  const sin = llamadas()
  arma.visible = true
  const con = llamadas()
  fogonazo.visible = true
  const tira = llamadas()
  ;[arma.visible, fogonazo.visible] = estaba
  return { 'draw calls of the weapon in view': con - sin, 'of its flash': tira - con }
})()`

/**
 * The laser must be on when this starts, as the first picture counts with it and the second
 * without. It stays hidden afterwards, until the page shows it again.
 */
const MEDIR_LASER = `(() => {
  const { R, escena, cam } = __qvr
  const laser = escena.children.find(o => o.isLine)
  R.render(escena, cam)
  const con = R.info.render.calls
  laser.visible = false
  R.render(escena, cam)
  return { 'of its laser': con - R.info.render.calls }
})()`

/**
 * Magazine and reserve are refilled before each shot, so none fails for want of rounds. Ten
 * uncounted shots come first: what is made once and kept for reuse exists before the count. A
 * picture after every tenth shot lets the page's loop go on with its work. The count takes in
 * hidden objects too, because traverse visits them.
 */
const CIEN_TIROS = `(async () => {
  const { armas, inventario, escena } = __qvr
  const contar = () => { let n = 0; escena.traverse(() => n++); return n }
  const tirar = async n => {
    for (let i = 0; i < n; i++) {
      inventario.cargador = 5
      inventario.armas[0] = 50
      const m = armas.ctx.mira()
      armas.ctx.alRafaga(armas.bala(m.o, m.d, 1, 0), m.o.clone(), m.d.clone())
      if (i % 10 === 0) await new Promise(requestAnimationFrame)
    }
  }
  await tirar(10)
  const antes = contar()
  await tirar(100)
  return { 'objects that 100 shots add': contar() - antes }
})()`

export async function medir(): Promise<Valores> {
  // Done before the stage is opened, so the two browsers' pages don't compete for the machine.
  const miras = await pintar()
  return conSitio(async (navegador, url) => {
    const { pagina } = await abrirPagina(navegador, `${url}visor/?esc=prueba`, TELEFONO)
    // The page answers long before the stage is ready, so this waits for the game to exist and for
    // the loading lock to go.
    await pagina.waitForFunction('__qvr.juego && !__qvr.trabas.carga', null, { timeout: 90_000 })
    await pagina.evaluate('{ __qvr.inventario.darTodo(); __qvr.inventario.equiparArma(0) }')
    // Equipping asks for the weapon; the measurements need it in hand, so they wait until the page
    // reports it.
    await pagina.waitForFunction('__qvr.armas.actual === 0')
    // Comes before the weapon, and puts the binoculars back at its end so that they don't enter
    // the pictures counted next.
    const barras = await pagina.evaluate<Valores>(MEDIR_BARRAS)
    // Waits for a visible part that is neither light nor sprite, which means the model itself.
    // Without it the difference in MEDIR_ARMA would miss the weapon's calls.
    await pagina.waitForFunction(
      "__qvr.cam.getObjectByName('arma_vista').children.some(o => o.visible && !o.isLight && !o.isSprite)",
    )
    const arma = await pagina.evaluate<Valores>(MEDIR_ARMA)
    // The key stays down until MEDIR_LASER has run, since the laser has to be visible for its
    // first picture.
    await pagina.keyboard.down('KeyJ')
    await pagina.waitForFunction('__qvr.escena.children.some(o => o.isLine && o.visible)')
    const laser = await pagina.evaluate<Valores>(MEDIR_LASER)
    // Let go before the shots, so that a held key doesn't act on the weapon while CIEN_TIROS fires
    // it.
    await pagina.keyboard.up('KeyJ')
    // The shots come last because they change ammunition and scene, which the measurements before
    // them rely on.
    return { ...miras, ...barras, ...arma, ...laser, ...(await pagina.evaluate<Valores>(CIEN_TIROS)) }
  })
}
