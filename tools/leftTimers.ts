// A notice goes by a timer of its own. If its test file has ended by then, the timer would find no document any more, and the
// whole run would fail, though all tests have passed.
import { afterAll } from 'vitest';

const timers = new Set<NodeJS.Timeout>();
globalThis.setTimeout = new Proxy(globalThis.setTimeout, {
  apply(schedule, self, args) {
    const timer = Reflect.apply(schedule, self, args) as NodeJS.Timeout;
    timers.add(timer);
    return timer;
  },
});
afterAll(() => timers.forEach(clearTimeout));
