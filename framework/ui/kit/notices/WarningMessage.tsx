import { Icon } from '../icons/Icon';

export interface WarningMessageProps {
  text: string;
  type?: string;
  /** The message's id, for the `aria-describedby` of the field that it speaks of. */
  id?: string;
}

/** What is wrong with a field, right under it. */
export function WarningMessage({ text, type = 'Error', id }: WarningMessageProps) {
  return (
    <p className={type === 'Error' ? 'error-message' : 'info-message'} id={id}>
      <Icon source={type === 'Error' ? '#icon-error' : '#icon-info'} />
      {text}
    </p>
  );
}
