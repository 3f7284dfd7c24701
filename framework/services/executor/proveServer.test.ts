/*
 * A kept change is sent while reads fail around it, and the server's events are recorded. Failures
 * at one address must not make the server count as silent; failures everywhere must, until it
 * answers again. In both cases the change has to arrive without another send.
 */
import { expect, test } from 'vitest';
import { startWork, withServiceLine } from '../testing/work';

const MINUTE_MS = 60_000;
const LOST = { kind: 'unreachable' } as const;
const failing = (status: number) => ({ kind: 'error', status, text: 'Later' }) as const;

test.each([
  ['fails at some requests', 'GetStatusList', [failing(500)], []],
  ['is overloaded by some requests', 'GetStatusList', [failing(503)], []],
  ['is down behind its proxy', '', [failing(503)], ['SERVER_SILENT', 'SERVER_ANSWERS']],
  ['starts later than its proxy', '', [LOST, failing(502)], ['SERVER_SILENT', 'SERVER_ANSWERS']],
] as const)(
  'a server that %s: is it called unreachable, and do changes leave by themselves?',
  async (...row) => {
    const [, on, failures, told] = row;
    const { device, server, zelk, arrived, keep, send } = await withServiceLine(await startWork());
    const heard: string[] = [];
    for (const name of ['SERVER_SILENT', 'SERVER_ANSWERS'])
      zelk.eventEmitter.on(name, () => heard.push(name));
    await keep();
    // The failures follow one another: in the last row the server is first unreachable, then
    // answers 502, and has to count as silent in both phases.
    for (const failure of failures) {
      server.failures.clear();
      server.failures.order({ on, times: 'always', failure });
      await send();
      // Some of them fail just when the server has answered the question whether it is there.
      for (let reads = 0; reads < 200; reads++) {
        void zelk
          .read({ urlResource: `/ServiceAssignment/GetStatusList?Read=${reads}` })
          .catch(() => undefined);
        // Lets pending promise callbacks run between reads, so that the 200 reads are spread over
        // the work instead of starting in one go.
        await null;
      }
      await device.advance(5 * MINUTE_MS);
      expect(zelk.isServerUsable()).toBe(!told.length);
    }
    server.failures.clear();
    await device.advance(2 * MINUTE_MS);
    expect([arrived(), heard]).toEqual([2, told]);
  },
);
