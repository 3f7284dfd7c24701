import type { Seed } from '../store/Store';
import type { StoredRecord } from '../store/Table';
import { assignments } from './assignments';
import { codes } from './codes';
import { customers } from './customers';
import { descriptions } from './descriptions';
import { documents } from './documents';
import { dialogs } from './forms';
import { expectedGoods } from './goods';
import { machineRecords } from './machines';
import { people } from './people';
import { products } from './products';
import { reports } from './reports';
import { requests } from './requests';
import { countedFrom, type Tables } from './rows';
import { serviceRecords } from './services';
import { texts } from './texts';

/** The demo scenario: what the servers know when they start. */
export const seed: Seed = (now) => {
  const at = countedFrom(now);
  const ago = (minutes: number): number => now - minutes * 60_000;
  const parts: readonly Tables[] = [
    { StringTable: texts, Dialog: dialogs(at(-30)) },
    people,
    customers,
    products,
    codes,
    serviceRecords,
    descriptions,
    expectedGoods,
    machineRecords(at),
    assignments(at),
    reports(at, ago),
    requests(at, ago),
    documents(at),
  ];
  const all = new Map<string, readonly StoredRecord[]>();
  for (const part of parts)
    for (const [table, records] of Object.entries(part))
      all.set(table, [...(all.get(table) ?? []), ...records]);
  return Object.fromEntries(all);
};
