// One leaf of a hierarchy: its markup and its state.
import $ from 'jquery';
import { type AutomationAttributes, addAttributes, attributeValues } from '../../core/attributes';
import '../../core/icons';
import { sanitizeHTML, stripTags } from '../../core/sanitize';
import { Tmpl } from '../../core/Tmpl';
import { translate } from '../../locale/translate';
import { startMenu } from './actions';
import type { Hierarchy } from './Hierarchy';
import { putRecord, recordOf } from './records';
import type { LeafRecord } from './settings';

/**
 * Fills the template with the record and returns the markup of its first element; further elements
 * beside it are dropped. A missing template gives an empty string.
 */
export function getTemplate(this: Hierarchy, record: LeafRecord): string {
  const template = document.getElementById(stripTags(this.settings.templateId))?.innerHTML ?? '';
  // Sanitizing comes after the filling in, so the record's values pass through it together with
  // the template.
  const markup = sanitizeHTML(Tmpl.compile(`{{#dataset}}${template}{{/dataset}}`, { dataset: record }));
  // The leaf is still a string at this point, so `startMenu` is handed to `after` and not called
  // directly.
  this.after(1, () => startMenu(this, record));
  return $('<div>').html(markup).children().first().prop('outerHTML') ?? '';
}

/** Makes a record's leaf, and notes it under its id. */
export function drawLeaf(self: Hierarchy, record: LeafRecord): JQuery {
  const leaf = $(self.getTemplate(record));
  // A `tabindex` that the template sets is kept.
  leaf.not('[tabindex]').attr('tabindex', 0);
  leaf
    .find('.btn')
    .filter((_index, toggle) => !toggle.textContent.trim() && !toggle.hasAttribute('aria-label'))
    .attr('aria-label', translate('ExpandCollapse'));
  self.leaves.set(String(record.id), leaf);
  return leaf;
}

/**
 * Brings a leaf's record and its buttons into line. The steps run from weak to strong: children or
 * "add" expand the record, a missing state is then filled in, and an explicit "expand" or
 * "collapse" overrides both.
 */
export function updateState(
  this: Hierarchy,
  target: JQuery | HTMLElement,
  isRoot?: boolean,
  given?: LeafRecord | null,
  action?: 'add' | 'expand' | 'collapse',
): void {
  const leaf = $(target);
  const record = recordOf(leaf);
  // The given record is copied just once, while the leaf has no id yet, so later calls keep the
  // state gathered since. `record` is the object that `putRecord` fills, so the next lines see the
  // copied fields.
  if (given && record.id === undefined) putRecord(leaf, given);
  if (record.children?.length || action === 'add') record.isExpanded = record.isLoaded = true;
  if (isRoot) record.isRootNode = record.isLoaded = true;
  record.isExpanded ??= !!record.children;
  if (action === 'expand' || action === 'collapse') record.isExpanded = action === 'expand';

  const { isExpanded } = record;
  // The icon is more than decoration: a press is classified by its name, so caret-right reports
  // "forward" and caret-up "collapse".
  const openIcon = this.isPagingLayout() ? 'caret-right' : 'caret-up';
  // A button that leads to another page or back to an ancestor does not open a list in place, so
  // its `aria-expanded` is removed by the null below.
  const leadsAway = isExpanded && (this.isPagingLayout() || leaf.hasClass('ancestor'));
  const toggles = leaf.find('.btn').changeIcon(isExpanded ? openIcon : 'caret-down');
  toggles.toggleClass('btn-expand', isExpanded).toggleClass('btn-collapse', !isExpanded);
  toggles.attr('aria-expanded', leadsAway ? null : String(isExpanded));
  toggles.toggleClass('btn-hidden', !!(record.isLeaf || record.isRootNode));
  // This undoes what the earlier steps may have set for a record that is declared a leaf.
  if (record.isLeaf) record.isLoaded = record.isExpanded = false;
  if (this.isPagingLayout()) record.parentDataSet = this.settings.dataset;
}

/**
 * Gives the attributes unchanged without a suffix. With "-menu", a value "x" becomes "x-menu", and
 * a list stays a list while a single attribute stays single.
 */
export function getAutomationAttributes(
  this: Hierarchy,
  { attributes }: LeafRecord,
  suffix?: string,
): AutomationAttributes | undefined {
  if (!attributes || !suffix) return attributes;
  const entries = Object.entries(attributeValues(this, attributes));
  const copies = entries.map(([name, value]) => ({ name, value: value + suffix }));
  return Array.isArray(attributes) ? copies : copies[0];
}

export function setAutomationAttributes(this: Hierarchy): void {
  for (const leaf of this.leaves.values()) {
    const { attributes } = recordOf(leaf);
    addAttributes(leaf, this, attributes, 'hierarchy-leaf');
    // The buttons are found by classes that `updateState` sets, so it must have run for a leaf
    // before this does.
    addAttributes(leaf.find('.btn-expand, .btn-collapse'), this, attributes, 'hierarchy-btn-toggle');
  }
}
