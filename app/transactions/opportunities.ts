// An opportunity belongs to a customer and to no job: its row is named after both.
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
