// The side menu's group of controls.
import { config, mandoConectado, NOMBRE_TIPO, tipoMando, vibraActiva } from '../controles'
import { NO_ESTANDAR } from './dibujo'
import { alternarVibra } from './opciones'
import type { PantallaControles } from './pantalla'

function escribir(id: string, texto: string): void {
  const el = document.getElementById(id)
  if (el && el.textContent !== texto) el.textContent = texto
}

export function rotularPanel(): void {
  if (typeof document === 'undefined') return
  const g = mandoConectado()
  const familia = NOMBRE_TIPO[tipoMando()]
  escribir('ctl-vibra', `Vibración: ${vibraActiva() ? 'sí' : 'no'}`)
  escribir('g-ctl-k', g ? familia.toUpperCase() : '')
  escribir(
    'ctl-info',
    g
      ? `Joystick ${familia}${config.tipo === 'auto' ? '' : ' (forzado)'}: ${g.id}` +
          `${g.vibrationActuator ? '' : ' (sin vibración)'}${g.mapping === 'standard' ? '' : NO_ESTANDAR}`
      : 'Sin joystick: conectalo y apretá un botón. Configuración de fábrica = la de la consola.',
  )
}

export function conectarPanel(p: PantallaControles): void {
  const alTocar = (id: string, fn: () => void) => document.getElementById(id)?.addEventListener('click', fn)
  alTocar('ctl-config', () => p.abrir())
  alTocar('ctl-vibra', alternarVibra)
  alTocar('ctl-probar', () => p.probar())
  // The title's options change the vibration without telling.
  document.getElementById('g-controles')?.addEventListener('toggle', rotularPanel)
  rotularPanel()
}
