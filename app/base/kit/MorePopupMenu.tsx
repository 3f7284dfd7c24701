import './MorePopupMenu.css';
import { useState } from 'react';
import { NavigationStore } from 'tavrin-common/stores/NavigationStore';
import { useLook } from 'tavrin-common/ui/kit/layout/UISwitcher';
import { moveFocus } from 'tavrin-common/ui/kit/popups/arrowKeys';
import { OverlayLayer } from 'tavrin-common/ui/kit/popups/BodyLayer';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsOnline } from 'tavrin-common/ui/kit/useIsOnline';
import { type MoreActions, type MoreFacts, moreEntries } from './moreEntries';

export interface MorePopupMenuProps extends MoreActions, MoreFacts {
  onClose: () => void;
}

/** Opens under the "more" button of the home screen's headers; what it offers depends on the screen. */
export function MorePopupMenu({ onClose, ...offered }: MorePopupMenuProps) {
  const [menuType] = useState(() => NavigationStore.getSelectedStartMenu()?.type);
  // The menu hangs from the header, which stands lower while the offline banner shows.
  const [top] = useState(() => document.querySelector('.header')?.getBoundingClientRect().bottom ?? 56);
  const entries = moreEntries(menuType, { ...offered, look: useLook(), isOnline: useIsOnline() });
  return (
    <OverlayLayer
      onCloseOverlay={onClose}
      label={text('Label_More', 'More')}
      className="groupby-closing-layer"
    >
      <div className="popupmenu more-menu" role="menu" style={{ top: top - 4 }} onKeyDown={moveFocus}>
        {entries.map(({ name, text: label, run, isOff, badge, hasMarker }) => (
          <button
            key={name}
            type="button"
            role="menuitem"
            name={name}
            aria-disabled={isOff}
            onClick={() => {
              run?.();
              onClose();
            }}
          >
            {hasMarker && <span className="cached-marker" />}
            {label}
            {badge === '!' ? (
              <span className="badge" role="img" aria-label={text('Label_Error', 'Error')}>
                !
              </span>
            ) : (
              badge && <span className="badge">{badge}</span>
            )}
          </button>
        ))}
      </div>
    </OverlayLayer>
  );
}
