/*
 * Turns a list of options into menu buttons on a layer over the page. A tap runs the entry's
 * callback and then closes the menu, while a disabled entry leaves it open and at most shows a
 * warning.
 */
import { ToastActionCreator } from '../notices/ToastActionCreator';
import { OverlayLayer } from './BodyLayer';
import { HeaderMenu } from './HeaderMenu';

export interface MenuOption {
  /**
   * Serves as the React key too, so no two entries of one menu may share it.
   */
  label: string;
  callback?: () => void;
  disabled?: boolean;
  /** What a tap says while the entry is disabled. */
  whyDisabled?: string;
}
export interface OptionsMenuProps {
  optionMenus?: readonly MenuOption[];
  onClose: () => void;
  /** Names the menu for screen readers. */
  label?: string;
}

/** The menu of a header's "more" button. */
export function OptionsMenu({ optionMenus = [], onClose, label }: OptionsMenuProps) {
  const pick = ({ callback, disabled, whyDisabled }: MenuOption): void => {
    // The button has only `aria-disabled`, so its tap still arrives and can be answered.
    if (disabled) {
      if (whyDisabled) ToastActionCreator.displayToast(whyDisabled, undefined, 'warn');
      return;
    }
    callback?.();
    onClose();
  };
  return (
    <OverlayLayer onCloseOverlay={onClose} label={label} className="groupby-closing-layer">
      {optionMenus.length > 0 && (
        <HeaderMenu>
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
        </HeaderMenu>
      )}
    </OverlayLayer>
  );
}
