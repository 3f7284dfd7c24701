import './AccordionHeader.css';
import type { ReactNode } from 'react';
import { Icon } from '../kit/icons/Icon';

export interface AccordionHeaderProps {
  title: string;
  /** A symbol of the page's sprite, such as "service". */
  icon?: string;
  onClick?: () => void;
  isSelected?: boolean;
  /** Looks as if it does nothing; the tap still arrives. */
  unclickable?: boolean;
  /** Turns a ring behind the title. */
  isBusy?: boolean;
  /** Whether the row is unfolded. Only a row that folds others away has it. */
  isOpen?: boolean;
  /** Buttons of their own behind the row. */
  children?: ReactNode;
}

/** One row of a menu. */
export function AccordionHeader(props: AccordionHeaderProps) {
  const { title, icon, isSelected, unclickable, isBusy, isOpen, children } = props;
  return (
    <li className={`accordion-header ${isSelected ? 'is-selected' : ''}`.trim()}>
      <button
        type="button"
        aria-current={isSelected ? 'page' : undefined}
        aria-expanded={isOpen}
        aria-disabled={unclickable || undefined}
        onClick={props.onClick}
      >
        {icon && <Icon source={`#icon-${icon}`} />}
        <span>{title}</span>
        {isBusy && <Icon source="#icon-in-progress" className="rotating" />}
        {isOpen !== undefined && <Icon source={isOpen ? '#icon-caret-up' : '#icon-caret-down'} />}
      </button>
      {children}
    </li>
  );
}
