// What becomes of the game while scenes run over it: each entry puts one thing away and answers how it comes back.
import type { Object3D } from 'three'
import { CODIGO } from '../../comun/codigos_sonido'
import { sombraU } from '../../cuerpo'
import { aguaVR } from '../enlaces/agua'
import { limpiarPantalla } from '../enlaces/guion_vivo'
import { mundo, rig } from '../escena_base'
import { E } from '../estado'
import { ganchos } from '../ganchos'
import { menuAbierto } from '../modos'
import { prestarLuz } from '../nivel/materiales'
import { ajustarTamaño, RES } from '../resolucion'
import type { Apartar } from './corredor'

const marca: Apartar = () => {
  E.enDemo = true
  return () => {
    E.enDemo = false
    // The next frame isn't as long as the chain was.
    E.reloj.delta()
  }
}

/** Scenes are drawn in the baked light. */
const luz: Apartar = () => prestarLuz(true)

/** Scenes have the display's full resolution, whatever the game can afford. */
const resolucion: Apartar = () => {
  RES.plena = true
  ajustarTamaño()
  return () => {
    RES.plena = false
    ajustarTamaño()
  }
}

const musica: Apartar = () => {
  ganchos.codigoSonido?.(CODIGO.calla)
  return () => ganchos.codigoSonido?.(CODIGO.sigue)
}

/** The menu is closed rather than hidden: hidden it would still hold the game. */
const menu: Apartar = () => {
  const panel = document.getElementById('panel')
  const abierto = menuAbierto()
  panel?.classList.add('oculto')
  return () => {
    if (abierto) panel?.classList.remove('oculto')
  }
}

/** What lies over the picture and stands still while no game runs. */
const CAPAS = '#hud, #mostrar, #tactil, #pausa, #pista, #telop, .vocast-aviso'

const capas: Apartar = () => {
  const antes = [...document.querySelectorAll<HTMLElement>(CAPAS)].map(e => ({ e, hidden: e.hidden }))
  for (const { e } of antes) e.hidden = true
  return () => {
    for (const { e, hidden } of antes) e.hidden = hidden
  }
}

/** Scenes bring their own people: those of the stage would stand among them like statues. */
const gente: Apartar = () => {
  const todos: (Object3D | undefined)[] = [E.cuerpo?.obj, ...E.guardias.map(g => g.o)]
  for (const o of mundo.children) if (o.userData.muñeco || o.userData.personaje) todos.push(o)
  const vistos = new Set(todos.filter(o => o?.visible))
  for (const o of vistos) if (o) o.visible = false
  const sombras = sombraU.uSombraN.value
  sombraU.uSombraN.value = 0
  return () => {
    // What follows the scene may have sent some of them away already.
    for (const g of E.guardias) if (g.borrado || g.faseout) vistos.delete(g.o)
    for (const o of vistos) if (o) o.visible = true
    sombraU.uSombraN.value = sombras
  }
}

/** The headset's cinema moves the rig to the scene's camera. */
const jugador: Apartar = () => {
  const { visible, position, rotation } = rig
  const lugar = position.clone()
  const giro = rotation.y
  rig.visible = false
  return () => {
    rig.visible = visible
    position.copy(lugar)
    rotation.set(0, giro, 0)
    rig.userData.cineInfo = null
  }
}

/** The scene's camera may be dry. The next frame of the game sees to it again. */
const agua: Apartar = () => {
  aguaVR.poner?.(null)
  return () => {}
}

/** Scenes do their own fades; a curtain left by an exit would cover them. */
const telon: Apartar = () => {
  const e = document.getElementById('fundido')
  if (!e) return () => {}
  const { opacity, transition } = e.style
  e.style.transition = 'none'
  e.style.opacity = '0'
  return () => {
    // On the way to another stage it stays shut.
    e.style.opacity = E.cambiando ? opacity : '0'
    e.getBoundingClientRect()
    e.style.transition = transition
  }
}

/** Fades and bars of the stage's script have no place elsewhere. */
const efectos: Apartar = pasos => {
  if (pasos.some(p => p.st !== undefined && p.st !== E.nivel?.id)) limpiarPantalla()
  return () => {}
}

export const JUEGO_APARTE: readonly Apartar[] = [
  marca,
  luz,
  resolucion,
  musica,
  menu,
  capas,
  gente,
  jugador,
  agua,
  telon,
  efectos,
]
