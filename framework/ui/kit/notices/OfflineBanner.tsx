import './OfflineBanner.css';
import { type ReactNode, useRef } from 'react';
import { offlineText } from '../../../common/device/noConnectionText';
import { Icon } from '../icons/Icon';
import { useIsServerUsable } from '../useIsOnline';
import { useSafeTaps } from '../useSafeTaps';

/**
 * Stands once at the top of the page. Screen readers hear it come, since its place is always there. While the servers can be
 * reached, that place is for the children.
 */
export function OfflineBanner({ children }: { children?: ReactNode }) {
  const isServerUsable = useIsServerUsable();
  const page = useRef<Element>(null);
  useSafeTaps(page, String(isServerUsable)); // the banner pushes the whole page
  return (
    <div
      ref={(place) => {
        page.current = place?.parentElement ?? null;
      }}
      id="offline-banner-wrapper"
      role="status"
    >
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
