/*
 * Draws one row of the transaction table: its time, order, kind of request, state and, where the
 * table is editable, an upload button. The model judges the row's state, and waitText may replace
 * the status word with the reason why a change is still on the device. Sign, colour and wording
 * follow from these two. Taps go to the model's repairs, which open the row, show its error or
 * upload it.
 */
import { requestWord } from 'tavrin-common/api/transactions/requestWord';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { waitsForNetworkText } from 'tavrin-common/common/device/noConnectionText';
import { reportsItself, runsByItself } from 'tavrin-common/common/entities/standing';
import type { TransactionRow } from 'tavrin-common/common/records/transactions';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';
import { listedJob } from '../base/state/jobStatus';
import { whenSent } from '../status/whenSent';
import { requestText } from './requestText';
import { isEditable, type Table } from './rowState';
import type { TransactionModel } from './TransactionModel';

/** How this screen writes times. */
export const SHORT_DATE_AND_TIME = 6;

/** The sign of each status that is no error, and the class that gives its colour. */
const SIGNS: Readonly<Record<string, readonly [icon: string, className?: string]>> = {
  Created: ['upload'],
  Sent: ['upload'],
  Resent: ['upload'],
  Corrected: ['upload'],
  Pending: ['pending'],
  Completed: ['success', 'success'],
  Cancelled: ['close'],
  Queued: ['pending', 'cached'],
  'In Progress': ['in-progress'],
};
/** Says what keeps a change on the device. */
function waitText(status: string, row: TransactionRow, isServerUsable: boolean): string | undefined {
  // This is asked before the status, so work that reports itself keeps this text whether it is
  // Queued or In Progress.
  if (reportsItself(row.DataMap ?? {})) {
    const atEnd = text('Label_HandedInAtEnd', 'Handed in when the work ends');
    return runsByItself(row.DataMap ?? {})
      ? `${text('Label_TimeIsRunning', 'Time is running')} | ${atEnd}`
      : atEnd;
  }
  if (status === 'Queued') return whenSent(listedJob(row.ServiceAssignmentID).status);
  // With undefined the row shows the word for its status instead.
  if (status !== 'In Progress') return undefined;
  // Another request that must go first is named even when the server can't be used; the network is
  // given as the reason only where there is none.
  if (row.WaitsFor) return text('Label_WaitsForRequest', 'Waits for: {0}', requestWord(row.WaitsFor));
  return isServerUsable ? undefined : waitsForNetworkText();
}

/** What the time of a row is: neither list knows when the work was done. */
export const timeHeading = (table: Table): string =>
  table === 'processed' ? text('Label_SentOn', 'Sent on') : text('Label_CreateDateNoUTC', 'Create Date');

/**
 * The row alone is not enough to draw it: the model adds which table it stands in and the statuses
 * remembered on the device.
 */
export interface TransactionTableRowProps {
  model: TransactionModel;
  row: TransactionRow;
  isServerUsable: boolean;
}

/** One request or unsent change. Where it can be opened, the whole row is the target. */
export function TransactionTableRow({ model, row, isServerUsable }: TransactionTableRowProps) {
  const { repairs } = model;
  // The remembered statuses count here as well as the row's own, so a row can change its look
  // after a resend before the list has been read again.
  const { status, hasError, isClickable, isDisabled, isPending } = model.stateOf(row);
  const waits = waitText(status, row, isServerUsable);
  // An error wins over everything and has no sign here, as its button below carries one. A row
  // that waits borrows the sign of Queued: In Progress without a usable server gives "pending" and
  // "cached", with one and nothing to wait for just "in-progress". A status missing from SIGNS
  // gets neither sign nor class.
  const [icon, statusClass = ''] = hasError ? [undefined, 'error'] : (SIGNS[waits ? 'Queued' : status] ?? []);
  // The button is also locked while any upload runs, because repairs takes one at a time and would
  // ignore the tap.
  const canUpload = isPending && isServerUsable;
  const request = requestText(row);
  // A row gets at most one such button: around the order if it has one, otherwise around the
  // request, so that a row without an order can still be opened.
  const link = (words: string) => (
    <button type="button" className="row-link" onClick={() => repairs.open(row)}>
      {words}
    </button>
  );
  // The error button hands over the row only if it can be opened, since the shown error offers the
  // way to its row.
  return (
    <tr className={`${hasError ? 'has-error' : ''} ${isDisabled ? 'is-disabled' : ''}`.trim() || undefined}>
      <td className="when" data-title={timeHeading(model.table)}>
        {DateUtils.utcDateTimeToLocalDateTime(row.CreateDate, SHORT_DATE_AND_TIME) || ''}
      </td>
      <td className="order">{isClickable && row.Assignment ? link(row.Assignment) : row.Assignment}</td>
      <td className="type">{isClickable && !row.Assignment ? link(request) : request}</td>
      <td className="state">
        <div>
          <span className={`sync ${statusClass}`.trim()}>
            {icon && <Icon source={`#icon-${icon}`} />}
            {waits ?? requestWord(status)}
          </span>
          {hasError && (
            <button
              type="button"
              className="bezel"
              aria-label={text('Label_ShowError', 'Show the error')}
              onClick={() => repairs.showError(row.ResponseErrorMessage ?? '', isClickable ? row : undefined)}
            >
              <Icon source="#icon-error" className="icon-error" />
            </button>
          )}
        </div>
      </td>
      {isEditable(model.table) && (
        <td className="actions">
          <IconButton
            source="#icon-upload"
            className={canUpload ? 'pending' : undefined}
            label={text('Button_Upload', 'Upload')}
            isDisabled={!canUpload || repairs.isUploading}
            onClick={() => void repairs.upload([row])}
          />
        </td>
      )}
    </tr>
  );
}
