import type { IncomingMessage, ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import { type Connect, type Plugin, runnerImport } from 'vite';
// Relative, because Node loads what this file imports by package name, and it cannot load TypeScript.
import { SERVER_PATHS } from '../server/paths.ts';

const entry = new URL('../server/server.ts', import.meta.url).pathname;

async function answer(
  req: IncomingMessage,
  res: ServerResponse,
  server: Promise<typeof import('../server/server.ts')>,
) {
  const hasBody = req.method !== 'GET' && req.method !== 'HEAD';
  const request = new Request(`http://${req.headers.host ?? 'localhost'}${req.url ?? '/'}`, {
    method: req.method,
    headers: Object.entries(req.headers).map(([name, value]) => [name, String(value)]),
    ...(hasBody && { body: Readable.toWeb(req), duplex: 'half' }),
  } as RequestInit);
  demo ??= (await server).createServer();
  const reply = await demo.fetch(request);
  res.writeHead(reply.status, Object.fromEntries(reply.headers));
  res.end(Buffer.from(await reply.arrayBuffer()));
}
let demo: { fetch(request: Request): Response | Promise<Response> } | undefined;

/** The demo servers on the app's own origin, in development and before the built app. */
export function demoServer(): Plugin {
  const use = (middlewares: Connect.Server): void => {
    const server = runnerImport<typeof import('../server/server.ts')>(entry, { configFile: false }).then(
      (r) => r.module,
    );
    middlewares.use((req, res, next) => {
      if (SERVER_PATHS.test(req.url ?? '')) answer(req, res, server).catch(next);
      else next();
    });
  };
  return {
    name: 'demo-server',
    configureServer: (vite) => use(vite.middlewares),
    configurePreviewServer: (vite) => use(vite.middlewares),
  };
}
