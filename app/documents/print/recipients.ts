import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';

/** An entry of the contact list. Its value is the contact's identifier: two contacts may share an address. */
export interface Contact {
  value: string;
  description: string;
  email: string;
}

const NOBODY: Contact = { value: '', description: '', email: '' };
const ADDRESS = /^\w+([.-]\w+)*@\w+([.-]\w+)*\.\w{2,}$/;

export const isEmailAddress = (address: string): boolean => ADDRESS.test(address);

const textOf = (value: unknown): string =>
  StringUtils.isNullOrEmptyOrNULLString(value) ? '' : String(value);

/** Lists the contacts that the server can be told of, by name, behind the entry for nobody. */
export function contactList(rows: readonly EntityRecord[]): readonly Contact[] {
  if (!rows.length) return [];
  const contacts = rows
    .map(({ ContactIdentifier, Title, FirstName, Surname, EMail }) => ({
      value: textOf(ContactIdentifier),
      description: [Title, FirstName, Surname].map(textOf).filter(Boolean).join(' '),
      email: textOf(EMail),
    }))
    .filter(({ value }) => value)
    .sort(
      (one, other) =>
        Number(one.description > other.description) - Number(one.description < other.description),
    );
  return [NOBODY, ...contacts];
}
