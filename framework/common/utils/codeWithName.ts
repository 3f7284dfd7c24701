/** A code or value with its name, such as "Y - Yes". The same word stands there once, and what is missing is left out. */
export function codeWithName(code: unknown, name: unknown): string {
  const [short, long] = [String(code ?? '').trim(), String(name ?? '').trim()];
  if (short.toLowerCase() === long.toLowerCase()) return long;
  return [short, long].filter(Boolean).join(' - ');
}
