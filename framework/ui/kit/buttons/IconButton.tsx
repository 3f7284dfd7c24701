/*
 * Draws a button with a sign, whose label serves both as the tooltip and as text in an `audible`
 * span.
 */
import './IconButton.css';
import type { CSSProperties, MouseEvent } from 'react';
import { Icon } from '../icons/Icon';

export interface IconButtonProps {
  source: string;
  /** What it does, for those who do not see the sign. */
  label: string;
  onClick?: (event: MouseEvent<HTMLButtonElement>) => void;
  name?: string;
  className?: string;
  /**
   * Goes to the icon, whereas `className` goes to the button around it.
   */
  style?: CSSProperties;
  isDisabled?: boolean;
  /** A badge with that number, above 0. */
  count?: number;
}

export function IconButton(props: IconButtonProps) {
  // A missing count becomes 0, and `count > 0` then gives false, which React leaves out; a bare 0
  // would be printed.
  const { source, label, onClick, name, className = '', style, isDisabled, count = 0 } = props;
  return (
    <button
      type="button"
      className={`btn-icon ${className}`.trim()}
      name={name}
      title={label}
      disabled={isDisabled}
      onClick={onClick}
    >
      <Icon source={source} style={style} />
      <span className="audible">{label} </span>
      {count > 0 && <span className="badge button-badge">{count}</span>}
    </button>
  );
}
