import './OnlineField.css';
import type { ReactNode } from 'react';
import { Icon } from '../../kit/icons/Icon';
import { text } from '../../kit/text';

export interface OnlineFieldProps {
  label?: string;
  isDisabled?: boolean;
  onOpen: () => void;
  /** Further buttons, and the open dialog. */
  children?: ReactNode;
}

/** What stands in a form for an online search: one button that opens it. The choice shows in the fields that it fills. */
export const OnlineField = ({ label, isDisabled, onOpen, children }: OnlineFieldProps) => (
  <div className="in-line-filter-browse">
    <button
      type="button"
      className="btn-secondary"
      aria-haspopup="dialog"
      disabled={isDisabled}
      onClick={() => onOpen()}
    >
      <Icon source="#icon-search" />
      {label || text('Label_Search', 'Search')}
    </button>
    {children}
  </div>
);
