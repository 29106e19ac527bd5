// Builds the rules of a stage and gives them what they ask of the page.

import { BoxGeometry, Group, Mesh, MeshBasicMaterial, type Object3D, Vector3 } from 'three'
import { cargarAnims } from '../../anim'
import { HUESO } from '../../comun/huesos'
import { registrar } from '../../comun/registro'
import { vibraActiva, vibrar, vibrarCuadros } from '../../controles'
import { ducto } from '../../ducto'
import { decir } from '../../idioma'
import { Juego } from '../../juego'
import { aviso, callarAviso, LETRA, veloDaño } from '../avisos'
import { dificultad } from '../dificultad'
import { cam, mundo, rig } from '../escena_base'
import { E, postura } from '../estado'
import { ganchos } from '../ganchos'
import { terceraPersona } from '../jugador/vistas'
import { type Carga, ganchosCarga } from '../nivel/cargador'
import { ponerComponente } from '../orden'

const p = new Vector3()

/** True when a point in the world lies in the picture. */
export function enPantalla(v: Vector3): boolean {
  p.copy(v).project(cam)
  return p.z < 1 && Math.abs(p.x) <= 1 && Math.abs(p.y) <= 1
}

const formaBala = new BoxGeometry(0.015, 0.015, 0.3)
const colorBala = new MeshBasicMaterial({ color: 0xffd080 })

/** Bullets in the air. Those that have landed are used again. */
const enVuelo = new Group()
enVuelo.userData.sinColision = true
const balas: Object3D[] = []

function otraBala(): Object3D {
  const m = new Mesh(formaBala, colorBala)
  m.userData.sinColision = true
  balas.push(m)
  return m
}

/** A short bright streak for a bullet; whoever shot it takes it out of the world. */
export function balaVisual(o: Vector3, d: Vector3): Object3D {
  const m = balas.find(b => !b.parent) ?? otraBala()
  m.position.copy(o)
  m.lookAt(p.copy(o).add(d))
  if (!enVuelo.parent) mundo.add(enVuelo)
  enVuelo.add(m)
  return m
}

const NOMBRE_MODO = { 0: 'normal', 1: 'alerta', 2: 'evasión', fin: 'fin de la evasión' } as const

/** Others that want to know of the guards' mode: music, script, session. */
export const alModo: ((modo: 0 | 1 | 2 | 'fin') => void)[] = []

/** What shows on the screen that the player was hit. */
export const alDañar: (() => void)[] = [veloDaño]

/** The heading in which the player's body looks. */
export const rumboOrvek = () => (E.vista === 'primera' ? E.yaw : E.rumbo)

ponerComponente('juego', {
  async construir({ nivel, actores, vigente }: Carga): Promise<void> {
    const anims = await vigente(cargarAnims('enemy').catch(() => null))
    const ojo = new Vector3()
    const juego = new Juego({
      mundo,
      rig,
      cam,
      guardias: E.guardias,
      hz: E.hz,
      items: E.items,
      anims,
      comandante: actores.find(a => a.tipo === 'COMMANDER')?.opts ?? {},
      pisoExtra: (x, z, y) => E.din?.pisoExtra?.(x, z, y) ?? null,
      enPantalla,
      postura,
      yawOrvek: rumboOrvek,
      dificultad,
      balaVisual,
      // A pad is told the pattern, all else only its length.
      vibrar: n => void vibrarCuadros(n, { mando: false }),
      vibrarMando: m2 => vibrar({ m2 }, { xr: false, celular: false }),
      vibraActiva,
      enDucto: () => ducto.activo,
      cabeza: v => (E.cuerpo?.obj.getObjectByName(HUESO.cabeza) ?? cam).getWorldPosition(v),
      primeraPersona: () => !terceraPersona(),
      vuelo: () => E.vuelo,
      // Long ones stay until they are read.
      aviso: (es, en = es) => aviso(decir({ en, es }), Math.max(1800, es.length * LETRA)),
      daño: () => {
        for (const fn of alDañar) fn()
      },
      gameOver: () => {
        registrar('juego', 'Orvek muere')
        ganchos.gameOver?.()
      },
      pared: () => E.pared !== null,
      ojo: () => cam.getWorldPosition(ojo),
      cuerpo: () => E.cuerpo?.obj ?? null,
      inventario: E.inventario,
      cortarSonido: c => ganchos.codigoSonido?.(c),
      alModo: m => {
        registrar('juego', `guardias: ${NOMBRE_MODO[m]}`)
        for (const fn of alModo) fn(m)
      },
    })
    // What it told him of the hold ends with the neck.
    const apretar = juego.apretar.bind(juego)
    juego.apretar = () => {
      const tenia = juego.agarrado !== null
      apretar()
      if (tenia && !juego.agarrado) callarAviso()
    }
    const sigilo = document.getElementById('modo-sigilo')
    juego.activo = !(sigilo instanceof HTMLInputElement) || sigilo.checked
    // Those that come later are handed over when they are made.
    const yaEstan = ganchosCarga.filtrar(nivel.id, actores).filter(a => !(a.t && a.t > 0))
    juego.actoresJuego(yaEstan, { proc: (id, args) => ganchos.correrProc?.(id, args) })
    E.juego = juego
  },
  soltar(): void {
    E.juego?.destruir()
    E.juego = null
  },
})
