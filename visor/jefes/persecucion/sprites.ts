// What flashes and flies about in a chase. Sizes and places are chase millimetres.
import {
  AdditiveBlending,
  type ColorRepresentation,
  NormalBlending,
  type Object3D,
  Sprite,
  SpriteMaterial,
} from 'three'
import { efecto } from './efectos'
import { aVisor, MJ, mover, sumar, type V, V3 } from './numeros'
import { type Recursos, TEXTURA } from './recursos'
import type { Sistema } from './sistema'

/**
 * Each duration below is the `dur` handed to `efecto`, and each fade divides `t` by the same
 * number, so changing one keeps fade and lifetime together.
 */
const CHISPA = { dur: 4, color: 0xffe0a0 } as const
const GOTA = { dur: 16, color: 0xaa1010, tam: 80, lado: 30, alto: 25, cae: 4 } as const
const BOLA = { cuantas: 5, color: 0xffc070, dur: 20, mas: 2, lejos: 300, tam: 400, crece: 40 } as const

const { random } = Math
/**
 * From -0.5 up to just under 0.5, so a width multiplied by it spreads evenly to both sides.
 */
const medio = () => random() - 0.5

/**
 * Without a texture it is a plain square of `color`. `suma` adds its light to what lies behind,
 * which suits fire; blood passes false, since dark red added to a picture would hardly show.
 */
export function sprite(
  rec: Recursos,
  textura: string | null,
  color: ColorRepresentation = 0xffffff,
  suma = true,
): Sprite {
  const s = new Sprite(
    new SpriteMaterial({
      map: textura === null ? null : rec.textura(textura),
      color,
      transparent: true,
      depthWrite: false,
      blending: suma ? AdditiveBlending : NormalBlending,
    }),
  )
  s.userData.sinColision = true
  // A sprite's own raycast needs the raycaster's camera; emptied, it lets shots and sight lines
  // pass through.
  s.raycast = () => {}
  return s
}

export function fogonazo(sis: Sistema, rec: Recursos, raiz: Object3D, p: V, tam = 300): void {
  const s = sprite(rec, TEXTURA.fogonazo)
  s.scale.setScalar(tam * MJ)
  s.material.rotation = random() * 6.28
  efecto(sis, raiz, s, 2, null, { p })
}

export function chispa(sis: Sistema, rec: Recursos, raiz: Object3D, p: V, tam = 200): void {
  const s = sprite(rec, TEXTURA.chispa, CHISPA.color)
  s.scale.setScalar(tam * MJ)
  const apagar = (t: number) => {
    // Of 4 steps, `t` = 1 leaves 0.75 and `t` = 4 leaves nothing.
    s.material.opacity = 1 - t / CHISPA.dur
  }
  efecto(sis, raiz, s, CHISPA.dur, apagar, { p, mundo: true })
}

export function sangre(sis: Sistema, rec: Recursos, raiz: Object3D, p: V, cuantas = 4): void {
  for (let i = 0; i < cuantas; i++) {
    const s = sprite(rec, TEXTURA.gota, GOTA.color, false)
    s.scale.setScalar(GOTA.tam * MJ)
    // Made anew for each drop, because its closure goes on changing it.
    const v = V3(medio() * GOTA.lado, random() * GOTA.alto, medio() * GOTA.lado)
    efecto(
      sis,
      raiz,
      s,
      GOTA.dur,
      (t, e) => {
        if (e.p) aVisor(mover(e.p, v), s.position)
        // Lowered after the move, so the first step uses the full launch speed: 20 gives 20, 16,
        // 12, 8, 4, 0, then negative.
        v.y -= GOTA.cae
        s.material.opacity = 1 - t / GOTA.dur
      },
      { p, mundo: true },
    )
  }
}

export function explosion(sis: Sistema, rec: Recursos, raiz: Object3D, p: V): void {
  for (let i = 0; i < BOLA.cuantas; i++) {
    const s = sprite(rec, TEXTURA.fuego, BOLA.color)
    // The balls last 20, 22, 24, 26 and 28 steps, so the blast thins out instead of vanishing at
    // once.
    const dur = BOLA.dur + BOLA.mas * i
    const lejos = V3(medio() * BOLA.lejos, random() * BOLA.lejos, medio() * BOLA.lejos)
    s.scale.setScalar(BOLA.tam * MJ)
    const crecer = (t: number) => {
      // Grows from 400 by 40 a step: the first ball ends at 1200, the last at 1520.
      s.scale.setScalar((BOLA.tam + BOLA.crece * t) * MJ)
      s.material.opacity = Math.max(0, 1 - t / dur)
    }
    efecto(sis, raiz, s, dur, crecer, { p: sumar(p, lejos), mundo: true })
  }
}
