// The rows under the toolbar: the tab bar, the wizard, and how any row leaves.
import $ from 'jquery';
import { transitionEndName } from '../../core/animation';
import { controlOf } from '../../core/Control';
import '../../lists/tabs/Tabs';
import '../../lists/wizard/Wizard';
import { keepingFocus } from './focus';
import type { Header } from './Header';

/** A row is named after the control that stands on it. */
export type RowName = 'breadcrumb' | 'tabs' | 'wizard';

/** The longest that a row takes to leave. */
const LEAVE_MS = 300;
const DETAIL_PANELS = '#header-tabs-level-1, #header-tabs-level-2';
const SAMPLE_TABS = `
  <div class="tab-container header-tabs"><ul class="tab-list" role="tablist">
    <li class="tab"><a role="tab" href="#header-tabs-home">Voskix | Patterns</a></li>
    <li class="tab"><a role="tab" href="#header-tabs-level-1">Level 1 Detail</a></li>
    <li class="tab"><a role="tab" href="#header-tabs-level-2">Level 2 Detail</a></li>
  </ul></div>`;
const SAMPLE_WIZARD = `
  <div class="wizard"><div class="wizard-header"><div class="bar">
    <div class="completed-range"></div>
    <a href="#" class="tick current"><span class="label">Context Apps</span></a>
    <a href="#" class="tick"><span class="label">Utility Apps</span></a>
    <a href="#" class="tick"><span class="label">Inbound Configuration</span></a>
    <a href="#" class="tick"><span class="label">OID Mapping</span></a>
  </div></div></div>`;

/** Lets a row fade, and then ends its control and its markup. */
export function removeRow(header: Header, name: RowName, row: JQuery | undefined, forget: () => void): void {
  if (!row || header.leaving.has(name)) return;
  header.element.removeClass(`has-${name} has-alternate-${name}`);
  const finish = (): void => {
    cancel();
    header.off(`.${name}-header`);
    header.leaving.delete(name);
    keepingFocus(header, () => {
      controlOf(row, name)?.destroy();
      row.remove();
    });
    forget();
  };
  const cancel = header.after(LEAVE_MS, finish);
  header.on(`${transitionEndName()}.${name}-header`, finish);
  header.leaving.set(name, finish);
  if (row.is(':hidden')) finish();
  else row.addClass('is-leaving');
}

/** The header's own row of that kind, or else a new one. One that is still leaving goes first. */
function rowOf(header: Header, name: RowName, selector: string, markup: string): JQuery {
  header.leaving.get(name)?.();
  const found = header.element.find(selector);
  const row = found.length ? found : $(markup.trim()).appendTo(header.element);
  return row.toggleClass('alternate', header.settings.useAlternate);
}

export function buildTabs(this: Header): void {
  this.tabsContainer = rowOf(this, 'tabs', '.tab-container', SAMPLE_TABS);
  this.element.addClass(this.settings.useAlternate ? 'has-alternate-tabs' : 'has-tabs');
  $(DETAIL_PANELS).removeAttr('style');
  this.tabsContainer.tabs({ containerElement: '#maincontent' });
}

export function removeTabs(this: Header): void {
  removeRow(this, 'tabs', this.tabsContainer, () => {
    this.tabsContainer = undefined;
    $(DETAIL_PANELS).css('display', 'none');
  });
}

export function buildWizard(this: Header): void {
  this.wizard = rowOf(this, 'wizard', '.wizard', SAMPLE_WIZARD);
  this.element.addClass('has-wizard');
  this.wizard.wizard();
}

export function removeWizard(this: Header): void {
  removeRow(this, 'wizard', this.wizard, () => {
    this.wizard = undefined;
  });
}
