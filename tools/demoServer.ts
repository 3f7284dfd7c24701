import type { IncomingMessage, ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import { fileURLToPath } from 'node:url';
import { type Connect, type Plugin, runnerImport } from 'vite';
// Relative, because Node loads what this file imports by package name, and it cannot load TypeScript.
import { SERVER_PATHS } from '../server/paths.ts';
import type { DemoServer } from '../server/server.ts';

const entry = fileURLToPath(new URL('../server/main.ts', import.meta.url));

/** What tests may do is for this machine alone. */
const isForbidden = ({ url, socket }: IncomingMessage): boolean =>
  /^\/(_test|developersts)\b/.test(url ?? '') && !/^(::1|(::ffff:)?127\.)/.test(socket.remoteAddress ?? '');

async function start(): Promise<DemoServer> {
  const { module } = await runnerImport<typeof import('../server/main.ts')>(entry, { configFile: false });
  return module.serverOfEnvironment(process.env);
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

async function answer({ fetch }: DemoServer, req: IncomingMessage, res: ServerResponse): Promise<void> {
  const gone = new AbortController();
  res.on('close', () => gone.abort());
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

/** The demo servers on the app's own origin, in development and before the built app. Each server has its own data. */
export function demoServer(): Plugin {
  const use = async (middlewares: Connect.Server): Promise<void> => {
    const demo = await start();
    middlewares.use((req, res, next) => {
      if (isForbidden(req)) res.writeHead(403).end();
      else if (!SERVER_PATHS.test(req.url ?? '')) next();
      else
        answer(demo, req, res).catch((error: unknown) => {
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
