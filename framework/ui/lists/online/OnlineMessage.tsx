import './OnlineResults.css';
import { noConnectionText } from '../../../common/device/noConnectionText';
import { isNumeric } from '../../../common/utils/ParseUtils';
import { text } from '../../kit/text';
import { useIsOnline, useIsServerUsable } from '../../kit/useIsOnline';
import { NotAsked } from './onlinePages';

export interface OnlineMessageProps {
  isLoading: boolean;
  /** A search has found nothing. */
  isEmpty?: boolean;
  error?: Error;
  /** Says how to go on while the server cannot be reached. Without it only the reason is told. */
  wayWithoutList?: () => string | undefined;
  onRetry: () => void;
}

function textOf({ message }: Error): string {
  if (isNumeric(message)) return text('MessageBox_ErrorEncounteredWithServer', undefined, message);
  return message || 'Server error encountered';
}

/** The line below the results of an online search: why there are none, or no more. */
export function OnlineMessage({ isLoading, isEmpty, error, wayWithoutList, onRetry }: OnlineMessageProps) {
  const isOnline = useIsOnline();
  const hindrance = useIsServerUsable() ? undefined : (wayWithoutList?.() ?? noConnectionText());
  function content() {
    const failure = (said: string) => <p className="online-filter-browse-message-error">{said}</p>;
    // A search waits for its answer long after the server has fallen silent.
    if (hindrance && (isLoading || !isOnline)) return failure(hindrance);
    if (isLoading) return text('MessageBox_Loading');
    if (!error) return isEmpty && text('Label_NoItems');
    return (
      <>
        {!(error instanceof NotAsked) && failure(hindrance ?? textOf(error))}
        <button type="button" className="btn-secondary" onClick={() => onRetry()}>
          {text('Button_Reload', 'Reload')}
        </button>
      </>
    );
  }
  return (
    <div className="online-filter-browse-message" role="status">
      {content()}
    </div>
  );
}
