import { fileURLToPath } from 'node:url';
import { compileFunction } from 'node:vm';
import { build, type Rolldown } from 'vite';

/**
 * Bundles a module with all that it imports into a script that sets `loaded` to its exports. `instead` names the modules
 * that others stand in for, each by the end of its path.
 */
export async function bundle(entry: URL, instead: Readonly<Record<string, URL>> = {}): Promise<string> {
  const alias = Object.entries(instead).map(([end, module]) => ({
    find: new RegExp(`^.*/${end}$`),
    replacement: fileURLToPath(module),
  }));
  const [{ output }] = (await build({
    configFile: false,
    logLevel: 'error',
    resolve: { alias },
    oxc: { jsx: { runtime: 'automatic', development: false } },
    define: { 'process.env.NODE_ENV': '"production"' },
    build: {
      write: false,
      minify: false,
      lib: { entry: fileURLToPath(entry), formats: ['iife'], name: 'loaded' },
    },
  })) as [Rolldown.RolldownOutput];
  return output[0].code;
}

/**
 * Bundles a module, and gives a function that loads it anew at each call. That takes a fiftieth of the time of
 * `vi.resetModules`, which counts where the app is started thousands of times.
 */
export async function bundled<Exports>(entry: URL): Promise<() => Exports> {
  return compileFunction(`${await bundle(entry)}\nreturn loaded;`) as () => Exports;
}
