// What the player sees while he stands before the lift's panel: the stage's camera looks from a point beside it.
import { and12, type CamaraJuego, copiar, FLAG, nearExp4, nearPhase, poner } from '../camara_juego'
import type { TorvaneEl } from './ascensor'

const LARGO = 3000
const MEDIA = 2048

/** A quarter of the shorter way round. */
export const acercarAngulo = (f: number, t: number): number => and12(nearExp4(nearPhase(f, t), t))

/** Hooks the view into this camera; answers what takes it out again. */
export function engancharVista(el: TorvaneEl, cam: CamaraJuego): () => void {
  const { cuadro, helper3, primeraPersonaCuadro } = cam
  const ojoDe = () => (el.vista ? el.ojo : null)
  const entrada: Parameters<CamaraJuego['cuadro']>[0] = {}
  cam.cuadro = s => {
    if (el.vista) Object.assign(entrada, s, { primeraPersona: true, mirar: 0, asomar: null })
    cuadro.call(cam, el.vista ? entrada : s)
  }
  cam.helper3 = sn => {
    const ojo = ojoDe()
    if (ojo) copiar(cam.S.pos, ojo)
    helper3.call(cam, sn)
  }
  cam.primeraPersonaCuadro = () => {
    const { G, S } = cam
    const ojo = ojoDe()
    if (!ojo || G.flag & FLAG.entra) {
      primeraPersonaCuadro.call(cam)
      return
    }
    copiar(G.pos, ojo)
    poner(G.rot, el.giro.x, acercarAngulo(G.rot.y, el.giro.y + el.mirar), el.giro.z)
    G.track = LARGO
    G.type = 1
    copiar(G.trg, S.pos)
    cam.padOrg = and12(el.giro.y + MEDIA)
    S.interp++
  }
  return () => Object.assign(cam, { cuadro, helper3, primeraPersonaCuadro })
}
