/**
 * Extra rules of a field: a kind, "=", then JSON with percent escapes, as in `VOKL@EditFilterList={%22Col%22:…}`.
 * Undefined when there are none that can be read.
 */
export function readUserDefinedData(text: string | null | undefined): Record<string, unknown> | undefined {
  const start = text?.indexOf('{') ?? -1;
  if (!text || start < 0) return undefined;
  try {
    const data: unknown = JSON.parse(unescapePercent(text.slice(start)));
    return typeof data === 'object' && data !== null ? (data as Record<string, unknown>) : undefined;
  } catch {
    return undefined;
  }
}

/** "%C3%A4" (UTF-8), or the older forms "%E4" and "%u00E4". */
function unescapePercent(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text.replace(/%u([\da-f]{4})|%([\da-f]{2})/gi, (_, four, two) =>
      String.fromCharCode(Number.parseInt(four ?? two, 16)),
    );
  }
}
