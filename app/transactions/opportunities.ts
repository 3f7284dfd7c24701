// An opportunity belongs to a customer and to no job: its row is named after both.
import { TransactionQueueStatus } from 'tavrin-common/common/constants';
import type { TransactionRow } from 'tavrin-common/common/records/transactions';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { BaseDataDbService } from 'tavrin-common/services/basedata/BaseDataDbService';

const opportunityOf = ({ DataMap }: TransactionRow): EntityRecord | undefined => DataMap?.Opportunity;

async function customerNameOf({ AccountID }: EntityRecord): Promise<unknown> {
  const [customer] = await BaseDataDbService.fetchTableByColumnFromDb('Account', 'PrimaryKey', [
    String(AccountID ?? ''),
  ]);
  return customer?.Name1;
}

/** Whether the row is a draft of an opportunity. One that is no draft is on its way as soon as it is saved. */
export const isDraftOfCustomer = (row: TransactionRow): boolean =>
  opportunityOf(row) !== undefined && row.RequestStatus === TransactionQueueStatus.queued.description;

export const nameOpportunities = (rows: readonly TransactionRow[]): Promise<TransactionRow[]> =>
  Promise.all(
    rows.map(async (row) => {
      const opportunity = opportunityOf(row);
      if (!opportunity) return row;
      const customer = await customerNameOf(opportunity).catch(() => undefined); // the base data may still be loading
      const names = [customer, opportunity.Description];
      return { ...row, Assignment: names.filter(Boolean).join(': ') };
    }),
  );
