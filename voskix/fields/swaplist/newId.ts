/** An id for an entry that has none: the time, and five random digits. */
export function newId(): string {
  const random = Math.round(Math.random() * 36 ** 12).toString(36);
  return `sw${Date.now().toString(36)}${random.slice(2, 7)}`;
}
