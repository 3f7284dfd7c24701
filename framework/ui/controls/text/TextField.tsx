import type { ReactNode } from 'react';
import { StringUtils } from '../../../common/utils/StringUtils';
import { sayWhatIsCut } from '../../kit/fields/textbox/sayIfCut';
import { ControlFrame, LockedValue } from '../ControlFrame';
import { isLocked } from '../controlTypes';
import { maxLengthOf, patternHint, type TextFieldProps, textOf } from './textRules';
import { useTextField } from './useTextField';

/** What tells one kind of text field from the others. */
interface TextKind {
  control: TextFieldProps;
  isMultiline?: boolean;
  inputMode?: 'tel' | 'email';
  valueClassName?: string;
  /** Gives what is shown in place of the text. */
  shownAs?: (text: string) => string;
  /** Gives the buttons that act on a text; an empty one has none. */
  buttons?: (text: string) => ReactNode;
  note?: ReactNode;
}

/** The body of all text fields. Its input lives only while it can be edited, so each edit starts from the value. */
export function TextField(kind: TextKind) {
  const { control, shownAs = String } = kind;
  if (!isLocked(control)) return <TextInput {...kind} />;
  const text = textOf(control.value);
  return (
    <LockedValue
      control={control}
      text={shownAs(text)}
      valueClassName={kind.valueClassName}
      buttons={text.trim() && kind.buttons?.(text)}
      note={kind.note}
    />
  );
}

function TextInput({ control, isMultiline, inputMode, shownAs = String, buttons, note }: TextKind) {
  const field = { ...control, isMultiline };
  const { shown, error, onChange, onBlur } = useTextField(field);
  const Input = isMultiline ? 'textarea' : 'input';
  return (
    <ControlFrame control={control} error={error} buttons={shown.trim() && buttons?.(shown)} note={note}>
      {(attributes) => (
        <Input
          {...attributes}
          ref={sayWhatIsCut}
          className={attributes['aria-invalid'] ? 'text error' : 'text'}
          value={shownAs(shown)}
          placeholder={patternHint(control)}
          maxLength={maxLengthOf(field)}
          inputMode={inputMode}
          autoComplete="off"
          autoCapitalize={StringUtils.isTrue(control.upperCaseOnly) ? 'characters' : inputMode && 'off'}
          onChange={onChange}
          onBlur={onBlur}
        />
      )}
    </ControlFrame>
  );
}
