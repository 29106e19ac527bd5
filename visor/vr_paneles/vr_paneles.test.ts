import { PerspectiveCamera, Vector3 } from 'three'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { ponerRegistrador } from '../comun/registro'
import { CascoFalso, def, lienzosFalsos, pintorFalso } from './maqueta'
import type { DefinicionPanel, Lado, Panel, Velo } from './tipos'
import { type OpcionesPaneles, VRPaneles } from './vr_paneles'

let casco: CascoFalso
let vr: VRPaneles
let trazos: ReturnType<typeof lienzosFalsos>['trazos']
/** What reached whom. */
let oido: string[]

const nuevo = (op: OpcionesPaneles = {}) => {
  const p = new VRPaneles({ xr: casco, ...op })
  return p.on('boton', (n, abajo) => oido.push(`juego ${abajo ? '+' : '-'}${n}`))
}
const lienzo = (w = 320, h = 240) => Object.assign(document.createElement('canvas'), { width: w, height: h })
const cuadros = (n = 1, dt = 1 / 60) => {
  for (let i = 0; i < n; i++) vr.update(dt)
}
const vistos = () => vr.mostrados.map(p => p.id).join(' ')
/** A panel that notes all its input. */
const oyente = (id: string, mas: Partial<DefinicionPanel> = {}): DefinicionPanel =>
  def(id, {
    entrada: {
      boton: (n, abajo) => void oido.push(`${id} ${abajo ? '+' : '-'}${n}`),
      apuntar: (x, y) => void oido.push(`${id} ~${Math.round(x)},${Math.round(y)}`),
      tocar: (x, y, l) => void oido.push(`${id} !${Math.round(x)},${Math.round(y)} ${l}`),
      soltar: l => void oido.push(`${id} ^${l}`),
    },
    ...mas,
  })
const apuntar = (lado: Lado, id: string, x: number, y: number) => casco.apuntar(lado, vr.puntoDe(id, x, y))

beforeEach(() => {
  const f = lienzosFalsos()
  trazos = f.trazos
  vi.stubGlobal('document', f.document)
  ponerRegistrador(() => {})
  oido = []
  casco = new CascoFalso()
  vr = nuevo()
  return () => vi.unstubAllGlobals()
})

test('a screen that fails in every frame is named once', () => {
  const dicho: string[] = []
  ponerRegistrador((_, texto) => void dicho.push(texto))
  const visible = () => {
    throw new Error('no letters')
  }
  vr.agregar(def('chat', { visible }))
  cuadros(3)
  expect(dicho).toEqual(['chat: no letters'])
})

describe('who shows', () => {
  const menus = [
    def('partida', { prio: 95, exclusivo: true }),
    def('menu', { prio: 75, exclusivo: true }),
    def('subtitulo', { tipo: 'subtitulo', prio: 54 }),
    def('hud', { tipo: 'hud', prio: 50 }),
  ]
  const casos: [string, DefinicionPanel[], string][] = [
    ['the highest exclusive one hides what is lower', menus, 'partida'],
    ['without one all show', menus.slice(2), 'subtitulo hud'],
    [
      'of two in the middle the first; beside them others of their rank stay',
      [
        def('a', { prio: 5, exclusivo: true }),
        def('b', { prio: 5, exclusivo: true }),
        def('c', { tipo: 'hud', prio: 5 }),
      ],
      'a c',
    ],
    [
      'who hides others does so though he is hidden himself, whatever their priority',
      [
        def('a', { tipo: 'izq', tapa: () => ['b'] }),
        def('b', { tipo: 'der', prio: 9, tapa: () => ['c'] }),
        def('c', { tipo: 'hud', prio: 99 }),
        def('d', { tipo: 'hud' }),
      ],
      'a d',
    ],
    [
      'a screen that fails shows nothing',
      [
        def('a', {
          visible() {
            throw new Error('not loaded')
          },
        }),
        def('b'),
      ],
      'b',
    ],
  ]
  test.each(casos)('%s', (_, defs, esperado) => {
    for (const d of defs) vr.agregar(d)
    cuadros()
    expect(vistos()).toBe(esperado)
  })

  test('during a scene none; it lasts two frames longer than its pictures', () => {
    vr.agregar(def('hud'))
    vr.marcarCine({ saltear() {} })
    cuadros(2)
    expect([vistos(), vr.ocupaMandos]).toEqual(['', true])
    cuadros()
    expect([vistos(), vr.ocupaMandos]).toEqual(['hud', false])
  })

  test('the highest that captures has the buttons', () => {
    vr.agregar(def('a', { tipo: 'izq', captura: () => true }))
    vr.agregar(def('b', { tipo: 'der', prio: 3, captura: () => true }))
    vr.agregar(def('c', { tipo: 'hud', prio: 9 }))
    cuadros()
    expect(vr.captura?.id).toBe('b')
  })
})

