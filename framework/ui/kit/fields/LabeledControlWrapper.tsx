import { type ReactNode, useContext } from 'react';
import { RowName } from './RowName';

export interface LabeledControlProps {
  label?: string;
  /** The caption stands behind the control. */
  invertLabelControl?: boolean;
  isRequired?: boolean;
  /** The unit of what is typed, which stands behind it. */
  unit?: string;
  /** Id of the control. */
  controlId: string;
  className?: string;
  children: ReactNode;
}

export function LabeledControlWrapper(props: LabeledControlProps) {
  const { label, invertLabelControl, isRequired, unit, controlId, className = '', children } = props;
  const inRow = [useContext(RowName), unit].filter(Boolean).map((part) => `, ${part}`);
  const caption = label && (
    <label htmlFor={controlId} id={`${controlId}-label`} className={isRequired ? 'required' : undefined}>
      {label}
      {inRow.length > 0 && <span className="audible">{inRow}</span>}
    </label>
  );
  return (
    <div className={`field ${className}`.trim()}>
      {!invertLabelControl && caption}
      {children}
      {invertLabelControl && caption}
    </div>
  );
}
