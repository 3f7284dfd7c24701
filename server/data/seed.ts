/*
 * Builds the records that the tables start with, from fixed parts and from parts computed for a
 * given time and set of switches. `seed` merges them by table name into plain data and touches no
 * store. `followFeatures` works on a store that is already in use and repeats only what depends on
 * the switches, through the same `dialogs` and `featureRecords` that `seed` calls.
 */
import type { Store } from '../store/Store';
import type { StoredRecord } from '../store/Table';
import type { IsOn } from '../switches/Switchboard';
import { assignments } from './assignments';
import { codes } from './codes';
import { customers } from './customers';
import { descriptions } from './descriptions';
import { documents } from './documents';
import { featureRecords } from './featureRecords';
import { dialogs } from './forms';
import { expectedGoods } from './goods';
import { machineRecords } from './machines';
import { people } from './people';
import { plantSite } from './plantSite';
import { products } from './products';
import { reports } from './reports';
import { requests } from './requests';
import { countedFrom, type Tables } from './rows';
import { sales } from './sales';
import { serviceRecords } from './services';
import { smallParts } from './smallParts';
import { texts } from './texts';

/** The demo scenario: what the servers know when they start. */
export function seed(now: number, isOn: IsOn): Tables {
  const at = countedFrom(now);
  // In milliseconds, like `now`: `ago(5)` is `now - 300_000`.
  const ago = (minutes: number): number => now - minutes * 60_000;
  const parts: readonly Tables[] = [
    { StringTable: texts, Dialog: dialogs(at(-30), isOn) },
    people,
    customers,
    products,
    smallParts,
    codes,
    serviceRecords,
    plantSite,
    descriptions,
    expectedGoods,
    machineRecords(at),
    assignments(at, ago),
    reports(at, ago),
    requests(at, ago),
    documents(at),
    sales(at),
    featureRecords(at, isOn),
  ];
  const all = new Map<string, readonly StoredRecord[]>();
  // Several parts may fill the same table, so records are appended, in the order of `parts`.
  // Setting the list outright would drop what an earlier part gave. Equal keys are not merged
  // here.
  for (const part of parts)
    for (const [table, records] of Object.entries(part))
      all.set(table, [...(all.get(table) ?? []), ...records]);
  return Object.fromEntries(all);
}

/** Writes the forms anew for the features that are on, and adds the records that these lack. */
export function followFeatures(store: Store, now: number, isOn: IsOn): void {
  for (const form of dialogs(now, isOn)) store.table('Dialog').save(form);
  // A record whose key the table already has stays as it is, so later changes to it outlive a
  // repeated call. Nothing is removed for a feature that is off.
  for (const [name, records] of Object.entries(featureRecords(countedFrom(now), isOn))) {
    const table = store.table(name);
    for (const record of records) if (!table.get(record.PrimaryKey)) table.save(record);
  }
}
