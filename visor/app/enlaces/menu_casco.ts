// What the headset's menu offers. It opens with START wherever no panel takes that button.
import type { EntradaMenu, VRPaneles } from '../../vr_paneles'
import { R } from '../escena_base'
import { ganchos } from '../ganchos'

/** The rows in their order, made anew at every opening; null leaves one out. */
const ENTRADAS: readonly (() => EntradaMenu | null)[] = [
  () => ({ texto: 'CONTINUAR', en: 'CONTINUE' }),
  () => ({ texto: 'VOLVER AL TITULO', en: 'BACK TO THE TITLE', accion: () => ganchos.irAlTitulo?.() }),
  () => ({ texto: 'SALIR DE VR', en: 'LEAVE VR', accion: () => R.xr.getSession()?.end() }),
]

/** Of the menu among the panels. */
const PRIO = 75

export function conectarMenuCasco(paneles: VRPaneles): void {
  paneles.menu({
    entradas: () => ENTRADAS.map(e => e()),
    se: id => ganchos.seEn?.(id),
    // Somebody may have raised it above the title.
    alCerrar() {
      if (paneles.menuCasco) paneles.menuCasco.prio = PRIO
    },
  })
}
