// Goods that come in many deliveries, and an office that refuses a receipt at times.
import { other } from 'tavrin-server/data/keys';
import { requestStatus } from 'tavrin-server/writes/BackOffice';
import type { Day } from './Day';
import { answerAll, goHome, goTo } from './hands';
import type { KindOfDay } from './liveThrough';
import { PLENTY } from './officeWork';

const REASON = 'Once more';
const ORDERS = [
  ['PurchaseOrderLine', 'Purchase 7001 | 10', other(921)],
  ['DistributionOrderLine', 'Transfer 8001 | 10', other(931)],
] as const;

async function refreshGoods({ page }: Day): Promise<void> {
  await goTo(page, 'Receiving');
  await page.press('More');
  await page.press('Refresh');
  await answerAll(page);
  await goHome(page);
}

/** Days on which goods of one order come, with the law that each piece is booked once. */
export const receivingDays = ORDERS.map(([table, row, key]): Omit<KindOfDay, 'faults'> => {
  /** Receives some more, and enters what the form asks for: also what has not left yet, or was refused. */
  async function receive(day: Day): Promise<void> {
    const { page, dice } = day;
    await goTo(page, 'Receiving');
    await page.press(row);
    await page.idle();
    await page.press('Edit');
    await page.idle();
    // The last receipt may leave, or be refused, at any time: what stands there is what counts.
    const linger = async () => void (dice.chance(0.3) && (await day.pass(1)));
    await linger();
    const field = page.named('input', 'Received now') as HTMLInputElement;
    const said = page.text();
    const [, entered] = /([\d.]+) is entered already/.exec(said) ?? [];
    const before = Number(entered ?? (said.includes(REASON) ? field.value : 0));
    const value = 1 + dice.below(3);
    await page.type(field, String(before + value));
    await linger();
    await page.press('Save');
    day.begins({ what: `${value} more than ${before}`, value, timesAtOffice: () => 1 }).keep();
    await answerAll(page);
  }
  /** More goods may come before the technician hears of the refusal. */
  async function receiveInVain(day: Day): Promise<void> {
    const failure = { kind: 'backOfficeFailed', text: REASON } as const;
    day.server.failures.order({ record: key, failure });
    await receive(day);
    await goHome(day.page);
    if (day.dice.chance(0.5)) return;
    const { network } = day;
    day.walkOn();
    day.device.setConnection('wifi');
    await day.pass(8);
    await refreshGoods(day);
    day.network = network;
  }
  return {
    // What was asked for in the very moment in which a receipt arrives would pass for newer than that.
    hasDelays: true,
    steps: [
      [4, receive],
      [1, refreshGoods],
      [1, receiveInVain],
    ],
    // Whoever writes on a line hides from the server that the same receipt comes once more.
    others: ({ server: { store }, device }) =>
      void store.table(table).save({ PrimaryKey: key, UpdateDATE: device.now }),
    prepare: ({ store }) =>
      void store.table(table).save({ PrimaryKey: key, Qty: PLENTY, RemainingQty: PLENTY, ReceivedQty: 0 }),
    async law(day) {
      const { store, failures } = day.server;
      failures.clear();
      const isRefused = { Key: key, RequestStatus: requestStatus.failed };
      while (store.table('ORREXRequestTable').where(isRefused).length) {
        await refreshGoods(day);
        await receive(day);
        await day.pass(5);
        await goHome(day.page);
      }
      const entered = day.deeds.reduce((sum, { value }) => sum + Number(value), 0);
      const booked = Number(store.table(table).get(key)?.ReceivedQty);
      return entered === booked ? undefined : `${entered} pieces were received, and ${booked} are booked`;
    },
  };
});
