/** Names that lists show in place of keys; written by `BaseDataService` after each load. Keys in upper case. */
export const names: {
  users: ReadonlyMap<string, { readonly FirstName: string; readonly Surname: string }>;
  warehouses: ReadonlyMap<string, string>;
} = { users: new Map(), warehouses: new Map() };
