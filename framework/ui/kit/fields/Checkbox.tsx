import './Checkbox.css';
import type { CSSProperties, MouseEvent } from 'react';

export interface CheckboxProps {
  controlName?: string;
  value?: boolean | number | string | null;
  onValueChange?: (isTicked: boolean) => void;
  label: string;
  /** Keeps the label for screen readers only, where the row itself says what is ticked. */
  isLabelHidden?: boolean;
  invertLabelControl?: boolean;
  isRequired?: boolean;
  disabled?: boolean;
  /** The id of a hint that stands beside the box. */
  hintId?: string;
  className?: string;
  labelStyle?: CSSProperties;
  /** The row around it does not hear the tap. */
  shouldStopPropagation?: boolean;
}

/** A check box with its label. A tap anywhere on the line ticks it. */
export function Checkbox(props: CheckboxProps) {
  const { label, isLabelHidden, invertLabelControl, isRequired, disabled, className = '' } = props;
  const onClick = (event: MouseEvent): void => {
    if (props.shouldStopPropagation) event.stopPropagation();
  };
  const caption = [isLabelHidden && 'audible', isRequired && 'required'].filter(Boolean).join(' ');
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: keeps taps to itself
    <label
      className={`check ${invertLabelControl ? 'is-inverted' : ''} ${className}`.trim().replace(/\s+/g, ' ')}
      onClick={onClick}
    >
      <input
        type="checkbox"
        name={props.controlName}
        checked={Boolean(props.value)}
        disabled={disabled}
        aria-describedby={props.hintId}
        aria-required={isRequired || undefined}
        onChange={(event) => props.onValueChange?.(event.currentTarget.checked)}
      />
      <span className={caption || undefined} style={props.labelStyle}>
        {label}
      </span>
    </label>
  );
}
