/** The selector for a setting in which a bare word names a class as well as a kind of element. */
export const classOrSelector = (text: string): string =>
  /^[a-z][\w-]*$/i.test(text) ? `.${text}, ${text}` : text;
