import { IconButton } from '../buttons/IconButton';
import { text as textOf } from '../text';
import { SearchField, type SearchProps } from './SearchField';

export interface VoskSearchFieldProps extends SearchProps {
  /** Gets every change at once. */
  onTextChange: (text: string) => void;
  /** Gets the text at Enter. */
  onSearchClick?: (text: string) => void;
  clearable?: boolean;
  readonly?: boolean;
  /** Is called by the clear button, in place of `onTextChange` with ''. */
  onClearPressed?: () => void;
  onFocus?: () => void;
  onSearchbarBlurred?: () => void;
  /** A button inside the frame; `icon` is a name such as "barcode". */
  button?: { readonly icon: string; readonly click: () => void; readonly label?: string };
  showGoButton?: boolean;
  goButtonCopy?: string;
  goButtonAction?: () => void;
  /** Neither the go button nor Enter starts a search. */
  disableSearchButton?: boolean;
}

/** A search field whose search is started by a button: for searches that take their time. */
export function VoskSearchField(props: VoskSearchFieldProps) {
  const { text, button, showGoButton, disableSearchButton, className = '' } = props;
  return (
    <div className={['search-row', showGoButton && 'has-go-button', className].filter(Boolean).join(' ')}>
      <SearchField
        text={text}
        placeholder={props.placeholder}
        hasFocus={props.hasFocus}
        isClearable={!props.readonly && props.clearable}
        inputAttributes={{ readOnly: props.readonly }}
        onTextChange={props.onTextChange}
        onSubmit={(typed) => disableSearchButton || props.onSearchClick?.(typed)}
        onClear={props.onClearPressed}
        onFocus={props.onFocus}
        onBlur={props.onSearchbarBlurred}
      >
        {button && (
          <IconButton
            source={`#icon-${button.icon}`}
            label={button.label ?? textOf('Label_ScanBarcode', 'Scan barcode')}
            onClick={() => button.click()}
          />
        )}
      </SearchField>
      {showGoButton && (
        <button
          type="button"
          className="btn-secondary"
          disabled={disableSearchButton}
          onClick={() => props.goButtonAction?.()}
        >
          {props.goButtonCopy || textOf('Button_Go', 'Go')}
        </button>
      )}
    </div>
  );
}
