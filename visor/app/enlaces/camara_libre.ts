// Photo mode on the page: its keys, its buttons, and looking round by mouse and finger.
import type { TipoFoto } from '../../camara_libre'
import { enVR, R } from '../escena_base'
import { E } from '../estado'
import { fotoModoCamara } from '../foto/disparo'
import { alternarModoCamara, dibujarModoCamara, libre, salirModoCamara } from '../foto/modo'
import { cambiarBrilloFoto, cambiarSuaveFoto } from '../foto/opciones'
import { ganchos } from '../ganchos'
import { TOMAN } from '../orden'
import { registrarEnPagina } from '../registro_pagina'

/** Rad a pixel. */
const ARRASTRE = { mouse: 0.004, dedo: 0.006 } as const
/** From here on it was a drag, not a click. */
const QUIETO = 4 // px
/** What a drag doesn't begin on. */
const AJENOS = 'button, #joy, #panel'

/** A shot is a kind, and `8k` for the large one. */
const tomar = (que: string) => {
  const tipo: TipoFoto = que.startsWith('360') ? '360' : 'plana'
  void fotoModoCamara(tipo, que.endsWith('8k'))
}

const BOTONES: Record<string, () => void> = {
  salir: salirModoCamara,
  brillo: cambiarBrilloFoto,
  suave: cambiarSuaveFoto,
}

const TECLAS: Record<string, (grande: boolean) => void> = {
  KeyF: grande => void fotoModoCamara('plana', grande),
  KeyP: grande => void fotoModoCamara('360', grande),
  KeyB: cambiarBrilloFoto,
  KeyT: cambiarSuaveFoto,
}

/** Drags turn the camera; the page below hears of none. */
function conectarArrastre(): void {
  let arrastre: { id: number; x: number; y: number; largo: number } | null = null
  let movida = false
  const oir = (
    tipo: 'pointerdown' | 'pointermove' | 'pointerup' | 'pointercancel',
    f: (e: PointerEvent) => void,
  ) => addEventListener(tipo, e => libre.activa && f(e), { capture: true })

  oir('pointerdown', e => {
    const ajeno = e.target instanceof Element && e.target.closest(AJENOS)
    if (ajeno || arrastre || document.pointerLockElement) return
    e.stopPropagation()
    movida = false
    arrastre = { id: e.pointerId, x: e.clientX, y: e.clientY, largo: 0 }
  })
  oir('pointermove', e => {
    if (arrastre?.id !== e.pointerId) return
    const k = e.pointerType === 'mouse' ? ARRASTRE.mouse : ARRASTRE.dedo
    const [dx, dy] = [e.clientX - arrastre.x, e.clientY - arrastre.y]
    arrastre.x = e.clientX
    arrastre.y = e.clientY
    arrastre.largo += Math.abs(dx) + Math.abs(dy)
    libre.mirar(dx * k, dy * k)
  })
  const soltar = (e: PointerEvent) => {
    if (arrastre?.id !== e.pointerId) return
    movida = arrastre.largo > QUIETO
    arrastre = null
  }
  oir('pointerup', soltar)
  oir('pointercancel', soltar)
  // A click on the picture captures the mouse; the end of a drag isn't meant so.
  addEventListener(
    'click',
    e => {
      if (libre.activa && movida && e.target === R.domElement) e.stopPropagation()
      movida = false
    },
    { capture: true },
  )
  addEventListener(
    'wheel',
    e => {
      if (!libre.activa) return
      e.preventDefault()
      e.stopPropagation()
      libre.zoom(Math.sign(e.deltaY))
    },
    { capture: true, passive: false },
  )
}

export function conectarCamaraLibre(): void {
  E.camLibre = libre
  registrarEnPagina('camLibre', () => libre)
  ganchos.modoCamara = alternarModoCamara
  ganchos.teclaFoto = (codigo, grande) => TECLAS[codigo]?.(grande)
  TOMAN.camaraLibre = dtReal => {
    if (!libre.activa) return false
    dibujarModoCamara(dtReal)
    return true
  }
  R.xr.addEventListener('sessionstart', salirModoCamara)

  for (const b of document.querySelectorAll<HTMLElement>('#cam-botones button'))
    b.addEventListener('pointerdown', e => {
      e.preventDefault()
      e.stopPropagation()
      const que = b.dataset.c ?? ''
      if (BOTONES[que]) BOTONES[que]()
      else tomar(que)
    })
  document.getElementById('btn-cam')?.addEventListener('click', alternarModoCamara)
  const delMenu = document.getElementById('esc-camara')
  if (delMenu) {
    delMenu.hidden = false
    delMenu.addEventListener('click', () => !enVR() && alternarModoCamara())
  }
  conectarArrastre()
}
