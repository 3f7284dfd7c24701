/*
 * Draws the popup menu behind a header's "more" button. The header passes in its actions and
 * facts, this component adds the look and the network state, and moreEntries turns them into the
 * list of entries. The component itself decides nothing about what is offered; it only draws
 * labels, hints, badges and markers, and closes after a choice.
 */
import './MorePopupMenu.css';
import { useState } from 'react';
import { NavigationStore } from 'tavrin-common/stores/NavigationStore';
import { useLook } from 'tavrin-common/ui/kit/layout/UISwitcher';
import { OverlayLayer } from 'tavrin-common/ui/kit/popups/BodyLayer';
import { HeaderMenu } from 'tavrin-common/ui/kit/popups/HeaderMenu';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsOnline } from 'tavrin-common/ui/kit/useIsOnline';
import { type MoreActions, type MoreFacts, moreEntries } from './moreEntries';

export interface MorePopupMenuProps extends MoreActions, MoreFacts {
  onClose: () => void;
}

/** Opens under the "more" button of the home screen's headers; what it offers depends on the screen. */
export function MorePopupMenu({ onClose, ...offered }: MorePopupMenuProps) {
  // Read once when the menu opens, so the kind of menu stays the same while it is open, even if
  // another start menu entry gets selected.
  const [menuType] = useState(() => NavigationStore.getSelectedStartMenu()?.type);
  // Look and network are followed by hooks, so entries can change or turn grey while the menu is
  // open.
  const entries = moreEntries(menuType, { ...offered, look: useLook(), isOnline: useIsOnline() });
  return (
    <OverlayLayer
      onCloseOverlay={onClose}
      label={text('Label_More', 'More')}
      className="groupby-closing-layer"
    >
      <HeaderMenu className="more-menu">
        {entries.map(({ name, text: label, hint, run, isOff, badge, hasMarker }) => (
          <button
            key={name}
            type="button"
            role="menuitem"
            name={name}
            aria-label={hint && label}
            aria-describedby={hint && `${name}-hint`}
            aria-disabled={isOff}
            onClick={() => {
              // A greyed entry is only aria-disabled and still takes the click; that is how a
              // refresh during a synchronisation can run its notice.
              run?.();
              onClose();
            }}
          >
            {hasMarker && <span className="cached-marker" />}
            {hint ? (
              <span>
                {label}
                <span id={`${name}-hint`} className="note">
                  {hint}
                </span>
              </span>
            ) : (
              label
            )}
            {badge === '!' ? (
              <span className="badge" role="img" aria-label={text('Label_Error', 'Error')}>
                !
              </span>
            ) : (
              badge && <span className="badge">{badge}</span>
            )}
          </button>
        ))}
      </HeaderMenu>
    </OverlayLayer>
  );
}
