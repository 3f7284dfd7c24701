/** What can be allowed on a record; rights are sums of these. */
export const privilege = {
  Read: 1,
  Write: 2,
  Delete: 4,
  Create: 8,
  Assign: 16,
  Share: 32,
  Append: 64,
  All: 127,
} as const;
export type Privilege = (typeof privilege)[keyof typeof privilege];
