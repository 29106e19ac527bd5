// Bones that others look for. Everybody's body has them under these names.

export const HUESO = { cadera: 'hueso_0', torso: 'hueso_1', mano: 'hueso_4', cabeza: 'hueso_6' } as const
