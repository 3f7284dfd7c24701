// Browser tests that run one after the other share a pointer. Left where an earlier file had it, it would hover over what opens there.
import { beforeAll } from 'vitest';
import { commands } from 'vitest/browser';

declare module 'vitest/browser' {
  interface BrowserCommands {
    parkPointer(): Promise<void>;
  }
}

beforeAll(() => commands.parkPointer());
