import { createServer, type DemoServer } from './server';
import { switchesOfEnvironment } from './switches/readSwitches';

/** The demo servers as the variables of the environment order them; README.md lists the variables. */
export const serverOfEnvironment = (variables: Readonly<Record<string, string | undefined>>): DemoServer =>
  createServer({
    forTests: variables.VITEST !== undefined || variables.DEMO_CONTROL === '1',
    password: variables.DEMO_PASSWORD,
    switches: switchesOfEnvironment(variables),
  });
