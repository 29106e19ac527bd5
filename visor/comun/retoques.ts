// What is changed for the time of a picture alone: walls turned to the camera, people taken out of the lens.
// Whoever draws the same picture once more makes the same changes.

/** Makes the change, and answers how it is undone. */
export type Retoque = () => () => void

/** Those that hold while something is drawn. */
export const retoques = new Set<Retoque>()
