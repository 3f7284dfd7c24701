/** Says of a message what it is about: "Out of range: -5 to 5 V". */
export const withDetail = (message: string, detail: string | null | undefined): string =>
  detail ? `${message.replace(/\.$/, '')}: ${detail}` : message;
