// Photo mode on the page: its place in a frame, its keys and its buttons.
import type { TipoFoto } from '../../camara_libre'
import { R } from '../escena_base'
import { E } from '../estado'
import { conectarArrastre } from '../foto/arrastre'
import { fotoModoCamara } from '../foto/disparo'
import { alternarModoCamara, dibujarModoCamara, libre, salirModoCamara } from '../foto/modo'
import { cambiarBrilloFoto, cambiarSuaveFoto } from '../foto/opciones'
import { ganchos } from '../ganchos'
import { ponerComponente, TOMAN } from '../orden'
import { registrarEnPagina } from '../registro_pagina'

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

export function conectarCamaraLibre(): void {
  E.camLibre = libre
  registrarEnPagina('camLibre', () => libre)
  ganchos.modoCamara = alternarModoCamara
  ganchos.teclaFoto = (codigo, grande) => TECLAS[codigo]?.(grande)
  TOMAN.foto = dibujarModoCamara
  ponerComponente('foto', { soltar: salirModoCamara })
  R.xr.addEventListener('sessionstart', salirModoCamara)
  // After the page's own listener, before those of the stage: no other key of the game acts.
  addEventListener('keydown', e => libre.activa && e.stopImmediatePropagation())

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
    delMenu.addEventListener('click', alternarModoCamara)
  }
  conectarArrastre()
}
