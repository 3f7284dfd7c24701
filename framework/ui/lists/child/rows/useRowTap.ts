import { useEffect, useRef } from 'react';
import { RowLinks, StatusType } from '../../../../common/constants';
import { getValueFromFilterRow } from '../../../../common/lists/rowValues';
import { getTransactionStatusInfo } from '../../../../common/lists/transactionStatus';
import type { FilterLayoutResponse, FilterRow } from '../../../../common/records/lists';
import type { ColumnName } from '../../../../common/records/tables';
import { ParseUtils } from '../../../../common/utils/ParseUtils';
import { FilterListService } from '../../../../services/FilterListService';
import { ToastActionCreator } from '../../../kit/notices/ToastActionCreator';
import { text } from '../../../kit/text';
import type { ChildRowProps } from '../../rowTypes';
import { childListParams } from '../childListParams';

const NEVER_OPENS = -1;

const stillBooked = (): string =>
  text('MessageBox_StillBeingBooked', 'The office is still booking this. It can be opened in a moment.');

/** The server has taken the line, but the system behind it may not have given it a number and a status yet. */
const mayLackNumber = (layout: FilterLayoutResponse, row: FilterRow): boolean =>
  (layout.RowLink === RowLinks.material || layout.RowLink === RowLinks.expense) &&
  getTransactionStatusInfo(layout, row).status === 'notsync';

/** Whether the row is a mere status of the status log, which opens nothing. A safety check there shows its answers. */
const isMereStatus = (layout: FilterLayoutResponse, row: FilterRow): boolean =>
  layout.RowLink === RowLinks.safetyCheckEventLog &&
  Number(getValueFromFilterRow(layout, row, 'ServiceAssignmentTime.Status')) !== StatusType.SafetyCheck;

/** Reads the list again to see whether the line can be opened by now. False when that cannot be learnt. */
async function hasGotNumber(
  { FilterGroupID }: FilterLayoutResponse,
  { PrimaryKey }: FilterRow,
): Promise<boolean> {
  const list = await FilterListService.getFilterLayoutAndContent(FilterGroupID, childListParams()).catch(
    () => null,
  );
  if (!list?.Content) return false;
  const fresh = list.Content.FilterRow?.find((row) => row.PrimaryKey === PrimaryKey);
  const numberOf = (column: ColumnName) =>
    ParseUtils.parseInt(getValueFromFilterRow(list.Layout, fresh, column));
  return (
    !fresh || (numberOf('ServiceLine.LineStatus') !== 0 && numberOf('ServiceLine.ServiceLineNumber') > 0)
  );
}

/** Gives what a tap on the row does: it opens the row's record. Undefined for a row that does not open. */
export function useRowTap({ layout, row, onListItemClick }: ChildRowProps): (() => void) | undefined {
  // Only the last tap counts, and none once the row is gone or may no longer be opened.
  const taps = useRef(0);
  const { filterRow } = row;
  const opens =
    Boolean(onListItemClick) && Number(layout.RowAction) !== NEVER_OPENS && !isMereStatus(layout, filterRow);
  useEffect(() => (opens ? () => void taps.current++ : undefined), [opens]);
  if (!opens) return undefined;

  const open = (): void => onListItemClick?.(layout, filterRow);
  if (!mayLackNumber(layout, filterRow)) return open;
  return () => {
    const tap = ++taps.current;
    void hasGotNumber(layout, filterRow).then((has) => {
      if (tap !== taps.current) return;
      if (has) open();
      else ToastActionCreator.displayToast(stillBooked());
    });
  };
}
