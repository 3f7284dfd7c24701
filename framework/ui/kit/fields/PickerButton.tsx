import './Dropdown.css';
import type { ComponentProps } from 'react';
import { Icon } from '../icons/Icon';

export interface PickerButtonProps extends ComponentProps<'button'> {
  /** What is picked now. */
  text: string;
  placeholder?: string;
  icon: string;
  isOpen: boolean;
  onOpen: () => void;
}

/** The closed face of a field whose value is picked in a popup: a dialog, unless `aria-haspopup` says otherwise. */
export function PickerButton({ text, placeholder, icon, isOpen, onOpen, ...button }: PickerButtonProps) {
  return (
    <button
      aria-haspopup="dialog"
      {...button}
      type="button"
      className={['dropdown-field', button['aria-invalid'] && 'error', button.className]
        .filter(Boolean)
        .join(' ')}
      role="combobox"
      aria-expanded={isOpen}
      onClick={onOpen}
      onKeyDown={(event) => {
        if (!/^Arrow(Up|Down)$/.test(event.key)) return;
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
