import { waitsForNetworkText } from '../../../common/device/noConnectionText';
import { getTransactionStatusInfo, isUnderWay } from '../../../common/lists/transactionStatus';
import type { FilterLayoutResponse, FilterRow } from '../../../common/records/lists';
import { text } from '../../kit/text';
import { useIsServerUsable } from '../../kit/useIsOnline';
import { SyncMark } from './SyncMark';

export interface RowSyncMarkProps {
  layout: FilterLayoutResponse;
  row: FilterRow | undefined;
  isEdited?: boolean;
  /** Opens the row, where a refused change can be corrected. */
  onOpen?: () => void;
  /** Tells more of the row's error than its mark says, or that again for a row that does not open. */
  displayErrorMsg?: (text: string) => void;
}

/** What has become of the last change of a list's row. */
export function RowSyncMark({ layout, row, isEdited, onOpen, displayErrorMsg }: RowSyncMarkProps) {
  const isServerUsable = useIsServerUsable();
  if (!isServerUsable && row?.CacheStatus === 'QM_SYNC_IN_PROGRESS')
    return <SyncMark status="cached" text={waitsForNetworkText(row.IsToBeHandedIn)} />;
  const { status, updateStatusMessage: shown, submessage } = getTransactionStatusInfo(layout, row);
  // Rows stand still during an edit, and the change may have arrived since.
  if (isEdited && isUnderWay(status)) return null;
  // The server has it. What the office makes of it can't be learnt now, so this is no sign of success.
  if (!isServerUsable && (status === 'processing' || status === 'sending'))
    return <SyncMark status={status} text={text('TransactionStatus_Successful', 'Successful')} />;
  const isGeneral =
    shown === text('MessageBox_ErrorEncountered', 'Encountered an error. Please try again later.');
  const more = isGeneral && submessage;
  const tell = displayErrorMsg && (() => displayErrorMsg(more || shown));
  return <SyncMark status={status} text={shown} onErrorClick={(!more && onOpen) || tell} />;
}
