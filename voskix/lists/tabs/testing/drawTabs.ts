/*
 * Draws sets of tabs into the body for tests, and reads back what they show. `drawTabs` writes the
 * markup, puts it on a stage that goes away with the test, and makes the control on the stage's
 * first child, which the panels follow. As the stage registers its own removal, it can be drawn
 * only while a test runs.
 */
import $ from 'jquery';
import { onTestFinished } from 'vitest';
import type { Given } from '../../../core/settings';
import '../../../locale/english';
import { Tabs, type TabsSettings } from '../Tabs';

/** The markup of a set. Each tab is written as its id, and may have classes: "b.dismissible". */
export function tabsMarkup(tabs: readonly string[], type = ''): string {
  // `b.dismissible` becomes the id `b`, which also serves as text, panel id and field name, and
  // the class `dismissible` for the item.
  const parts = tabs.map((each) => each.split('.'));
  const items = parts.map(
    ([id, ...classes]) => `<li class="tab ${classes.join(' ')}"><a href="#${id}">${id}</a></li>`,
  );
  const panels = parts.map(([id]) => `<div class="tab-panel" id="${id}"><input name="${id}"></div>`);
  return `<div class="tab-container ${type}"><ul class="tab-list">${items.join('')}</ul></div>
    <div class="tab-panel-container">${panels.join('')}</div>`;
}

/** Puts markup into the page until the test ends. */
export function draw(markup: string): JQuery {
  const stage = $('<div>').html(markup).appendTo('body');
  // The controls go first, since jQuery's `remove` also drops the data kept for the elements.
  onTestFinished(() => void stage.destroy().remove());
  return stage;
}

export const drawTabs = (tabs: readonly string[], settings?: Given<TabsSettings>, type = ''): Tabs =>
  new Tabs(draw(tabsMarkup(tabs, type)).children().first(), settings);

export const textsOf = (elements: JQuery): string[] => [...elements].map((each) => each.textContent.trim());
/**
 * Gives one id where one panel shows, a list with commas for several, and an empty string for
 * none.
 */
export const shownPanel = (tabs: Tabs): string =>
  [...tabs.panels.filter('.is-visible')].map(({ id }) => id).join();
