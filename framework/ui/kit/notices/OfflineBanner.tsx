import './OfflineBanner.css';
import { Icon } from '../icons/Icon';
import { text } from '../text';
import { useIsOnline } from '../useIsOnline';

/** Stands once at the top of the page. Screen readers hear it come, since its place is always there. */
export function OfflineBanner() {
  const isOnline = useIsOnline();
  return (
    <div id="offline-banner-wrapper" role="status">
      {!isOnline && (
        <p className="offline-banner">
          <Icon source="#icon-emptyerrorloading" className="icon-alert" />
          {text('MessageBox_OfflineBanner', 'Offline. Your changes are kept and sent later.')}
        </p>
      )}
    </div>
  );
}
