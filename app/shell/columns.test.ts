// Lists whose columns the office changes while technicians work with them.
import { assignment } from 'tavrin-server/data/keys';
import { agenda } from 'tavrin-server/data/lists/agenda';
import { listsOfAssignment, timeLog } from 'tavrin-server/data/lists/ofAssignment';
import { receiving } from 'tavrin-server/data/lists/receiving';
import { card, type ListColumn, type ListDefinition } from 'tavrin-server/lists/ListDefinition';
import { afterEach, expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { cardOf, goHome, goTo, openTab, refresh } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

const app = await loadApp();

const lists: readonly ListDefinition[] = [agenda, timeLog, receiving, ...Object.values(listsOfAssignment)];
/**
 * The tests exchange the `columns` of definitions that the server shares between them. These
 * arrays are put back by index, so they must keep the order of `lists`.
 */
const asDelivered = lists.map(({ columns }) => columns);
afterEach(() => {
  for (const [index, list] of lists.entries()) Object.assign(list, { columns: asDelivered[index] });
});

// Index 6 leaves the first six columns where they are and pushes the later ones on by one. Both
// changes build a new array, or the delivered one would be altered for the tests that follow.
test.each<[string, (columns: readonly ListColumn[]) => readonly ListColumn[]]>([
  ['puts one in', (columns) => columns.toSpliced(6, 0, card(-1, 'Account.Name2', 'Second name'))],
  ['moves the last one', (columns) => columns.slice(0, -1).toSpliced(6, 0, ...columns.slice(-1))],
])('each value keeps its place when the office %s', async (_, change) => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page } = day;
  await day.pass(5);
  // Collects six texts: the card of job 3, three of its tabs and two lists. Each round starts and
  // ends at home, so it can be repeated as it is.
  const look = async () => {
    const seen = [page.text(cardOf(page, assignment(3)))];
    for (const tab of ['Material', 'Time', 'Meters']) {
      await openTab(page, 3, tab);
      seen.push(page.text(page.all('[role=tabpanel]')[0]));
      await goHome(page);
    }
    for (const entry of ['Time Log', 'Receiving']) {
      await goTo(page, entry);
      seen.push(page.text(page.all('.filter-list')[0]));
    }
    await goHome(page);
    return seen;
  };
  const before = await look();
  for (const list of lists) Object.assign(list, { columns: change(list.columns) });
  await refresh(day);
  // Only job 4 is opened after the change, so rows read under the old columns and under the new
  // ones lie side by side on the device.
  await openTab(page, 4, 'Material');
  await goHome(page);
  // The rows of job 3 are still those of before.
  day.device.setConnection('none');
  // Without a network the look shows what the device has kept; the next one, with the network
  // back, may read everything anew. Both must match the first.
  expect(await look()).toEqual(before);
  day.device.setConnection('wifi');
  expect(await look()).toEqual(before);
});

test('a column that the office puts in shows with the next Refresh of the open list', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet' });
  await goTo(page, 'Time Log');
  const column = card(1, 'ServiceAssignment.Description', 'Work');
  // The list is already open when the column comes in at the very front, which moves every other
  // column by one.
  Object.assign(timeLog, { columns: [column, ...timeLog.columns] });
  await page.press('More');
  await page.press('Refresh');
  await page.see('Boiler B-2 loses pressure');
  // The number of a job still stands whole beside its operation, so the older columns have kept
  // their values.
  expect(page.text()).toContain('0004000104 | 10');
});
