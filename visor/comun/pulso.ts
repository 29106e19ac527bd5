// One pulse in the hand. The platform's types don't tell of the motors in a headset's controllers.

/** `fuerza` 0..1. Whoever asks goes on, whether or not there is such a motor. */
export function pulsar(motor: unknown, fuerza: number, ms: number): void {
  if (motor === null || typeof motor !== 'object' || !('pulse' in motor)) return
  try {
    if (typeof motor.pulse === 'function') Promise.resolve(motor.pulse(fuerza, ms)).catch(() => {})
  } catch {
    // Felt or not, it was only a pulse.
  }
}
