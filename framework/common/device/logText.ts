const MAX_LENGTH = 1000;
const HIDDEN = '***';

/** "cs" is the client secret in a gateway's credential record. */
const SECRET_NAME = /authorization|token|passw|secret|^cs$/i;
const NAMES = '[\\w-]*(?:authorization|token|passw|secret)[\\w-]*|cs';
/**
 * Matches a secret member of JSON, also of JSON that stands as a text in other JSON, where a backslash goes before
 * each quote.
 */
const JSON_MEMBER = new RegExp(`(\\\\?"(?:${NAMES})\\\\?"\\s*:\\s*\\\\?")(?:[^"\\\\]|\\\\.)*`, 'gi');
/** Matches a secret parameter of an address or a form. */
const PARAMETER = new RegExp(`((?:^|[?&#\\s])(?:${NAMES}|code)=)[^&#\\s"]*`, 'gi');
const CREDENTIALS = /\b(Basic|Bearer) +[\w+/=.~-]+/gi;
const USER_IN_ADDRESS = /(:\/\/)[^/@\s]+@/g;

/** Shortened first: a picture in base64 would keep the search busy. */
function cleanText(text: string): string {
  const clean = text
    .slice(0, MAX_LENGTH)
    .replace(JSON_MEMBER, `$1${HIDDEN}`)
    .replace(PARAMETER, `$1${HIDDEN}`)
    .replace(CREDENTIALS, `$1 ${HIDDEN}`)
    .replace(USER_IN_ADDRESS, '$1');
  return text.length > MAX_LENGTH ? `${clean}… (${text.length} characters)` : clean;
}

function cleanMember(name: string, value: unknown): unknown {
  if (value && SECRET_NAME.test(name)) return HIDDEN;
  return typeof value === 'string' ? cleanText(value) : value;
}

/** A value as it may stand in the log: without credentials, and not longer than a reader wants. */
export function logText(value: unknown): string {
  if (value instanceof Error) return cleanText(String(value));
  if (typeof value !== 'object' || value === null) return cleanText(String(value));
  try {
    return cleanText(JSON.stringify(value, cleanMember));
  } catch {
    return String(value); // a record that holds itself
  }
}
