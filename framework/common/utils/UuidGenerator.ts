export const UuidGenerator = {
  /** Makes a random UUID in lower case. */
  generateUUID: (): string => crypto.randomUUID(),
};
