/*
 * Shows a box for text and passes what is in it through the rules of `textRules`. The owner's
 * value comes in through `shownText`; what is typed goes through `keptText`, waits in
 * `useDelayedChange`, and goes out through `reportedText` together with the finding of
 * `textError`. Leaving the box settles the text and sends what still waits, before the owner's
 * `onBlur`. An error does not hold a report back, it only marks the box.
 */
import './Textbox.css';
import {
  type ChangeEvent,
  type CSSProperties,
  type KeyboardEvent,
  type ReactNode,
  useId,
  useState,
} from 'react';
import { IconButton } from '../buttons/IconButton';
import { ToastActionCreator } from '../notices/ToastActionCreator';
import { WarningMessage } from '../notices/WarningMessage';
import { text as textOf } from '../text';
import { LabeledControlWrapper } from './LabeledControlWrapper';
import { selectAll } from './selectAll';
import { rewriteTyped } from './textbox/rewriteTyped';
import { sayWhatIsCut } from './textbox/sayIfCut';
import {
  isNumberBox,
  keptText,
  reportedText,
  settledText,
  shownText,
  steppedText,
  type TextError,
  type TextRules,
  textError,
} from './textbox/textRules';
import { withoutGroups } from './textbox/typedNumber';
import { delayUnder, useDelayedChange } from './useDelayedChange';

export interface TextboxProps extends TextRules {
  name?: string;
  value?: string | number | null;
  /** `error` as `textError` gives it; the text is reported all the same. */
  onValueChange?: (text: string, error: TextError | null | false, columnName?: string) => void;
  /**
   * Comes back as the third argument of `onValueChange`, so that one handler can serve several
   * boxes.
   */
  columnName?: string;
  /** Report when the typing pauses, not at every key. */
  applyChangeDelay?: boolean;
  label?: string;
  /** Stands behind the box. */
  unit?: string;
  invertLabelControl?: boolean;
  placeholder?: string;
  required?: boolean;
  disabled?: boolean;
  readonly?: boolean;
  multiline?: boolean;
  /**
   * Adds the minus and plus buttons, and lets the up and down arrows step the value too.
   */
  hasInnerSpinButtons?: boolean;
  /** Found by somebody else, such as the server. */
  errorMessage?: string | null;
  id?: string;
  className?: string;
  style?: CSSProperties;
  inputMode?: 'none' | 'text' | 'tel' | 'url' | 'email' | 'numeric' | 'decimal' | 'search';
  autoComplete?: string;
  onKeyDown?: (event: KeyboardEvent<HTMLInputElement | HTMLTextAreaElement>) => void;
  onBlur?: () => void;
  /** Buttons behind the box. */
  children?: ReactNode;
}
type Field = HTMLInputElement | HTMLTextAreaElement;

