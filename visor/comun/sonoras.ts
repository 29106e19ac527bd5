// The options in which a kind of actor names effects: whoever checks a stage learns them from the kind itself.

type Cuales = (v: readonly number[]) => readonly number[]

/** By the option's letter: which of its values are effects. */
export type Sonoras = Readonly<Record<string, Cuales>>

/** Every value. */
export const todas: Cuales = v => v
/** The last one of every `n`. */
export const cada =
  (n: number): Cuales =>
  v =>
    v.filter((_, i) => i % n === n - 1)

/** What a class of actors may say of its sounds. */
export interface Sonora {
  readonly sonoras?: Sonoras
}
