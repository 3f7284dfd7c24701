import { fileURLToPath } from 'node:url';
import { compileFunction } from 'node:vm';
import { build, type Rolldown } from 'vite';

/**
 * Bundles a module with all that it imports, and gives a function that loads them anew at each call. That takes a
 * fiftieth of the time of `vi.resetModules`, which counts where the app is started thousands of times.
 */
export async function bundled<Exports>(entry: URL): Promise<() => Exports> {
  const [{ output }] = (await build({
    configFile: false,
    logLevel: 'error',
    build: {
      write: false,
      minify: false,
      lib: { entry: fileURLToPath(entry), formats: ['iife'], name: 'loaded' },
    },
  })) as [Rolldown.RolldownOutput];
  return compileFunction(`${output[0].code}\nreturn loaded;`) as () => Exports;
}
