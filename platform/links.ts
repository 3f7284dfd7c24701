/** Kinds of address that are handed to the device's own programs; the page stays. */
const PROGRAM_SCHEMES = ['tel:', 'sms:', 'mailto:', 'geo:', 'maps:', 'bingmaps:'];

/** Opens a telephone, mail, map or web address outside the app. Any other kind could run in our page. */
export function openSystem(url: string): void {
  const scheme = URL.canParse(url) ? new URL(url).protocol : '';
  if (PROGRAM_SCHEMES.includes(scheme)) location.href = url;
  else if (scheme === 'https:' || scheme === 'http:') window.open(url, '_blank', 'noopener');
  else throw new Error(`Not an address that can be opened: ${url}`);
}

/** Calls the number. The browser does not tell whether somebody answers, or whether there is a telephone at all. */
export function call(number: string): void {
  openSystem(`tel:${encodeURI(number).replaceAll('#', '%23')}`);
}

/** Hears the address the app was opened with, when it carries something to act on. */
export function onOpenUrl(listener: (url: string) => void): void {
  if (location.search) listener(location.href);
}
