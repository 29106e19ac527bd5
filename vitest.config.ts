import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'logica',
          include: ['{visor,app,paquete,muestra,taller}/**/*.test.ts'],
          environment: 'node',
          // A busy machine builds a stage and renders a song slowly.
          testTimeout: 180_000,
          hookTimeout: 180_000,
        },
      },
      {
        test: {
          name: 'navegador',
          include: ['pruebas/**/*.test.ts'],
          environment: 'node',
          globalSetup: 'pruebas/preparar.ts',
          // Two cores draw and play slowly; whatever is waited for in a page has a limit of its own below this.
          testTimeout: 300_000,
          hookTimeout: 300_000,
          // A busy machine draws a frame or two in a second.
          expect: { poll: { timeout: 90_000 } },
          maxWorkers: '75%',
          // After the quick ones.
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
})