/** One line or several: text, numbers, or letters and digits. */
export function Textbox(props: TextboxProps) {
  const { label, type = 'text', unit, children, columnName, hasInnerSpinButtons, errorMessage } = props;
  const ownId = useId();
  const id = props.id ?? ownId;
  const value = shownText(String(props.value ?? ''), props);
  // Keeps the value of the first render for as long as the box lives, to tell later whether
  // another one has come.
  const [first] = useState(value);
  const [isUsed, setIsUsed] = useState(false);

  const report = (text: string): void => {
    // Set with the report and not with the key: under a delay, a box in its first use shows no
    // error of its own until the typing pauses or the box is left.
    setIsUsed(true);
    props.onValueChange?.(reportedText(text, props), textError(text, props), columnName);
  };
  // The last function works out how a text looks once it has been reported and handed back, in the
  // same way as `value` is made above. Without it, the echo of a report could not be told from a
  // new value wherever the rules change the text on its way.
  const field = useDelayedChange(
    value,
    report,
    props.applyChangeDelay ? delayUnder(errorMessage) : 0,
    (text) => shownText(reportedText(text, props), props),
  );
  const isNumber = isNumberBox(props);

  /** The next tap may close the form around the box: the notice outlives it, and names the box. */
  const sayBound = (key: string, english: string, bound: unknown): void =>
    ToastActionCreator.displayToast([label, textOf(key, english, bound)].filter(Boolean).join(': '));
  function onChange({ currentTarget: box }: ChangeEvent<Field>): void {
    const kept = keptText(box.value, props, field.shown);
    if (isNumber && kept !== box.value)
      sayBound('MessageBox_GreatestNumber', 'More than {0} is not possible.', props.maxValue);
    rewriteTyped(box, kept);
    // A key that is refused leaves `kept` equal to the text shown before, so no change is recorded
    // and the owner hears nothing.
    if (kept !== field.shown) field.change(kept);
  }
  function onBlur(): void {
    setIsUsed(true);
    const read = isNumber ? withoutGroups(field.shown) : field.shown;
    // Compared twice: with `field.shown` to see whether the box has to change, and with `read` to
    // see whether settling changed the text. A number that merely loses its group separators
    // changes the box without a toast.
    const settled = settledText(read, props);
    if (settled !== field.shown) field.change(settled);
    if (settled !== read)
      sayBound('MessageBox_LeastNumber', 'Less than {0} is not possible.', props.minValue);
    // After the settled text is put in and before `onBlur`, so that an owner who saves there has
    // already heard the final text.
    field.flush();
    props.onBlur?.();
  }
  const step = (by: 1 | -1): void => {
    // Steps from the text on the screen and not from the owner's value, so quick taps add up while
    // a report still waits.
    const next = steppedText(field.shown, by, props);
    if (next !== field.shown) field.change(next);
  };
  function onKeyDown(event: KeyboardEvent<Field>): void {
    props.onKeyDown?.(event);
    const by = { ArrowUp: 1, ArrowDown: -1 }[event.key] as 1 | -1 | undefined;
    if (!hasInnerSpinButtons || !by) return;
    // Else the arrow would also move the cursor to the start or the end of the text.
    event.preventDefault();
    step(by);
  }

  // A fresh form does not open with its errors on show: the check waits until the box has been
  // used, or until the owner sends a value other than the first.
  const found = isUsed || value !== first ? textError(field.shown, props) : null;
  // The owner's message goes before one found here. `textError` may also give false, which shows
  // nothing but reaches the owner as it is.
  const error: TextError | null = errorMessage ? { type: 'Error', message: errorMessage } : found || null;
  // The keypad of some phones has no minus: those who ask for one get all keys.
  const keypad = props.allowNegative ? undefined : props.allowDecimal === false ? 'numeric' : 'decimal';
  // Shared by the input and the textarea, so that both act alike. `sayWhatIsCut` is the same
  // function at every render, so React does not detach and attach it each time.
  const attributes = {
    ref: sayWhatIsCut,
    id,
    name: props.name,
    className: [props.className, isNumber && 'is-number', error && 'error'].filter(Boolean).join(' '),
    style: props.style,
    placeholder: props.placeholder,
    value: field.shown,
    disabled: props.disabled,
    readOnly: props.readonly,
    // A pasted number that is too long is refused. The browser would cut it.
    maxLength: isNumber ? undefined : props.maxLength,
    inputMode: props.inputMode ?? (isNumber ? keypad : undefined),
    autoComplete: props.autoComplete ?? 'off',
    'aria-required': props.required || undefined,
    'aria-invalid': error ? true : undefined,
    'aria-describedby': error ? `${id}-error` : undefined,
    onChange,
    onFocus: isNumber ? selectAll : undefined,
    onBlur,
    onKeyDown,
  };
  // Numbers are typed into a text input, because one of type number reads as empty while it holds
  // just '-', and does not let its selection be read or set.
  const isPlain = isNumber || type === 'alphanumeric';
  const input = props.multiline ? (
    <textarea rows={3} {...attributes} />
  ) : (
    <input type={isPlain ? 'text' : type} {...attributes} />
  );
  // For the step buttons only. The box gets the two apart, since a read-only text can still be
  // focused and copied.
  const isLocked = props.disabled || props.readonly;

  return (
    <LabeledControlWrapper
      label={label}
      invertLabelControl={props.invertLabelControl}
      isRequired={props.required}
      unit={unit}
      controlId={id}
    >
      {unit !== undefined || children || hasInnerSpinButtons ? (
        <div className={`with-buttons ${hasInnerSpinButtons ? 'numeric-textbox' : ''}`.trim()}>
          {input}
          {hasInnerSpinButtons && (
            <>
              <IconButton
                source="#icon-minus"
                label={textOf('Label_Decrease', 'Decrease')}
                isDisabled={isLocked}
                onClick={() => step(-1)}
              />
              <IconButton
                source="#icon-add"
                label={textOf('Label_Increase', 'Increase')}
                isDisabled={isLocked}
                onClick={() => step(1)}
              />
            </>
          )}
          {/* A unit that is read later has its place already, or the box would be made anew under the finger. */}
          {unit !== undefined && (
            <span className="unit" hidden={!unit}>
              {unit}
            </span>
          )}
          {children}
        </div>
      ) : (
        input
      )}
      {error && <WarningMessage id={`${id}-error`} text={error.message} type={error.type} />}
    </LabeledControlWrapper>
  );
}
