/** The address from which a text source gives a tab's panel. One that names the tab already stays as it is. */
export function sourceUrl(source: string, href: string): string {
  const key = href.replaceAll('#', '');
  if (source.includes(key)) return source;
  const parameter = `tab=${encodeURIComponent(key)}`;
  return source.replace(/\?|(?=#)|$/, (mark) => (mark ? `?${parameter}&` : `?${parameter}`));
}
