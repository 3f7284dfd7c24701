/** Names that lists show in place of keys; written by `BaseDataService` after each load. Keys in upper case. */
export const names: {
  users: ReadonlyMap<string, { readonly FirstName: string; readonly Surname: string }>;
  warehouses: ReadonlyMap<string, string>;
} = { users: new Map(), warehouses: new Map() };

/** What a person is called everywhere: first name and surname, as far as they are known. */
export const personName = (person?: { readonly FirstName?: unknown; readonly Surname?: unknown }): string =>
  [person?.FirstName, person?.Surname].filter(Boolean).join(' ');
