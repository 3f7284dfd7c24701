import { getTransactionStatusInfo } from '../../../common/lists/transactionStatus';
import type { FilterLayoutResponse, FilterRow } from '../../../common/records/lists';
import { text } from '../../kit/text';
import { SyncMark } from './SyncMark';

export interface RowSyncMarkProps {
  layout: FilterLayoutResponse;
  row: FilterRow | undefined;
  /** Shows the text of the row's error when its mark is tapped. */
  displayErrorMsg?: (text: string) => void;
}

/** What has become of the last change of a list's row. */
export function RowSyncMark({ layout, row, displayErrorMsg }: RowSyncMarkProps) {
  const { status, updateStatusMessage: shown, submessage } = getTransactionStatusInfo(layout, row);
  const isGeneral =
    shown === text('MessageBox_ErrorEncountered', 'Encountered an error. Please try again later.');
  const tell = displayErrorMsg && (() => displayErrorMsg((isGeneral && submessage) || shown));
  return <SyncMark status={status} text={shown} onErrorClick={tell} />;
}