describe('where it stands', () => {
  const grados = (p: Panel) => {
    const d = p.pivote.position.clone().sub(vr.cab.pos)
    return (Math.atan2(-d.x, -d.z) * 180) / Math.PI
  }
  const alto = (p: Panel) => {
    const d = p.pivote.position.clone().sub(vr.cab.pos)
    return (Math.asin(d.y / d.length()) * 180) / Math.PI
  }

  test('a pixel covers the same angle at each distance', () => {
    const logico = { w: 320, h: 240 }
    const centro = vr.agregar(def('a', { logico, lienzo }))
    const hud = vr.agregar(def('b', { logico, lienzo, tipo: 'hud' }))
    const cine = vr.agregar(def('c', { logico, lienzo, tipo: 'cine' }))
    cuadros()
    expect([centro, hud, cine].map(p => p.mesh.scale.x)).toEqual([
      expect.closeTo(1.1, 6),
      expect.closeTo(0.84615, 4),
      3.4,
    ])
    expect(vr.puntoDe(centro, 0, 0)?.x).toBeCloseTo(-0.55, 5)
    expect(vr.puntoDe('nobody', 0, 0)).toBeNull()
  })

  test('in the room it waits for a turn of 34°, then comes until it is there, though the head turns back', () => {
    const p = vr.agregar(def('a'))
    cuadros()
    casco.mirar(30)
    cuadros(200)
    expect(grados(p)).toBeCloseTo(0, 3)
    casco.mirar(40)
    cuadros(5)
    casco.mirar(30)
    cuadros(200)
    expect(Math.abs(grados(p) - 30)).toBeLessThan(2)
    expect(alto(p)).toBeCloseTo(-6, 3)
  })

  test('on the body it keeps its direction up to 50°, and looking down doesn’t move it', () => {
    const p = vr.agregar(def('a', { tipo: 'hud' }))
    cuadros()
    casco.mirar(49, -60)
    cuadros(100)
    expect([grados(p), alto(p)]).toEqual([expect.closeTo(0, 3), expect.closeTo(-24, 3)])
    casco.mirar(60)
    cuadros(200)
    expect(Math.abs(grados(p) - 60)).toBeLessThan(3)
  })

  test('a corner that is to stand in a direction moves the panel inwards', () => {
    const logico = { w: 72, h: 48 }
    const p = vr.agregar(def('a', { tipo: 'izq', logico, lienzo, esquina: 'abajo-izq' }))
    cuadros()
    expect(grados(p)).toBeLessThan(27)
    expect(alto(p)).toBeGreaterThan(-28)
  })

  test('a visor looks along, up to the zenith', () => {
    const p = vr.agregar(def('a', { tipo: 'visera' }))
    casco.mirar(20, 90)
    cuadros()
    expect(alto(p)).toBeCloseTo((1.45 * 180) / Math.PI, 3)
  })

  test('it is placed anew after a frame without it, after the headset has found itself, and elsewhere', () => {
    const rig = new PerspectiveCamera()
    const cam = new PerspectiveCamera()
    rig.add(cam)
    vr = nuevo({ camara: cam })
    let si = true
    const p = vr.agregar(def('a', { visible: () => si }))
    casco.ojos.position.set(0, 0, 0)
    cuadros()
    casco.ojos.position.set(0, 1.6, 0)
    casco.mirar(20)
    cuadros()
    expect(grados(p)).toBeCloseTo(20, 3)
    si = false
    cuadros()
    si = true
    casco.mirar(0)
    cuadros()
    expect(grados(p)).toBeCloseTo(0, 3)
    // Another stage: the panel doesn't come flying after him.
    rig.position.x = casco.ojos.position.x = 80
    cuadros()
    expect(p.pivote.position.distanceTo(vr.cab.pos)).toBeCloseTo(1.3, 3)
  })

  test('who runs doesn’t run into it, and a turn on the spot leaves it where it is', () => {
    const rig = new PerspectiveCamera()
    const cam = new PerspectiveCamera()
    rig.add(cam)
    vr = nuevo({ camara: cam })
    const p = vr.agregar(def('a'))
    const { position } = casco.ojos
    rig.position.x = 0.9
    cuadros()
    for (let n = 0; n < 60; n++) {
      rig.position.z = position.z -= 0.08
      cuadros()
    }
    expect(p.pivote.position.distanceTo(position)).toBeCloseTo(1.3, 3)
    const lugar = p.pivote.position.clone()
    rig.rotation.y = Math.PI
    rig.position.x = -0.9
    cuadros()
    expect(p.pivote.position.distanceTo(lugar)).toBeCloseTo(0, 3)
  })
})

