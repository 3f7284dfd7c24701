/** The address of a file that came with the app, such as "www/voskix/svg/icons.html". */
export function packageUrl(path: string): string {
  return import.meta.env.BASE_URL + path.replace(/^\//, '');
}

export async function packageText(path: string): Promise<string> {
  const answer = await fetch(packageUrl(path));
  if (!answer.ok) throw new Error(`The app has no file ${path} (${answer.status})`);
  const text = await answer.text();
  // Many servers, and the app's own offline cache, answer an unknown path with the start page.
  if (/^\s*<(!doctype|html)/i.test(text)) throw new Error(`The app has no file ${path}`);
  return text;
}
