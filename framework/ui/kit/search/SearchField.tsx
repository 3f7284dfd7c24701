import './SearchField.css';
import {
  type ComponentProps,
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  useEffect,
  useRef,
} from 'react';
import { IconButton } from '../buttons/IconButton';
import { Icon } from '../icons/Icon';
import { text as textOf } from '../text';
import { useTypedSearch } from './useTypedSearch';

/** What all search bars take. */
export interface SearchProps {
  /** The search in force. The owner empties the field by setting it to ''. */
  text: string;
  placeholder?: string;
  /** The field takes the focus when this becomes true. */
  hasFocus?: boolean;
  className?: string;
}

export interface SearchFieldProps extends SearchProps {
  /** Gets what was typed after `delayMs` without a key, or when the field is left; without a delay, every change. */
  onTextChange?: (text: string) => void;
  delayMs?: number;
  /** Gets the text at Enter, in place of `onTextChange`. */
  onSubmit?: (text: string) => void;
  /** Is called by the clear button, in place of `onTextChange` with ''. */
  onClear?: () => void;
  onFocus?: () => void;
  /** Gets the text that the field shows: the owner's own copy may not have it yet. */
  onBlur?: (text: string) => void;
  isClearable?: boolean;
  inputAttributes?: Pick<
    ComponentProps<'input'>,
    'id' | 'name' | 'disabled' | 'readOnly' | 'maxLength' | 'style'
  >;
  /** Buttons inside the frame, behind the text. */
  children?: ReactNode;
}

/** A frame with a search text and its clear button: the body of all search bars. Blanks around a text search for nothing. */
export function SearchField(props: SearchFieldProps) {
  const { text, hasFocus, delayMs = 0, isClearable = true, className = '' } = props;
  const onTextChange = props.onTextChange && ((next: string) => props.onTextChange?.(next.trim()));
  const input = useRef<HTMLInputElement>(null);
  const isSubmitting = useRef(false);
  const typed = useTypedSearch(text, onTextChange, delayMs);
  useEffect(() => {
    if (hasFocus) input.current?.focus();
  }, [hasFocus]);

  function onKeyDown(event: KeyboardEvent<HTMLInputElement>): void {
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
    event.preventDefault();
    typed.put(typed.shown);
    (props.onSubmit ?? props.onTextChange)?.(typed.shown.trim());
    // The keyboard of a phone goes, and the results can be seen.
    isSubmitting.current = true;
    event.currentTarget.blur();
    isSubmitting.current = false;
  }
  function clear(): void {
    input.current?.focus();
    typed.put('');
    if (props.onClear) props.onClear();
    else onTextChange?.('');
  }
  const staysInside = ({ currentTarget, relatedTarget }: FocusEvent): boolean =>
    currentTarget.contains(relatedTarget);
  function onBlur(event: FocusEvent): void {
    if (staysInside(event)) return;
    if (!isSubmitting.current) typed.flush();
    props.onBlur?.(typed.shown);
  }

  const placeholder = props.placeholder || textOf('Label_Search', 'Search');
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: hears the focus of its input and buttons as one
    <div
      className={`search-field ${className}`.trim()}
      onFocus={(event) => staysInside(event) || props.onFocus?.()}
      onBlur={onBlur}
      // Some browsers give a tapped button no focus, and the field would count as left.
      onMouseDown={(event) => event.target === input.current || event.preventDefault()}
    >
      <Icon source="#icon-search" />
      <input
        {...props.inputAttributes}
        ref={input}
        type="search"
        className="searchbar-input"
        enterKeyHint="search"
        autoComplete="off"
        autoCorrect="off"
        autoCapitalize="off"
        spellCheck={false}
        aria-label={placeholder}
        placeholder={placeholder}
        value={typed.shown}
        onChange={(event) => typed.type(event.currentTarget.value)}
        onKeyDown={onKeyDown}
      />
      {isClearable && typed.shown && (
        <IconButton
          source="#icon-close"
          className="searchbar-clear-button"
          label={textOf('Button_Clear', 'Clear')}
          onClick={clear}
        />
      )}
      {props.children}
    </div>
  );
}