describe('pointing', () => {
  test('the ray chooses once it has moved by five pixels; a direction holds its choice', () => {
    vr.agregar(oyente('menu', { captura: () => true, logico: { w: 320, h: 240 }, lienzo }))
    cuadros()
    for (const x of [100, 104, 106]) {
      apuntar('right', 'menu', x, 50)
      cuadros()
    }
    expect(oido).toEqual(['menu ~100,50', 'menu ~106,50'])
    apuntar('right', 'menu', 110, 50)
    casco.palanca('left', 0, 1)
    cuadros()
    apuntar('right', 'menu', 114, 50)
    cuadros()
    expect(oido.slice(2)).toEqual(['menu +abajo'])
  })

  test('a trigger clicks, is felt, and ends where it began', () => {
    vr.agregar(oyente('a', { tipo: 'izq', logico: { w: 72, h: 48 }, lienzo }))
    cuadros()
    apuntar('left', 'a', 10, 20)
    casco.boton('left', 0, true)
    cuadros()
    casco.apuntar('left', null)
    casco.boton('left', 0, false)
    cuadros()
    expect(oido).toEqual(['a !10,20 left', 'a ^left'])
    expect([vr.manoActiva, casco.manos.left.pulsos, casco.manos.right.pulsos]).toEqual(['left', [0.25], []])
  })

  test('a ray goes through where a panel refuses it', () => {
    const cerca = oyente('cerca', { tipo: 'visera', logico: { w: 320, h: 240 }, lienzo })
    vr.agregar({ ...cerca, entrada: { ...cerca.entrada, acepta: x => x > 200 } })
    vr.agregar(oyente('lejos', { tipo: 'cine', logico: { w: 320, h: 240 }, lienzo }))
    cuadros()
    for (const x of [100, 250]) {
      apuntar('right', 'cerca', x, 120)
      cuadros()
      oido.push(vr.estado().golpes.right?.panel ?? 'nothing')
    }
    expect(oido.filter(o => !o.includes('~'))).toEqual(['lejos', 'cerca'])
  })

  test('a trigger beside all panels is the game’s until it is let go', () => {
    vr.mapa = { left: {}, right: { 0: 'cuadrado' } }
    vr.agregar(oyente('a', { logico: { w: 320, h: 240 }, lienzo }))
    cuadros()
    casco.boton('right', 0, true)
    cuadros()
    apuntar('right', 'a', 9, 9)
    cuadros(3)
    casco.boton('right', 0, false)
    cuadros()
    casco.boton('right', 0, true)
    cuadros()
    expect(oido).toEqual(['juego +cuadrado', 'a ~9,9', 'juego -cuadrado', 'a !9,9 right'])
  })

  test('a bare hand pinches', () => {
    const mano = { handedness: 'left', targetRayMode: 'tracked-pointer' }
    casco.lista[0] = mano
    casco.rayo = () => casco.manos.left.rayo
    vr.agregar(oyente('a', { logico: { w: 320, h: 240 }, lienzo }))
    cuadros()
    apuntar('left', 'a', 50, 50)
    casco.pellizcar(mano, true)
    cuadros()
    casco.pellizcar(mano, false)
    cuadros()
    expect(oido.filter(o => !o.includes('~'))).toEqual(['a !50,50 left', 'a ^left'])
  })
})

