import { isSafeUrl, LINKABLE } from '../../core/addresses';
import type { AnchorSettings } from '../settings';

export type LinkValues = Pick<AnchorSettings, 'url' | 'class' | 'target' | 'isClickable'>;

/** An address with a scheme, or one within the site. "host:8080" has no scheme. */
const IS_WHOLE = /^(?:(?:tel|sms):|[a-z][a-z\d+.-]*:(?!\d+(?:$|\/))|[/#?.])/i;

const IS_MAILBOX = /^[^\s/?#:@]+@[^\s/?#:@]+$/;

/**
 * A typed address as a link needs it: a bare host gets "http://", a mailbox "mailto:". One that would run code, or that a
 * link loses when the content is saved, is empty.
 */
export function fixLinkFormat(typed: string): string {
  const url = typed.trim();
  if (!url || !isSafeUrl(url)) return '';
  if (IS_WHOLE.test(url)) return LINKABLE.test(url) ? url : '';
  return (IS_MAILBOX.test(url) ? 'mailto:' : 'http://') + url;
}

/** The attributes that a link has beside its address. Null says that it has none of that name. */
export const linkAttributes = (values: LinkValues): Record<string, string | null> => ({
  class: values.class?.trim() || null,
  target: values.target?.trim() || null,
  contenteditable: values.isClickable ? 'false' : null,
});
