import { useState } from 'react';
import { moveFocus } from './arrowKeys';
import { OverlayLayer } from './BodyLayer';

export interface MenuOption {
  label: string;
  callback?: () => void;
  disabled?: boolean;
}
export interface OptionsMenuProps {
  optionMenus?: readonly MenuOption[];
  onClose: () => void;
  /** Names the menu for screen readers. */
  label?: string;
}

/** The menu of a header's "more" button. */
export function OptionsMenu({ optionMenus = [], onClose, label }: OptionsMenuProps) {
  // The menu hangs from the header, which stands lower while the offline banner shows.
  const [top] = useState(() => document.querySelector('.header')?.getBoundingClientRect().bottom ?? 56);
  const pick = ({ callback, disabled }: MenuOption): void => {
    if (disabled) return;
    callback?.();
    onClose();
  };
  return (
    <OverlayLayer onCloseOverlay={onClose} label={label} className="groupby-closing-layer">
      {optionMenus.length > 0 && (
        <div className="popupmenu" role="menu" style={{ top: top - 4 }} onKeyDown={moveFocus}>
          {optionMenus.map((option) => (
            <button
              key={option.label}
              type="button"
              role="menuitem"
              aria-disabled={option.disabled}
              onClick={() => pick(option)}
            >
              {option.label}
            </button>
          ))}
        </div>
      )}
    </OverlayLayer>
  );
}
