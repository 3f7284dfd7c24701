/*
 * Draws a button that acts as a combobox and asks its owner to open the popup; the owner holds
 * `isOpen`. Other button attributes pass through, but those set after the spread win, so a
 * caller's `className` or `onClick` has no effect.
 */
import '../kit/fields/Dropdown.css';
import type { ComponentProps } from 'react';
import { Icon } from '../kit/icons/Icon';

export interface PickerButtonProps extends ComponentProps<'button'> {
  /** What is picked now. */
  text: string;
  placeholder?: string;
  icon: string;
  isOpen: boolean;
  onOpen: () => void;
}

/** The closed face of a field whose value is searched for in a popup. */
export function PickerButton({ text, placeholder, icon, isOpen, onOpen, ...button }: PickerButtonProps) {
  return (
    <button
      {...button}
      type="button"
      className={button['aria-invalid'] ? 'dropdown-field error' : 'dropdown-field'}
      role="combobox"
      aria-haspopup="dialog"
      aria-expanded={isOpen}
      onClick={onOpen}
      onKeyDown={(event) => {
        if (!/^Arrow(Up|Down)$/.test(event.key)) return;
        // Keeps the arrow key from also scrolling the page.
        event.preventDefault();
        onOpen();
      }}
    >
      <span className={text ? undefined : 'placeholder'}>
        <bdi>{text || placeholder}</bdi>
      </span>
      <Icon source={icon} />
    </button>
  );
}
