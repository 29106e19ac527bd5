// What a chase adds to a step of the rules: its boxes, bullets that look for them, smoke and fire; and the truck road
// as it is played.
import { Group } from 'three'
import { Caza } from '../visor/jefes/caravana/caza'
import { mm } from '../visor/jefes/caravana/medidas'
import {
  BalaJeep,
  Blanco,
  cuadroBalas,
  cuadroEfectos,
  fuego,
  humo,
  LADO,
  nuevoSistema,
  P,
  powerTarget,
  Recursos,
  soltarSistema,
  T,
  V3,
} from '../visor/jefes/persecucion/jeep_base'
import { media } from './comun/reglas'

const PASOS = 2000

function llenar(cajas: number, balas: number) {
  const sis = nuevoSistema()
  const rec = new Recursos({})
  const raiz = new Group()
  sis.pos.z = -200
  // The boxes stand in 20 columns 800 apart, each 400 further on than the last, so box 21 is at x
  // 800 and z 17,400. Nothing here keeps the Blanco, since the system it is given holds it.
  for (let i = 0; i < cajas; i++)
    new Blanco(sis, T.POWER | T.PUSH | T.SEEK, LADO.ENEMIGO, V3(300, 300, 300)).mover(
      V3((i % 20) * 800, 0, 9000 + i * 400),
    )
  // Tops the bullets up to the wanted count. The loop ends only because a new bullet enters the
  // system's list by itself.
  const disparar = () => {
    while (sis.balas.length < balas)
      new BalaJeep(sis, rec, raiz, V3(sis.balas.length * 37, 900), V3(0, 0, 1), LADO.ORVEK)
  }
  return { sis, rec, raiz, disparar }
}

export async function medir(): Promise<Record<string, number | string>> {
  const r: Record<string, number | string> = {}
  for (const [cajas, balas] of [
    [10, 5],
    [100, 20],
    [400, 100],
  ] as const) {
    const { sis, disparar } = llenar(cajas, balas)
    // Bullets that are spent get replaced before each step, so every step is timed with the full
    // number in the air.
    r[`${cajas} boxes, ${balas} bullets in the air (ms a step)`] = media(PASOS, () => {
      disparar()
      cuadroBalas(sis)
    })
    // Made only after the bullets have been timed, so that it is no extra box for them to look at.
    const t = new Blanco(sis, T.POWER, LADO.ORVEK, V3(400, 400, 400)).power(P.CONST, 0, 1, 0)
    r[`${cajas} boxes: one exchange of power (ms)`] = media(PASOS, i => {
      t.center.z = i * 8
      powerTarget(sis, t)
    })
    soltarSistema(sis)
  }

  const { sis, rec, raiz } = llenar(0, 0)
  r['10 columns of smoke, 10 fires (ms a step)'] = media(300, () => {
    // Lights a new set only when the last effect has gone, so the average covers the whole life of
    // smoke and fire and not just their start.
    if (!sis.fx.length)
      for (let i = 0; i < 10; i++) {
        humo(sis, rec, raiz, V3(i * 500))
        fuego(sis, rec, raiz, V3(i * 500))
      }
    cuadroEfectos(sis)
  })

  const nada = () => {}
  const oyente = {
    actua: nada,
    dispara: nada,
    herido: nada,
    choca: nada,
    golpeado: nada,
    moja: nada,
    revienta: nada,
    fin: nada,
  }
  let queda = 0
  const escena = new Group()
  const pies = V3(0, 0, mm(-2.8))
  r['the truck road (ms a step)'] =
    media(20, () => {
      // Every chase hangs its objects in the same scene, so whatever one of them fails to remove
      // is still there to be counted at the end.
      const caza = new Caza(1, oyente, { rec, raiz: escena })
      caza.empezar()
      // One measured call is a whole chase of 600 steps, which is why the result is divided by
      // 600. Building it and taking it down are spread over those steps too.
      for (let i = 0; i < 600; i++) {
        if (caza.camion?.acto === 'apunta') caza.echar(caza.camion.carril)
        caza.paso(pies, 0)
      }
      caza.soltar()
      // Counted after the chase is released, so the sum stays 0 if all its lists were emptied.
      queda += caza.sis.fx.length + caza.sis.balas.length + caza.sis.actores.length
    }) / 600
  // Tracer lines go a moment after their bullet.
  await new Promise(si => setTimeout(si, 60))
  r['left by all of these chases'] = queda + escena.children.length
  return r
}
