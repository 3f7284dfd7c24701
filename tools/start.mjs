import { installPackages, root } from './setup.mjs';

installPackages();
const port = Number(process.env.PORT ?? 5173);
const { createServer } = await import('vite');
const vite = await createServer({
  configFile: `${root}app/vite.config.ts`,
  // A cache of its own for each port, so that several can run side by side.
  cacheDir: `${root}node_modules/.vite-${port}`,
  server: { port, strictPort: true },
});
await vite.listen();
const address = `http://localhost:${port}`;
console.log(`
  Vokaline           ${address}/

  Single sign-on     works at once
  Name and password  mlind / ${process.env.DEMO_PASSWORD ? 'as set in DEMO_PASSWORD' : 'demo'}
  at the server      ${address}/REST   (to be entered under Connection Settings)
`);
