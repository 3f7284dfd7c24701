import './SyncMark.css';
import type { TransactionStatusInfo } from '../../../common/lists/transactionStatus';
import { Icon } from '../../kit/icons/Icon';

type Status = Exclude<TransactionStatusInfo['status'], 'none'>;

const SIGNS: Readonly<Record<Status, string>> = {
  draft: 'edit',
  cached: 'pending',
  'cached-new': 'pending',
  processing: 'in-progress',
  sending: 'in-progress',
  notsync: 'in-progress',
  success: 'success',
  error: 'error',
};

export interface SyncMarkProps {
  status: TransactionStatusInfo['status'];
  text: string;
  /** Makes the mark of an error a button. */
  onErrorClick?: () => void;
}

/** Says where a record is on its way to the server, by a sign and a word. A record without news shows nothing. */
export function SyncMark({ status, text, onErrorClick }: SyncMarkProps) {
  if (status === 'none') return null;
  const className = `sync ${status}`;
  const sign = <Icon source={`#icon-${SIGNS[status]}`} />;
  return status === 'error' && onErrorClick ? (
    <button type="button" className={className} onClick={() => onErrorClick()}>
      {sign}
      {text}
    </button>
  ) : (
    <p className={className}>
      {sign}
      {text}
    </p>
  );
}
