/** The text of a failure, for the screen or the log: its message, else the value itself, else `otherwise`. */
export function messageOf(error: unknown, otherwise = ''): string {
  if (typeof error !== 'object' || error === null) return String(error ?? '') || otherwise;
  if ('message' in error && error.message) return String(error.message);
  return error instanceof Error ? otherwise || error.name : JSON.stringify(error);
}
