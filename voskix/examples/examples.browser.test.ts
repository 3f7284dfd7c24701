// Every control is checked by its example. One alone: `vitest run --project 'browser*' examples.browser -t '^Drag$'`.
import { expect, test } from 'vitest';
import { catalogue } from './catalogue';
import { faultsOf } from './testing/faultsOf';

for (const [name, load] of catalogue)
  test(name, async () => {
    const faults = await faultsOf(await load());
    if (faults.length) expect.fail(`${name}:\n- ${faults.join('\n- ')}`);
  });
