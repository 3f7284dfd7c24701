import { account } from './keys';
import { machines } from './machines';
import { jonas, mara } from './people';
import drawn from './pictures.json';

/** Small JPEG pictures in base64, by the record that they show. */
export const pictures: ReadonlyMap<string, string> = new Map([
  [mara, drawn.mara],
  [jonas, drawn.jonas],
  [account(1), drawn.dairy],
  [account(2), drawn.harbour],
  [account(3), drawn.school],
  [machines.pump, drawn.pump],
  [machines.crane, drawn.crane],
  [machines.boiler, drawn.boiler],
]);
