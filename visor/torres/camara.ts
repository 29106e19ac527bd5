// The tower's own camera, hooked into the stage's one: it looks down the stairwell, and moves the stage's settings
// to the section in which the player is.
import {
  and12,
  type CamaraJuego,
  type ComandoCamara,
  copiar,
  FLAG,
  nearExp4,
  poner,
  type Vec,
  vecDir2,
} from '../camara_juego'
import { techoEn } from '../comun/suelos'
import { MM } from '../comun/unidades'
import { SIN_LIMITE, subirY } from './alturas'
import type { Torvane } from './torvane'

/** Round the stairs' axis: where it stands, how far above the player, and how far the camera keeps from it; mm. */
const EJE = { x: 500, z: -500, sobre: 2000, lejos: 3000 } as const
/** From above: how high, how far under a ceiling, how far to the south; mm. */
const ENCIMA = { alto: 6000, bajoTecho: 300, z: 400 } as const
const MEDIA = 2048

export function instalarCamara(t: Torvane, cam: CamaraJuego): void {
  desinstalarCamara(t)
  const { logica, camera, corte } = cam
  t.camara = cam
  t.soltarCamara = () => Object.assign(cam, { logica, camera, corte })
  marcar(t)
  const suya = () => t.vivo && t.camOn && (cam.G.flag & (FLAG.ajena | FLAG.evento)) === FLAG.ajena
  cam.logica = () => {
    if (!suya()) return logica.call(cam)
    sinLimites(cam, () => cam.seguirObjetivo())
    t.callback(cam)
    return 0
  }
  // As the camera knows him in this tick: its own zones have just answered for the same place.
  const dy = () => t.dy(t.seccionDe(cam.orvek.mov.y - t.datos.alturaOrvek))
  cam.camera = cmd => camera.call(cam, t.camaraLocal(cmd, dy()))
  cam.corte = (ojo, centro, zoom, cuadros) =>
    corte.call(cam, subirTres(ojo, dy()), subirTres(centro, dy()), zoom, cuadros)
}

/** The stage's camera knows whether somebody else steers. */
export function marcar({ camara, camOn }: Torvane): void {
  if (!camara) return
  if (camOn) camara.G.flag |= FLAG.ajena
  else camara.G.flag &= ~FLAG.ajena
}

export function desinstalarCamara(t: Torvane): void {
  if (!t.camara) return
  t.soltarCamara?.()
  t.camara.G.flag &= ~FLAG.ajena
  t.camara = t.soltarCamara = null
}

const EJES = ['x', 'y', 'z'] as const
const guardados: number[] = []

/** Runs `f` while limits that mean none are none: the tower is taller than their numbers. */
function sinLimites({ G }: CamaraJuego, f: () => void): void {
  guardados.length = 0
  for (const par of G.limit)
    for (const v of par)
      for (const e of EJES) {
        guardados.push(v[e])
        if (Math.abs(v[e]) >= SIN_LIMITE) v[e] = v[e] < 0 ? -Infinity : Infinity
      }
  f()
  let i = 0
  for (const par of G.limit) for (const v of par) for (const e of EJES) v[e] = guardados[i++]
}

const subirTres = (p: readonly number[], dy: number): number[] => p.map((v, i) => (i === 1 ? v + dy : v))
const subirCaja = (b: readonly number[], dy: number): number[] =>
  b.map((v, i) => (i === 1 || i === 4 ? subirY(v, dy) : v))

export function camaraLocal(cmd: ComandoCamara, dy: number): ComandoCamara {
  if (dy === 0) return cmd
  const { b, l, s } = cmd
  return {
    ...cmd,
    ...(b && { b: subirCaja(b, dy) }),
    ...(l && { l: subirCaja(l, dy) }),
    ...(s?.p1 && { s: { ...s, pos: s.pos && subirTres(s.pos, dy), trg: subirBlanco(s, dy) } }),
  }
}

/** Only a plain shot aims at a point: others keep angle and distance there. */
const subirBlanco = ({ tipo, trg }: NonNullable<ComandoCamara['s']>, dy: number) =>
  trg && !tipo ? subirTres(trg, dy) : trg

/** A quarter of the way. */
const acercar = (v: Vec, a: Readonly<Vec>) =>
  poner(v, nearExp4(v.x, a.x), nearExp4(v.y, a.y), nearExp4(v.z, a.z))

type Modo = (t: Torvane, cam: CamaraJuego, trg: Readonly<Vec>) => void

/** From above, round the stairs' axis, from a fixed point. */
const MODOS: readonly Modo[] = [
  (t, cam, trg) => {
    const techo = techoEn(t.suelo, trg.x * MM, (trg.z + ENCIMA.z) * MM, trg.y * MM)
    const bajo = techo === null ? Infinity : Math.round(techo / MM)
    const y = bajo < trg.y + ENCIMA.alto ? bajo - ENCIMA.bajoTecho : trg.y + ENCIMA.alto
    poner(t.c0, trg.x, y, trg.z + ENCIMA.z)
    copiar(t.c8, trg)
    t.c18 = MEDIA
    cam.padOrg = 0
  },
  (t, cam, trg) => {
    const [dx, dz] = [trg.x - EJE.x, trg.z - EJE.z]
    const k = EJE.lejos / (Math.hypot(dx, dz) || 1)
    poner(t.c0, Math.round(EJE.x - dx * k), trg.y + EJE.sobre, Math.round(EJE.z - dz * k))
    copiar(t.c8, trg)
    t.c18 = vecDir2(dx, dz)
    cam.padOrg = and12(t.c18 + MEDIA)
  },
  (t, cam, trg) => {
    if (!t.c10Puesto) {
      copiar(t.c10, t.c0)
      t.c10Puesto = true
    }
    acercar(t.c0, t.c10)
    acercar(t.c8, trg)
    t.c18 = vecDir2(t.c8.x - t.c0.x, t.c8.z - t.c0.z)
    cam.padOrg = and12(t.c18 + MEDIA)
  },
]

export function callback(t: Torvane, cam: CamaraJuego): void {
  const { G, S } = cam
  if (!t.camaraEmpezo) {
    t.camaraEmpezo = true
    copiar(t.c0, G.pos)
    copiar(t.c8, S.trg)
  }
  MODOS[t.modo]?.(t, cam, S.trg)
  copiar(G.pos, t.c0)
  copiar(G.trg, t.c8)
  G.type = 0
  G.rot.y = t.c18
}
