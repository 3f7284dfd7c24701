// The stack of titles: down into detail pages, and back up.
import { keepingFocus } from './focus';
import type { Header } from './Header';
import type { HeaderSettings } from './settings';

export function drilldown(this: Header, title: unknown): void {
  const { useBackButton, useBreadcrumb } = this.settings;
  const text = String(title ?? '');
  this.element.addClass('is-drilldown');
  // The page may have named the level that is left since it came.
  if (this.titleText.length) this.levelsDeep.splice(-1, 1, this.titleText.text());
  this.levelsDeep.push(text);
  this.titleText.text(text);
  if (useBackButton) this.buildTitleButton();
  if (!useBreadcrumb) return;
  if (this.breadcrumb && !this.leaving.has('breadcrumb')) this.adjustBreadcrumb();
  else {
    this.buildBreadcrumb();
    this.breadcrumb?.css({ display: 'block', height: 'auto' }).removeClass('hidden');
    this.breadcrumbAPI?.refresh();
  }
}

/** Goes up one level. The given title shows in place of that level's own, except at the top. */
export function drillup(this: Header, title?: string): void {
  const { levelsDeep: levels, settings } = this;
  this.element.removeClass('is-drilldown');
  if (levels.length > 1) levels.pop();
  if (levels.length > 1) {
    if (settings.useBreadcrumb) this.adjustBreadcrumb();
    this.titleText.text(title ?? levels.at(-1) ?? '');
    return;
  }
  keepingFocus(this, () => {
    if (settings.useBackButton) this.removeButton();
    if (settings.useBreadcrumb) this.removeBreadcrumb();
  });
  this.titleText.text(levels[0] ?? '');
  this.raise('drillTop');
}

/** Goes up to the top level. Of the rows and the title menu, those stay that the given settings ask for. */
export function reset<H extends Header>(this: H, wanted?: HeaderSettings): H {
  const wasBelow = this.levelsDeep.splice(1).length > 0;
  if (wasBelow) this.titleText.text(this.levelsDeep[0] ?? '');
  keepingFocus(this, () => {
    this.removeBreadcrumb();
    if (!wanted?.tabs?.length) this.removeTabs();
    if (!wanted?.wizardTicks?.length) this.removeWizard();
    if (!wanted?.usePopupmenu) this.removePopupmenu();
    this.removeButton();
  });
  this.raise('afterreset');
  return this;
}
