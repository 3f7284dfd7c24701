import './OfflineBanner.css';
import type { ReactNode } from 'react';
import { Icon } from '../icons/Icon';
import { text } from '../text';
import { useIsOnline } from '../useIsOnline';

/**
 * Stands once at the top of the page. Screen readers hear it come, since its place is always there. With a network that place
 * is for the children.
 */
export function OfflineBanner({ children }: { children?: ReactNode }) {
  const isOnline = useIsOnline();
  return (
    <div id="offline-banner-wrapper" role="status">
      {isOnline ? (
        children
      ) : (
        <p className="offline-banner">
          <Icon source="#icon-emptyerrorloading" className="icon-alert" />
          {text('MessageBox_OfflineBanner', 'Offline. Your changes are kept and sent later.')}
        </p>
      )}
    </div>
  );
}
