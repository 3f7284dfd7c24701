// The breadcrumb under the title: one entry for each level.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { escapeHTML } from '../../core/escape';
import '../breadcrumb/Breadcrumb';
import type { BreadcrumbEntry } from '../breadcrumb/Breadcrumb';
import { keepingFocus } from './focus';
import type { Header } from './Header';
import { removeRow } from './rows';

/**
 * Going to the current level does nothing, and level 0 starts afresh with the present settings. In
 * between it drills up one level at a time: from four levels to level 1 takes two steps, until two
 * titles are left. The loop relies on `drillup` shortening `levelsDeep`.
 */
function goUpTo(header: Header, level: number): void {
  if (level === header.levelsDeep.length - 1) return;
  if (level === 0) header.reset(header.settings);
  else while (header.levelsDeep.length - 1 > level) header.drillup();
}

export function getCurrentBreadcrumbData(this: Header): BreadcrumbEntry[] {
  const taken = new Set<string>();
  return this.levelsDeep.map((title, level) => {
    const name = `header-breadcrumb-${title.replace(' ', '-').replaceAll('<', '').toLowerCase()}`;
    // Two levels may have the same title, and the trail refuses a second entry with the same id.
    const id = taken.has(name) ? `${name}--${level}` : name;
    // Two levels called "Jobs", at 0 and 2, get the ids `header-breadcrumb-jobs` and
    // `header-breadcrumb-jobs--2`.
    taken.add(id);
    const current = level === this.levelsDeep.length - 1;
    return { content: escapeHTML(title), current, id, callback: () => goUpTo(this, level) };
  });
}

export function buildBreadcrumb(this: Header): void {
  const { useAlternate } = this.settings;
  // Runs what `leaving` holds for the breadcrumb before the search below, so that the search sees
  // the header as that call leaves it.
  this.leaving.get('breadcrumb')?.();
  this.element.addClass(useAlternate ? 'has-alternate-breadcrumb' : 'has-breadcrumb');
  this.breadcrumb = this.element.find('.breadcrumb');
  if (!this.breadcrumb.length) {
    this.breadcrumb = $('<nav role="navigation" class="breadcrumb hidden">')
      .appendTo(this.element)
      .breadcrumb({
        breadcrumbs: this.getCurrentBreadcrumbData(),
        style: useAlternate ? 'alternate' : 'default',
      });
    this.breadcrumbAPI = controlOf(this.breadcrumb, 'breadcrumb');
  }
  // Needed also when the element was found and not created, since its entries may be those of an
  // earlier state.
  this.adjustBreadcrumb();
}

/**
 * Hands over the whole list of entries anew, so the callbacks and the current mark fit the present
 * levels. Without a breadcrumb control it changes nothing.
 */
export function adjustBreadcrumb(this: Header): void {
  keepingFocus(this, () => this.breadcrumbAPI?.updated({ breadcrumbs: this.getCurrentBreadcrumbData() }));
}

export function removeBreadcrumb(this: Header): void {
  removeRow(this, 'breadcrumb', this.breadcrumb, () => {
    this.breadcrumb = this.breadcrumbAPI = undefined;
  });
}
