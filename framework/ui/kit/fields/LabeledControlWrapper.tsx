import type { ReactNode } from 'react';

export interface LabeledControlProps {
  label?: string;
  /** The caption stands behind the control. */
  invertLabelControl?: boolean;
  isRequired?: boolean;
  /** Id of the control. */
  controlId: string;
  className?: string;
  children: ReactNode;
}

export function LabeledControlWrapper(props: LabeledControlProps) {
  const { label, invertLabelControl, isRequired, controlId, className = '', children } = props;
  const caption = label && (
    <label htmlFor={controlId} id={`${controlId}-label`} className={isRequired ? 'required' : undefined}>
      {label}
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
