export const CAMINO = {
  caravana: 'CAM_CARAVANA',
  pasos: 'CAM_PASOS',
  /** Heaps of sacks at the tailgate, from west to east. */
  montones: ['cam_monton0', 'cam_monton1', 'cam_monton2'],
} as const
