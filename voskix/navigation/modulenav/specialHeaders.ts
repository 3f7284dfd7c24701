// The headers that are no links: the switcher, the search and the settings button.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import type { ModuleNav } from './ModuleNav';

const headerOf = (part: HTMLElement | undefined): JQuery => $(part ?? []).closest('.accordion-header');

/** Gives a header the focus that the accordion moves to it. */
export function focusHeader(nav: ModuleNav, header: JQuery, focusAsUsual: () => void): void {
  const { accordionAPI: accordion, searchEl } = nav;
  const isExpanded = nav.settings.displayMode === 'expanded';
  if (header.hasClass('module-nav-switcher')) {
    header.find(isExpanded ? '.dropdown:not([hidden])' : '.module-btn button')[0]?.focus();
    return;
  }
  // The accordion takes any button for an expander, and would then aim at one that is hidden or clears the search.
  const staysOnExpanders =
    isExpanded && !header.is(headerOf(searchEl)) && accordion?.originalSelection?.is('.btn');
  if (accordion && !staysOnExpanders) accordion.originalSelection = header.children('a');
  focusAsUsual();
}

export function bindSpecialHeaders(nav: ModuleNav): void {
  const { accordionEl, searchEl, settingsEl, switcherEl } = nav;
  // A click into the search must not take the selection from the present page.
  nav.listen(
    $(accordionEl ?? []),
    'beforeselect.accordion-events',
    (_event, link: JQuery) => link.length > 0,
  );
  // The filter would hide the very field that is being typed into.
  nav.listen($(searchEl ?? []), 'filtered.accordion-events', () => {
    headerOf(searchEl).add(headerOf(switcherEl)).removeClass('filtered');
  });

  // The tooltip of the settings would cover their menu.
  const settingsHeader = headerOf(settingsEl);
  nav.listen(settingsHeader, 'beforeshow.accordion-events', () => !nav.settingsAPI?.menuAPI?.isOpen);
  nav.listen($(settingsEl ?? []), 'beforeopen.accordion-events', () => {
    controlOf(settingsHeader, 'tooltip')?.hide();
  });
}
