import { Script } from 'node:vm';
import { bundle } from 'tavrin-common/core/testing/bundled';

const at = (path: string): URL => new URL(path, import.meta.url);

/** Bundles the app, to be run anew in each page. */
export async function loadApp(): Promise<Script> {
  const code = await bundle(at('app.tsx'), { browserEnvironment: at('deviceEnvironment.ts') });
  return new Script(`${code}\nglobalThis.loaded = loaded;`);
}
