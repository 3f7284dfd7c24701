/** The address of a file that came with the app, such as "icons/logo.png". */
export function packageUrl(path: string): string {
  return import.meta.env.BASE_URL + path.replace(/^\//, '');
}
