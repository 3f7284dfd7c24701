// How a tag comes by its element, and what it reads from markup that was there before it.
import { escapeHTML } from '../../core/escape';
import { definedOnly } from '../../core/objects';
import { stripTags } from '../../core/sanitize';
import type { TagSettings } from './Tag';

export const tagStyles = ['default', 'neutral', 'secondary', 'error', 'alert', 'good', 'info'] as const;
export type TagStyle = (typeof tagStyles)[number];

/** The tag's own text for screen readers; those of its buttons are not meant. */
const audibleOf = (element: HTMLElement): Element | undefined =>
  [...element.querySelectorAll('.audible')].find((each) => !each.closest('.btn-dismissible, .btn-linkable'));

/**
 * The element of a tag: the given one if it is a whole tag, a new one around it if it is only the content, else a
 * new and empty one. An `id` that is used is taken out of the settings.
 */
export function tagElementOf(given: unknown, settings: Pick<TagSettings, 'id' | 'parent'>): HTMLElement {
  const source = given instanceof HTMLElement ? given : undefined;
  const tag = source?.querySelector('.tag-content') ? source : document.createElement('span');
  if (tag !== source) {
    if (source?.id) tag.id = source.id;
    else if (typeof settings.id === 'string' && settings.id) {
      tag.id = settings.id;
      delete settings.id;
    }
    tag.className = source?.className ?? '';
    tag.classList.add('tag');
    if (source) {
      source.removeAttribute('id');
      source.className = 'tag-content';
      source.before(tag);
      tag.append(source);
    } else if (settings.parent instanceof HTMLElement) settings.parent.append(tag);
  }
  const audible = audibleOf(tag);
  if (audible) tag.prepend(audible);
  return tag;
}

/** The settings that a tag's markup gives. What the markup does not show is left out. */
export function settingsInMarkup(tag: HTMLElement): Partial<TagSettings> {
  const shows = (name: string, part?: string): true | undefined =>
    tag.className.includes(name) || (part && tag.querySelector(part)) ? true : undefined;
  const text = tag.querySelector('.tag-content')?.textContent;
  const found: Partial<TagSettings> = {
    style: tagStyles.findLast((style) => tag.className.includes(style)),
    disabled: shows('is-disabled'),
    dismissible: shows('is-dismissible', '.btn-dismissible'),
    clickable: shows('is-linkable', '.btn-linkable'),
    href: stripTags(tag.querySelector('a')?.getAttribute('href')) || undefined,
    audibleContent: stripTags(audibleOf(tag)?.textContent) || undefined,
    // `content` is markup: a text that looks like markup must stay text.
    content: text && /<|&#?\w+;/.test(text) ? escapeHTML(text) : text,
  };
  return definedOnly(found);
}
