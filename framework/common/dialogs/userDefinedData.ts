/**
 * Extra rules of a field: a kind, "=", then JSON, with percent escapes in either, as in
 * `VOKL@EditFilterList={%22Col%22:…}`. Undefined when there are none that can be read.
 * `type` is the kind, "@EditFilterList".
 */
export function readUserDefinedData(escaped: string | null | undefined): Record<string, unknown> | undefined {
  const text = unescapePercent(escaped ?? '');
  const start = text.indexOf('{');
  if (start < 0) return undefined;
  try {
    const type = /@\w+/.exec(text.slice(0, start))?.[0];
    return { ...(type && { type }), ...(JSON.parse(text.slice(start)) as object) };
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
