const RUNS_CODE = /^(?:javascript:|vbscript:|data:(?!image\/))/i;

/** Whether an address from data may be linked, opened or loaded: no script, and no "data:" but images. */
export function isSafeUrl(url: unknown): boolean {
  // Browsers skip blanks and control characters around and inside the scheme.
  return !RUNS_CODE.test(String(url ?? '').replace(/[\s\p{Cc}]/gu, ''));
}

/** The addresses that a link keeps when its markup is cleaned: within the site, and with a scheme that is known. */
export const LINKABLE =
  /^(?:(?:(?:f|ht)tps?|mailto|tel|callto|sms|cid|xmpp|matrix):|[^a-z]|[a-z+.-]+(?:[^a-z+.:-]|$))/i;

/** The address if it is safe, else the fallback. Inside a template it still needs `escapeHTML`. */
export const safeUrl = (url: unknown, fallback = ''): string =>
  isSafeUrl(url) ? String(url ?? '') : fallback;
