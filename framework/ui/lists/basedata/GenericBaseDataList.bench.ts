/*
 * Measures in a browser whether the base data list stays quick and small when it has many rows.
 * Two databases, with 100 and with 100,000 customers and machines, are filled once; the first test
 * opens the list on each of them and compares the time until row 0 is laid out. The second scrolls
 * through one long list and counts the elements on the page. Both rely on the tables that
 * beforeAll leaves behind, and on openDevice, which switches the environment to one of the two
 * databases.
 */
import 'voskix/css/index.css';
import { startSqlWorker } from 'platform/sql/browser';
import { SqlDatabase } from 'platform/sql/database';
import { createElement } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { beforeAll, expect, test } from 'vitest';
import { compare } from '../../../../tools/compare';
import type { GenericBaseDataType } from '../../../common/constants';
import { database, openCoreDatabase } from '../../../core/database/database';
import { setEnvironment } from '../../../core/environment';
import { createListIndexes } from '../../../services/basedata/createListIndexes';
import { NavigationStore } from '../../../stores/NavigationStore';
import { useModel } from '../../kit/follow';
import { BaseDataRows } from './BaseDataRows';
import { GenericBaseDataList } from './GenericBaseDataList';

const [FEW, MANY, SCROLLED] = [100, 100_000, 5_000];
const call = startSqlWorker();

/**
 * The count goes into the database name, so the two sizes keep apart as list100- and list100000-,
 * and a later call with the same count names the same data again.
 */
async function openDevice(count: number): Promise<void> {
  setEnvironment({ openDatabase: (name) => SqlDatabase.open(call, `list${count}-${name}`) });
  await openCoreDatabase();
}

/** Loads so many customers and machines in an order that is not the list's, and indexes them as a download does. */
async function fill(count: number): Promise<void> {
  // 7,919 shares no factor with 100 or 100,000, so each number below the count comes out once, but
  // jumbled: with 100, the n of 1, 2 and 3 give 19, 38 and 57. A count that is a multiple of 7,919
  // would repeat numbers.
  const mixed = (n: number): number => (n * 7_919) % count;
  const products = Math.ceil(count / 50);
  // The column list also makes the placeholders: 'Name1, City' would become '?, ?', behind the one
  // for the key. So the columns must be bare names, and row must give one value for each, in the
  // same order.
  const table = (name: string, columns: string, length: number, row: (n: number) => (string | number)[]) => [
    { sql: `DROP TABLE IF EXISTS NewBasedata_${name}` },
    { sql: `CREATE TABLE NewBasedata_${name}(PrimaryKey PRIMARY KEY, ${columns})` },
    {
      sql: `INSERT INTO NewBasedata_${name} VALUES(?, ${columns.replace(/\w+/g, '?')})`,
      lists: Array.from({ length }, (_, n) => [`${name}-${n}`, ...row(n)]),
    },
  ];
  await openDevice(count);
  await database().batch([
    ...table('Account', 'Name1, AccountNumber, City, ZipCode', count, (n) => [
      `Customer ${mixed(n)}`,
      `C-${n}`,
      'Oslo',
      '0150',
    ]),
    ...table('Product', 'ProductNo', products, (n) => [`PUMP-${mixed(n)}`]),
    ...table('Equipment', 'ProductID, SerialNumber, ModelDescription, City, Status', count, (n) => [
      `Product-${n % products}`,
      `SN${mixed(n)}`,
      'Feed pump',
      'Oslo',
      20,
    ]),
  ]);
  await createListIndexes();
}

const Screen = ({ type }: { type: GenericBaseDataType }) =>
  createElement(GenericBaseDataList, { model: useModel(() => new BaseDataRows(type)) });

/** Opens the list in a phone's screen, and resolves when its first rows are laid out. */
async function open(type: GenericBaseDataType) {
  NavigationStore.setSelectedStartMenu({
    '@attributes': { type: 'basedata', name: '', description: type } as never,
    filter: { '@attributes': { id: '', maintableid: '', maintablename: '' } },
    dir: { '@attributes': { path: '' } },
  });
  const host = document.body.appendChild(document.createElement('div'));
  host.style.cssText = 'width: 390px; height: 780px';
  const root = createRoot(host);
  // The clock starts once the host is in place. flushSync has React draw at once instead of in a
  // later task, so the time runs from the first drawing to the laid out row.
  const start = performance.now();
  flushSync(() => root.render(createElement(Screen, { type })));
  await shown(host, 0);
  const ms = performance.now() - start;
  const close = (): void => {
    root.unmount();
    host.remove();
  };
  return { host, ms, close };
}

/**
 * Resolves when the row with that index is on the page and has a height. The observer reports only
 * added and removed nodes, so the call of look at the end is needed for a row that is already
 * there. It must come after the observer is made, since look disconnects it.
 */
function shown(host: HTMLElement, index: number): Promise<void> {
  return new Promise((resolve) => {
    const look = (): void => {
      if (!host.querySelector<HTMLElement>(`.filter-item[data-index="${index}"]`)?.offsetHeight) return;
      observer.disconnect();
      resolve();
    };
    const observer = new MutationObserver(look);
    observer.observe(host, { childList: true, subtree: true });
    look();
  });
}

// One after the other, because openDevice sets the one environment that both fillings use.
beforeAll(async () => {
  await fill(FEW);
  await fill(MANY);
}, 240_000);

test.each(['CUSTOMER', 'EQUIPMENT'] as const)('the first rows of %s', async (type) => {
  // Opening the database stays outside the measured time, and the list is closed before the next
  // round so that its rows are not found by mistake.
  const firstRowsAmong = (count: number) => async () => {
    await openDevice(count);
    const { ms, close } = await open(type);
    close();
    return { ms };
  };
  await compare(`first rows of a list of 100,000 (${type})`, {
    beside: 'of 100',
    bare: firstRowsAmong(FEW),
    ours: firstRowsAmong(MANY),
    rounds: 31,
    limit: 1.5,
  });
});

test('the page does not grow while 5,000 rows are scrolled through', async () => {
  await openDevice(MANY);
  const { host, close } = await open('EQUIPMENT');
  const elements: number[] = [];
  const seen = new Set<string | undefined>();
  for (let index = 0; index < SCROLLED; ) {
    const rows = [...host.querySelectorAll<HTMLElement>('.filter-item')];
    for (const { dataset } of rows) seen.add(dataset.row);
    elements.push(host.querySelectorAll('*').length);
    // If rows 0 to 13 are drawn, row 13 is scrolled into view and the loop waits for row 14, so no
    // row is passed over unseen. The placeholder of a page still to come is no .filter-item and
    // does not end the wait.
    index = Number(rows.at(-1)?.dataset.index) + 1;
    rows.at(-1)?.scrollIntoView();
    await shown(host, index);
  }
  close();
  const [early, most] = [Math.max(...elements.slice(0, 20)), Math.max(...elements)];
  console.log(
    `BENCH elements of a list while ${seen.size} rows pass: at most ${most}, among the first 200 ${early}`,
  );
  expect(seen.size).toBeGreaterThanOrEqual(SCROLLED);
  // The peak of the first 20 samples is the measure: if that is 300 elements, no later sample may
  // exceed 360.
  expect(most).toBeLessThanOrEqual(early * 1.2);
});
