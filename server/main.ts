import { easySettings } from './data/settings';
import { planAnewMeanwhile } from './planAnew';
import { createServer, type DemoServer } from './server';
import { switchesOfEnvironment } from './switches/readSwitches';

/** The demo servers as the variables of the environment order them; README.md lists the variables. */
export function serverOfEnvironment(variables: Readonly<Record<string, string | undefined>>): DemoServer {
  const forTests = variables.VITEST !== undefined || variables.DEMO_CONTROL === '1';
  const { settings, ...switches } = switchesOfEnvironment(variables);
  const server = createServer({
    forTests,
    password: variables.DEMO_PASSWORD,
    switches: { ...switches, settings: { ...(!variables.VITEST && easySettings), ...settings } },
  });
  return forTests ? server : planAnewMeanwhile(server);
}
