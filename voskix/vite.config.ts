import { defineConfig } from 'vite';

// `vite voskix` serves the example page, `vite build voskix` makes the file that a page loads by itself.
export default defineConfig({
  root: import.meta.dirname,
  build: { lib: { entry: 'index.ts', name: 'Vosk', formats: ['iife'], fileName: () => 'voskix.min.js' } },
});
