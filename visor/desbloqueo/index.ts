// The player's wish to have everything open that else opens by progress.
import { GUARDADA } from '../comun/guardadas'
import { anunciarOpcion } from '../comun/opciones'
import { guardar, leer } from '../comun/preferencias'

export const CLAVE_DESBLOQUEO = 'hw_todo_desbloqueado'

export const todoDesbloqueado = (): boolean => leer(CLAVE_DESBLOQUEO) === '1'

export function ponerTodoDesbloqueado(si: boolean, { avisar = true } = {}): boolean {
  guardar(CLAVE_DESBLOQUEO, si ? '1' : '0')
  // All weapons and items are switched on with it, and off by themselves.
  if (si) GUARDADA.todo.guardar(true)
  if (avisar) anunciarOpcion('desbloqueado', si)
  return si
}
