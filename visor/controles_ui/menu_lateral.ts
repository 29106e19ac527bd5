// The side menu's group of controls.

import { config, mandoConectado, tipoMando, vibraActiva } from '../controles'
import { conSiNo, decir } from '../idioma'
import { notaMapeo } from './dibujo'
import { alternarVibra, nombreTipo } from './opciones'
import type { PantallaControles } from './pantalla'

/**
 * A page without the element is passed over. Equal text isn't written, which spares the document a
 * needless change.
 */
function escribir(id: string, texto: string): void {
  const el = document.getElementById(id)
  if (el && el.textContent !== texto) el.textContent = texto
}

/**
 * Can be called at any time: it reads pad and settings afresh, and does nothing where there is no
 * document. Without a pad the badge is emptied.
 */
export function rotularPanel(): void {
  if (typeof document === 'undefined') return
  const g = mandoConectado()
  const familia = nombreTipo(tipoMando())
  escribir('ctl-vibra', conSiNo({ en: 'Rumble', es: 'Vibración' }, vibraActiva()))
  escribir('g-ctl-k', g ? familia.toUpperCase() : '')
  escribir(
    'ctl-info',
    g
      ? decir({ en: 'Pad', es: 'Joystick' }) +
          ` ${familia}${config.tipo === 'auto' ? '' : decir({ en: ' (chosen)', es: ' (forzado)' })}: ${g.id}` +
          `${g.vibrationActuator ? '' : decir({ en: ' (no rumble)', es: ' (sin vibración)' })}${notaMapeo(g)}`
      : decir({
          en: 'No pad: plug it in and press a button. It comes set up like the console’s.',
          es: 'Sin joystick: conectalo y apretá un botón. Configuración de fábrica = la de la consola.',
        }),
  )
}

/**
 * Meant for one call, after the menu's elements exist, since missing ones are skipped silently. A
 * second call would add new arrow functions as listeners, and one click would then run p.probar
 * twice.
 */
export function conectarPanel(p: PantallaControles): void {
  const alTocar = (id: string, fn: () => void) => document.getElementById(id)?.addEventListener('click', fn)
  alTocar('ctl-config', () => p.abrir())
  alTocar('ctl-vibra', alternarVibra)
  alTocar('ctl-probar', () => p.probar())
  // The title's options change the vibration without telling.
  document.getElementById('g-controles')?.addEventListener('toggle', rotularPanel)
  // Fills the labels now, before the group is first opened or closed.
  rotularPanel()
}