describe('buttons', () => {
  test('the stick is a direction from 0.6 on, until it is back at 0.35', () => {
    const visto = [0.5, 0.7, 0.36, 0.35, -0.7].map(x => {
      casco.palanca('right', x, 0)
      cuadros()
      return oido.splice(0).join(' ')
    })
    expect(visto).toEqual(['', 'juego +der', '', 'juego -der', 'juego +izq'])
  })

  test('a release goes to whoever had the press', () => {
    let abierto = false
    vr.agregar(oyente('menu', { visible: () => abierto, captura: () => true }))
    vr.agregar(oyente('armas', { tipo: 'der', escucha: ['R2'] }))
    casco.boton('right', 1, true)
    cuadros()
    casco.boton('right', 4, true)
    cuadros()
    abierto = true
    casco.boton('right', 5, true)
    cuadros()
    for (const i of [1, 4]) casco.boton('right', i, false)
    cuadros()
    abierto = false
    casco.boton('right', 5, false)
    cuadros()
    expect(oido).toEqual([
      'armas +R2',
      'juego +circulo',
      'menu +cruz',
      'armas -R2',
      'juego -circulo',
      'menu -cruz',
    ])
  })

  test('START opens the menu where there is one, and the menu hears it come up', () => {
    const pulsar = () => {
      for (const si of [true, false]) {
        casco.boton('left', 3, si)
        cuadros()
      }
    }
    pulsar()
    vr.menu({ entradas: () => [{ texto: 'SEGUIR' }] })
    pulsar()
    expect([oido, vr.menuAbierto]).toEqual([['juego +start', 'juego -start'], true])
  })

  test.each([
    ['right', 0, true],
    ['left', 3, true],
    ['left', 1, false],
  ] as const)('during a scene %s %i skips it: %s', (lado, i, salta) => {
    const saltear = vi.fn()
    vr.marcarCine({ saltear })
    casco.boton(lado, i, true)
    cuadros()
    expect(saltear).toHaveBeenCalledTimes(Number(salta))
    expect(oido).toEqual([])
  })

  test('who takes the headset off lets go of everything, once', () => {
    vr.agregar(oyente('a', { tipo: 'izq', escucha: ['L2'], logico: { w: 72, h: 48 }, lienzo }))
    cuadros()
    apuntar('right', 'a', 30, 30)
    casco.boton('left', 1, true)
    casco.boton('right', 0, true)
    casco.boton('right', 4, true)
    cuadros()
    oido = []
    casco.puesto = false
    cuadros(3)
    expect(oido).toEqual(['a -L2', 'juego -circulo', 'a ^right'])
    expect([vistos(), vr.ocupaMandos, vr.apuntando]).toEqual(['', false, false])
  })

  test('a panel that fails doesn’t take the others’ buttons', () => {
    const mal = () => {
      throw new Error('broken')
    }
    vr.agregar(def('a', { tipo: 'izq', escucha: ['R2'], entrada: { boton: mal } }))
    vr.on('boton', mal).on('boton', n => void oido.push(n))
    for (const i of [1, 4]) casco.boton('right', i, true)
    cuadros()
    expect(oido).toEqual(['juego +circulo', 'circulo'])
  })
})

