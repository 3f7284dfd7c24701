import type { IncomingMessage, ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import { type Connect, type Plugin, runnerImport } from 'vite';
// Relative, because Node loads what this file imports by package name, and it cannot load TypeScript.
import { SERVER_PATHS } from '../server/paths.ts';
import type { DemoServer } from '../server/server.ts';

const entry = new URL('../server/server.ts', import.meta.url).pathname;
/** Under the test runner, browser tests may order failures and changes by the back office. */
const forTests = process.env.VITEST !== undefined;

/** What tests may do is for this machine alone. */
const isForbidden = ({ url, socket }: IncomingMessage): boolean =>
  /^\/(_test|developersts)\b/.test(url ?? '') && !/^(::1|(::ffff:)?127\.)/.test(socket.remoteAddress ?? '');

let demo: Promise<DemoServer> | undefined;
async function start(): Promise<DemoServer> {
  const { module } = await runnerImport<typeof import('../server/server.ts')>(entry, { configFile: false });
  return module.createServer({ forTests, password: process.env.DEMO_PASSWORD });
}

function requestOf(req: IncomingMessage, signal: AbortSignal): Request {
  const hasBody = req.method !== 'GET' && req.method !== 'HEAD';
  return new Request(`http://${req.headers.host ?? 'localhost'}${req.url ?? '/'}`, {
    method: req.method,
    headers: Object.entries(req.headers).map(([name, value]) => [name, String(value)]),
    signal,
    ...(hasBody && { body: Readable.toWeb(req), duplex: 'half' }),
  } as RequestInit);
}

async function answer(req: IncomingMessage, res: ServerResponse): Promise<void> {
  const gone = new AbortController();
  res.on('close', () => gone.abort());
  demo ??= start().catch((error: unknown) => {
    demo = undefined; // the next request tries again
    throw error;
  });
  const { fetch } = await demo;
  let reply: Response;
  try {
    reply = await fetch(requestOf(req, gone.signal));
  } catch {
    // Unreachable, as a test has ordered, or nobody listens any more. A connection that is merely closed would make
    // browsers send the request once more by themselves; this is no HTTP, so they give up.
    req.socket.end('-');
    return;
  }
  res.writeHead(reply.status, reply.statusText, Object.fromEntries(reply.headers));
  res.end(Buffer.from(await reply.arrayBuffer()));
}

/** The demo servers on the app's own origin, in development and before the built app. */
export function demoServer(): Plugin {
  const use = (middlewares: Connect.Server): void => {
    middlewares.use((req, res, next) => {
      if (isForbidden(req)) res.writeHead(403).end();
      else if (!SERVER_PATHS.test(req.url ?? '')) next();
      else
        answer(req, res).catch((error: unknown) => {
          console.error(error);
          res.writeHead(500).end();
        });
    });
  };
  return {
    name: 'demo-server',
    configureServer: (vite) => use(vite.middlewares),
    configurePreviewServer: (vite) => use(vite.middlewares),
  };
}
