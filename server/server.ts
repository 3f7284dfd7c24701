import { Hono } from 'hono';

/** The demo servers: plain requests in, plain answers out. */
export function createServer(): { fetch(request: Request): Response | Promise<Response> } {
  const app = new Hono();
  app.get('/REST', (c) => c.body(null, 200)); // also answers HEAD, the reachability test
  app.get('/REST/ping', (c) => c.text('hello'));
  return app;
}