describe('pictures', () => {
  let dibujadas: ReturnType<typeof pintorFalso>['dibujadas']
  let R: ReturnType<typeof pintorFalso>['R']
  beforeEach(() => {
    const p = pintorFalso()
    R = p.R
    dibujadas = p.dibujadas
    vr = nuevo({ renderer: R, camara: new PerspectiveCamera() })
  })
  const pintar = () => {
    cuadros()
    return vr.dibujar()
  }

  test('a canvas is taken over when it changes, and only then', () => {
    let cv = lienzo()
    let firma = 1
    const p = vr.agregar(def('a', { lienzo: () => cv, firma: () => firma }))
    const video = vr.agregar(def('b', { tipo: 'hud', lienzo: () => cv }))
    const subidas = [() => {}, () => {}, () => (firma = 2), () => (cv = lienzo(64, 64))].map(cambio => {
      cambio()
      pintar()
      return p.subidas
    })
    expect(subidas).toEqual([1, 1, 2, 3])
    expect(video.subidas).toBe(4)
    expect([p.lw, p.lh, p.subida.w]).toEqual([64, 64, 64])
    // It is missing for a moment: the last picture stays.
    cv = lienzo(0, 0)
    pintar()
    expect([p.subidas, p.lw]).toEqual([3, 64])
  })

  test('a part that grows after the panels had their turn is shown at its own size at once', () => {
    let w = 72
    const recorte = () => ({ x: 0, y: 0, w, h: 48, lw: w, lh: 48, e: 1 })
    const p = vr.agregar(def('a', { tipo: 'izq', lienzo, recorte }))
    cuadros()
    const caja = p.mesh.scale.x
    w = 288
    vr.dibujar()
    expect(p.mesh.scale.x / caja).toBeCloseTo(4)
  })

  test.each([
    ['a whole multiple keeps single pixels', 1280, 2, true, [640, 480, false]],
    ['anything between is smoothed', 1000, 2, true, [640, 480, true]],
    ['and so is what isn’t sharp', 1280, 2, false, [640, 480, true]],
  ] as const)('a part of a canvas: %s', (_, w, e, pixel, [sw, sh, suave]) => {
    const corte = { x: 10, y: 20, w, h: (w * 3) / 4, lw: 320, lh: 240, e }
    const p = vr.agregar(def('a', { pixel, lienzo: () => lienzo(1920, 1080), recorte: () => corte }))
    pintar()
    expect(trazos).toEqual([{ suave, partes: [10, 20, w, corte.h, 0, 0, sw, sh] }])
    expect([p.lw, p.lh, p.corte]).toEqual([320, 240, corte])
  })

  test('the world gives way to black and a floor, once', () => {
    let solo = false
    vr.agregar(def('a', { visible: () => solo, solo: true }))
    const limpia = ['vr_fondo', true]
    const encima = ['vr_paneles', false]
    pintar()
    expect(dibujadas.splice(0)).toEqual([encima])
    solo = true
    pintar()
    expect(dibujadas.splice(0)).toEqual([limpia, encima])
    vr.dibujarSolo()
    expect(dibujadas.splice(0)).toEqual([limpia, encima])
    casco.puesto = false
    expect([vr.dibujar(), vr.dibujarSolo(), dibujadas.length]).toEqual([false, false, 0])
  })

  test('a drawing that fails leaves the renderer as it was', () => {
    cuadros()
    R.render = () => {
      throw new Error('context lost')
    }
    expect(() => vr.dibujar()).toThrow('context lost')
    expect(R.autoClear).toBe(true)
  })

  test('what follows the head comes along when the game has moved the player since', () => {
    const rig = new PerspectiveCamera()
    const cam = new PerspectiveCamera()
    rig.add(cam)
    vr = nuevo({ renderer: R, camara: cam })
    const p = vr.agregar(def('a', { tipo: 'visera' }))
    cuadros()
    rig.position.x = casco.ojos.position.x = 0.1
    vr.dibujar()
    expect(p.pivote.position.x).toBeCloseTo(0.1, 5)
  })
})

const ROJO = 0xff0000
test.each<[string, Velo[], number, number, number?]>([
  ['the darker of two black ones', [{ alfa: 0.4 }, { alfa: 0.7, color: '#000' }], 0.7, 0],
  [
    'the first of two equally strong colours',
    [
      { color: ROJO, alfa: 0.5 },
      { color: 'white', alfa: 0.5 },
    ],
    0,
    0.5,
    ROJO,
  ],
  ['nothing that nobody would see', [{ alfa: 0.002 }, { color: ROJO, alfa: Number.NaN }], 0, 0],
])('veils: %s', (_, velos, negro, tinte, color) => {
  vr.velos.push(() => {
    throw new Error('gone')
  })
  for (const v of velos) vr.agregar(def(JSON.stringify(v), { velo: () => v }))
  vr.agregar(def('hidden', { visible: () => false, velo: () => ({ alfa: 1 }) }))
  cuadros()
  const { esferas } = vr
  expect([esferas.negro, esferas.tinte].map(e => (e.visible ? e.material.opacity : 0))).toEqual([
    negro,
    tinte,
  ])
  if (color) expect(esferas.tinte.material.color.getHex()).toBe(color)
  expect(esferas.negro.position).toEqual(new Vector3(0, 1.6, 0))
})

test('a frame brings a quarter of a second at most, and never takes time back', () => {
  const visto = [1, -1, undefined, Number.NaN, 0.1].map(dt => {
    vr.update(dt)
    return vr.dt
  })
  expect(visto).toEqual([0.25, 0, 0, 0, 0.1])
})
