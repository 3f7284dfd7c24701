/** The library's version. The page's root element carries it too, where the about box reads it. */
export const version = '4.85.0';

globalThis.document?.documentElement.setAttribute('data-voskix-version', version);
