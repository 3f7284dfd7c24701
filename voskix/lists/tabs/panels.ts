// Creates panels, and loads those that come from a source or an address.
import $ from 'jquery';
import { isSafeUrl } from '../../core/addresses';
import { raise } from '../../core/raise';
import { sanitizeHTML } from '../../core/sanitize';
import { uniqueId } from '../../core/uniqueId';
import { linked } from './items';
import { linkPanel } from './markup';
import type { TabOptions } from './settings';
import { sourceUrl } from './sourceUrl';
import type { Tabs } from './Tabs';

/** A panel for an id. A loaded one also goes into the page, in place of the one that its tab had. */
export function createTabPanel(
  this: Tabs,
  id: string,
  content?: TabOptions['content'],
  isLoaded = false,
): JQuery {
  const panel = $('<div class="tab-panel">').attr('id', id.replaceAll('#', ''));
  panel.append(typeof content === 'string' ? sanitizeHTML(content) : (content ?? ''));
  if (!isLoaded) return panel;
  const anchor = this.getAnchor(id);
  // `remove()` gives back the elements it took out, so the tab's former panel leaves the page and
  // `this.panels` in one step.
  this.panels = this.panels.not(linked(anchor, 'panel-link').remove());
  linkPanel(this, anchor, panel.appendTo(this.container));
  return panel;
}

/**
 * Loads a panel, and returns false where nothing is to be loaded: without a source or an address,
 * with `lazyLoad` off, or for an address that `isSafeUrl` refuses. The panel itself comes later,
 * through `respond`.
 */
export function callSource(
  this: Tabs,
  href: string,
  anchor: JQuery = this.getAnchor(href),
  isUrl = false,
): unknown {
  const { source, sourceArguments, lazyLoad, ajaxOptions } = this.settings;
  if ((!isUrl && !source) || lazyLoad !== true || (isUrl && !isSafeUrl(href))) return false;
  this.container.triggerHandler('start');
  raise(this.container, 'requeststart');

  // Both tickets are drawn before the request goes out. An answer is dropped once the anchor's
  // ticket has lapsed, and it activates its tab only while the ticket of the set still holds.
  const [isCurrent, isLastChoice] = [this.ticket(anchor[0]), this.ticket(this)];
  const respond = (answer: string | null | undefined): void => {
    if (!isCurrent()) return;
    this.container.triggerHandler('complete');
    // A failed request ends here with null: the container has heard `complete`, but no panel is
    // made. The same goes for a tab that has left the set meanwhile.
    if (answer === null || answer === undefined || !this.anchors.is(anchor)) return;
    const markup = sanitizeHTML(answer);
    const hash = isUrl ? `#${uniqueId(anchor, 'tab', this.element.attr('id'))}` : href;
    // The new hash must be on the anchor first, because `createTabPanel` finds the anchor by it.
    if (isUrl) anchor.attr('href', hash);
    this.createTabPanel(hash, markup, true);
    if (isLastChoice()) this.activate(hash);
    this.ask('complete');
    this.raise('requestend', hash, markup);
  };
  // `url` stands after `ajaxOptions`, so the options can change the data type but not the address.
  const request = (url: string): unknown =>
    $.ajax({ dataType: 'html', ...ajaxOptions, url })
      .done(respond)
      .fail(() => respond(null));

  if (isUrl) return request(href);
  if (typeof source === 'function') return source(respond, href, sourceArguments);
  return typeof source === 'string' && request(sourceUrl(source, href));
}
