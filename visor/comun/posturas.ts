// The player's stances, standing, crouched and prone, in numbers.

/** Height of the control point above his feet, by which the data places him; mm. */
export const ALT_ORVEK = [1100, 496, 136] as const
