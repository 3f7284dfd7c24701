import './controls.css';
import { type ReactNode, useId } from 'react';
import { StringUtils } from '../../common/utils/StringUtils';
import { breakable } from '../kit/breakable';
import { LabeledControlWrapper } from '../kit/fields/LabeledControlWrapper';
import { WarningMessage } from '../kit/notices/WarningMessage';
import type { ControlProps } from './controlTypes';

const NO_BREAK_SPACE = '\u00a0';

interface FrameProps {
  control: Pick<ControlProps, 'controlName' | 'label' | 'id' | 'className' | 'isRequired' | 'errorMessage'>;
  className?: string;
  /** Stand behind the value. */
  buttons?: ReactNode;
  /** Stands under the value. */
  note?: ReactNode;
}

/** What ties an input to its caption and its message. */
interface InputAttributes {
  id: string;
  name: string;
  'aria-required'?: true;
  'aria-invalid'?: true;
  'aria-describedby'?: string;
}

export interface ControlFrameProps extends FrameProps {
  /** The control's own finding; it goes before the owner's `errorMessage`. */
  error?: string;
  children: (attributes: InputAttributes) => ReactNode;
}

/** The caption, buttons and messages around the input of a control. */
export function ControlFrame({ control, className, buttons, note, error, children }: ControlFrameProps) {
  const ownId = useId();
  const id = control.id ?? ownId;
  const message = error || control.errorMessage;
  return (
    <LabeledControlWrapper
      label={control.label}
      isRequired={control.isRequired}
      controlId={id}
      className={['control-wrapper', className, control.className].filter(Boolean).join(' ')}
    >
      {/* The row is there without buttons too: an input that moved into it would lose the focus. */}
      <div className="with-buttons">
        {children({
          id,
          name: control.controlName,
          'aria-required': control.isRequired || undefined,
          'aria-invalid': message ? true : undefined,
          'aria-describedby': message ? `${id}-error` : undefined,
        })}
        {buttons}
      </div>
      {message && <WarningMessage id={`${id}-error`} text={message} />}
      {note}
    </LabeledControlWrapper>
  );
}

export interface LockedValueProps extends FrameProps {
  control: FrameProps['control'] & Pick<ControlProps, 'value'>;
  text: string;
  valueClassName?: string;
}

/**
 * The value of a control that is only read: a line of text without a frame. A required one that is empty is filled by a
 * choice beside it; one that has a value may have no text for it.
 */
export function LockedValue({ control, text, valueClassName = '', ...frame }: LockedValueProps) {
  const isRequired = control.isRequired && StringUtils.isNullOrEmptyOrNULLString(control.value);
  return (
    <ControlFrame control={{ ...control, isRequired }} {...frame}>
      {({ id, name }) => (
        <output
          id={id}
          name={name}
          className={`control-value disabled ${valueClassName}`.trim()}
          aria-live="off"
        >
          <bdi>{text ? breakable(text) : NO_BREAK_SPACE}</bdi>
        </output>
      )}
    </ControlFrame>
  );
}
