import './OfflineBanner.css';
import type { ReactNode } from 'react';
import { offlineText } from '../../../common/device/noConnectionText';
import { Icon } from '../icons/Icon';
import { useIsServerUsable } from '../useIsOnline';

/**
 * Stands once at the top of the page. Screen readers hear it come, since its place is always there. While the servers can be
 * reached, that place is for the children.
 */
export function OfflineBanner({ children }: { children?: ReactNode }) {
  const isServerUsable = useIsServerUsable();
  return (
    <div id="offline-banner-wrapper" role="status">
      {isServerUsable ? (
        children
      ) : (
        <p className="offline-banner">
          <Icon source="#icon-emptyerrorloading" className="icon-alert" />
          {offlineText()}
        </p>
      )}
    </div>
  );
}
