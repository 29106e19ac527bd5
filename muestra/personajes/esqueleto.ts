// The skeleton that all people of the game share. In the rest pose the arms hang, no bone is turned, the
// face looks along +Z and the right side lies at −X. Metres.

export type V3 = [x: number, y: number, z: number]

export interface Hueso {
  padre: number
  /** Rest position relative to the parent. */
  p: V3
}

/** Position in this list is the bone's number. */
export const HUESOS: readonly Hueso[] = [
  { padre: -1, p: [0, 0.98, 0] }, // 0 hip
  { padre: 0, p: [0, 0.09, 0] }, // 1 torso
  { padre: 1, p: [-0.185, 0.36, -0.01] }, // 2 right upper arm
  { padre: 2, p: [0, -0.27, 0] }, // 3 right forearm
  { padre: 3, p: [0, -0.25, 0] }, // 4 right hand
  { padre: 1, p: [0, 0.42, -0.01] }, // 5 neck
  { padre: 5, p: [0, 0.08, 0.015] }, // 6 head
  { padre: 1, p: [0.185, 0.36, -0.01] }, // 7 left upper arm
  { padre: 7, p: [0, -0.27, 0] }, // 8 left forearm
  { padre: 8, p: [0, -0.25, 0] }, // 9 left hand
  { padre: 0, p: [-0.09, -0.05, 0] }, // 10 right thigh
  { padre: 10, p: [0, -0.43, 0] }, // 11 right shin
  { padre: 11, p: [0, -0.42, 0] }, // 12 right foot
  { padre: 0, p: [0.09, -0.05, 0] }, // 13 left thigh
  { padre: 13, p: [0, -0.43, 0] }, // 14 left shin
  { padre: 14, p: [0, -0.42, 0] }, // 15 left foot
]

/** Rest positions in the model's own frame. */
export const reposoDe = (huesos: readonly Hueso[]): readonly V3[] =>
  huesos.reduce<V3[]>((lista, { padre, p }) => {
    const o = padre < 0 ? [0, 0, 0] : lista[padre]
    lista.push([o[0] + p[0], o[1] + p[1], o[2] + p[2]])
    return lista
  }, [])
export const REPOSO = reposoDe(HUESOS)

export const ALTO_CADERA = HUESOS[0].p[1]
/** Height of the ankle over the sole. */
export const TOBILLO = REPOSO[12][1]
export const BRAZO = [0.27, 0.25] as const
export const PIERNA = [0.43, 0.42] as const
