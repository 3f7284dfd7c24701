import type { Script } from 'node:vm';
import { TransactionStatus } from 'tavrin-common/common/constants';
import { assignment } from 'tavrin-server/data/keys';
import type { Failure } from 'tavrin-server/failures/Failures';
import { Day } from './Day';
import { cardOf, goHome, goTo } from './hands';

export const REASON = 'Not like that';

/** A day on which the servers refuse what a test names, and the ways of the transaction manager to what they refused. */
export async function beginRefusable(app: Script, switches: Partial<Parameters<typeof Day.begin>[2]> = {}) {
  const features = {
    AllowTechEditCacheInTransactionManager: true,
    UpdateCustomerOrderNumberForDispatchedWO: true,
    ...switches.features,
  };
  const day = await Day.begin(1, app, { screen: 'tablet', ...switches, features });
  const { page, server } = day;
  const table = (name: Parameters<typeof server.store.table>[0]) => server.store.table(name);
  const tapRow = (...words: readonly string[]) =>
    page.tap(`row "${words.join()}"`, () =>
      page
        .all('tbody tr .row-link')
        .find((link) => words.every((word) => page.text(link.closest('tr') ?? link).includes(word))),
    );
  /** Opens what was never sent, in the list that the number on the job's card leads to. */
  async function openUnsent(name: string, job: number): Promise<void> {
    await goHome(page);
    await page.tap(
      'number of unsent changes',
      () => page.all('.cached-transactions', cardOf(page, assignment(job)))[0],
    );
    await tapRow(name);
    await page.idle();
  }
  return {
    ...{ day, page, server, table, tapRow, openUnsent },
    /** Lets the back office refuse the next change that is sent to this address. */
    refuseNext: (on: string) =>
      server.failures.order({ on, failure: { kind: 'backOfficeFailed', text: REASON } }),
    /** Lets the server itself refuse what is sent to this address. */
    refuse(on: string, times: 1 | 'always' = 'always'): void {
      const failure: Failure = { kind: 'error', status: 400, text: REASON };
      server.failures.order({ on, times, failure });
    },
    /** The requests that still stand as refused, but for those that the demo begins with. */
    refused: () =>
      table('ORREXRequestTable')
        .where({ RequestStatus: Number(TransactionStatus.failed.id), ResponseErrorMessage: REASON })
        .map(({ PrimaryKey }) => PrimaryKey),
    async openRequest(name: string): Promise<void> {
      await goHome(page);
      await goTo(page, 'Sent to the office');
      await tapRow(name, 'Refused');
      await page.idle();
    },
    /** Deletes what was refused and never sent. The question says why it was. */
    async giveUp(name: string, job: number): Promise<void> {
      await openUnsent(name, job);
      await page.see(REASON);
      await page.press('Give it up');
      await page.see('What is new in it is gone then');
      await page.press('Confirm');
      await page.idle();
    },
  };
}
