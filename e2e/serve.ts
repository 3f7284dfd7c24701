/*
 * Serves the built app while the tests run and hands them its address through Vitest's provide.
 * The function it returns closes the server again.
 */
import { preview } from 'vite';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  interface ProvidedContext {
    address: string;
  }
}

/** The built app and the demo servers on one origin. */
export default async function serve(project: TestProject): Promise<() => Promise<void>> {
  // Port 0 lets the system choose a free port, so the address is known only once the server runs.
  const server = await preview({
    configFile: new URL('../app/vite.config.ts', import.meta.url).pathname,
    preview: { port: 0 },
    logLevel: 'error',
  });
  const address = server.resolvedUrls?.local[0];
  if (!address) throw new Error('The built app is not served');
  project.provide('address', address);
  return () => server.close();
}
