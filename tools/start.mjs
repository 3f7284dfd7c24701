// Serves the app with its demo servers: the real build, or with `--dev` the sources as they are edited.
import { installPackages, root } from './setup.mjs';

installPackages();
const { build, createServer, preview } = await import('vite');
const isDev = process.argv.includes('--dev');
// Each has its own port: the installed app would answer in place of a development server at its address.
const port = Number(process.env.PORT ?? (isDev ? 5174 : 5173));
const configFile = `${root}app/vite.config.ts`;
// Each port has its own folder, so that several servers can run side by side.
const folder = `${root}node_modules/.vite-${port}`;

async function serveSources() {
  const server = await createServer({ configFile, cacheDir: folder, server: { port, strictPort: true } });
  await server.listen();
}

async function serveBuild() {
  console.log('Building the app ...');
  /** @type {import('vite').InlineConfig} */
  const config = { configFile, logLevel: 'error', build: { outDir: `${folder}/app` } };
  await build(config);
  await preview({ ...config, preview: { port, strictPort: true } });
}

try {
  await (isDev ? serveSources() : serveBuild());
} catch (error) {
  const reason = error instanceof Error ? error.message : String(error);
  const wayOn = reason.includes('already in use')
    ? `. Start it on another: PORT=${port + 10} npm run ${isDev ? 'dev' : 'start'}`
    : '';
  console.error(`\nVokaline did not start: ${reason}${wayOn}`);
  process.exit(1);
}

const address = `http://localhost:${port}`;
console.log(`
  Vokaline           ${address}/   (${isDev ? 'follows the sources; does not start offline' : 'can be installed; starts offline'})

  Sign in            leave the tick as it is, press "Sign In", then mlind / ${process.env.DEMO_PASSWORD ? 'as set in DEMO_PASSWORD' : 'demo'}
  Without the tick   the app first needs the server's address, under Connection Settings: ${address}/REST

  The demo's jobs and switches: server/README.md
`);
