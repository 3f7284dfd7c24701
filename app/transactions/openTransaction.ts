import type { TransactionRow } from 'tavrin-common/common/records/transactions';
import { FilterSelectedItemLocalStorage } from 'tavrin-common/common/storage/FilterSelectedItemLocalStorage';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { FilterListStore } from 'tavrin-common/stores/FilterListStore';
import { goToDetail } from '../base/navigation/goToDetail';
import { isKind, routeFor } from './rowActions';

/** The form of a customer's order number is the job's own, whose lists need the parameters of its row in the agenda. */
function agendaRowOf({ Key }: TransactionRow) {
  const layout = FilterListStore.getCalendarFilterLayout();
  const row = FilterListStore.getCalendarFilterData()?.find(({ PrimaryKey }) =>
    StringUtils.equalsIgnoreCase(PrimaryKey, Key),
  );
  return layout && row ? { layout, row } : undefined;
}

/** Opens the form in which a transaction is corrected. It shows why the server has refused it, and of which job it is. */
export function openTransaction(row: TransactionRow): void {
  DetailStore.clearAll();
  FilterSelectedItemLocalStorage.clearAll();
  goToDetail(routeFor(row), 'list', isKind(row, 'UpdateMCO') ? agendaRowOf(row) : undefined);
  const { Assignment, ResponseErrorMessage: refusal } = row;
  const job = !isKind(row, 'AddWorkOrder', 'AddWorkRequest') && Assignment; // the form of a new order tells all of it
  DetailStore.setResponseMessage(refusal && [job, refusal].filter(Boolean).join(': '));
}
