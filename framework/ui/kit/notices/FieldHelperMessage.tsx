import './FieldHelperMessage.css';
import { StringUtils } from '../../../common/utils/StringUtils';
import { Icon } from '../icons/Icon';

const SIGNS = { info: 'info', warn: 'alert', error: 'error' } as const;
const BLOCK = 'inline-field-helper-message';

export interface FieldHelperMessageProps {
  /** An empty one shows nothing. */
  message: string | null | undefined;
  /** "info", "warn" or "error"; any other counts as "info". */
  type?: string;
  /** The message's id, for the `aria-describedby` of the field that it speaks of. */
  id?: string;
}

/** A hint, a warning or an error under a field. */
export function FieldHelperMessage({ message, type, id }: FieldHelperMessageProps) {
  if (StringUtils.isNullOrEmptyOrNULLStringWithTrim(message)) return null;
  const kind = type === 'error' || type === 'warn' ? type : 'info';
  return (
    <p id={id} className={`${BLOCK}-container ${BLOCK}--${kind}`}>
      <Icon source={`#icon-${SIGNS[kind]}`} className={`${BLOCK}__icon icon-${SIGNS[kind]}`} />
      <span className={`${BLOCK}__message`}>{message}</span>
    </p>
  );
}
