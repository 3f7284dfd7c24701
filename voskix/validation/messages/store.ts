// The messages that a field holds: one list for each type, in the data of the field itself. What is drawn for it may be made
// anew meanwhile.
import { typeOf } from '../Validation';

export interface ValidationMessage {
  id?: string;
  /** The text, which may hold markup. */
  message: string;
  type?: string;
  /** The icon of a message of the type "icon". */
  icon?: string;
  /** The entry that the page has refused with this message. Any other entry ends it. */
  refused?: string;
}

export const keyOf = ({ id, message }: ValidationMessage): string => id || message;
/** The class that a field gets for a message of this type. */
export const classOf = (type = 'error'): string => (type === 'icon' ? 'custom-icon' : type);

export const messagesOf = (field: JQuery, type?: string): ValidationMessage[] =>
  field.data(`${typeOf(type).type}message`) ?? [];

export function storeMessages(field: JQuery, type: string | undefined, list: ValidationMessage[]): void {
  const key = `${typeOf(type).type}message`;
  if (list.length) field.data(key, list);
  else field.removeData(key);
}

/** One message as it is, several as a list with bullets. */
export const joined = (list: readonly ValidationMessage[], between: string): string =>
  list.map(({ message }) => (list.length > 1 ? `• ${message}` : message)).join(between);
