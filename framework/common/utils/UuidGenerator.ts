export const UuidGenerator = {
  /** In lower case. */
  generateUUID: (): string => crypto.randomUUID(),
};
