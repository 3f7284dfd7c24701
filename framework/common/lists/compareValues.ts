/** Numbers as numbers, all else as texts without regard to case. NaN beside a missing value: no order at all. */
export function compareValues(a: unknown, b: unknown): number {
  if (b === null || b === undefined) return Number.NaN;
  const [x, y] = [numberBeside(b, a), numberBeside(a, b)];
  if (!Number.isNaN(x) && !Number.isNaN(y)) return x - y;
  const [left, right] = [String(a).toUpperCase(), String(b).toUpperCase()];
  return left === right ? 0 : left < right ? -1 : 1;
}

/** Records carry epoch milliseconds where a query writes the date as text in UTC. */
function numberBeside(other: unknown, value: unknown): number {
  const text = String(value).trim();
  const date = /^(\d{4}-\d\d-\d\d)(?:[T ](\d\d:\d\d(?::\d\d(?:\.\d+)?)?))?Z?$/.exec(text);
  if (date && typeof other === 'number') return Date.parse(`${date[1]}T${date[2] ?? '00:00'}Z`);
  return text ? Number(text) : Number.NaN;
}
