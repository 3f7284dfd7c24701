/*
 * Checks in a real browser, where layout can be measured, that the button for the next month stays
 * at one spot inside a narrow panel while twelve months pass by.
 */
import $ from 'jquery';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import '../../locale/english';
import { MonthView, type MonthViewSettings } from './MonthView';

const { innerWidth, innerHeight } = window;

test.each<Given<MonthViewSettings>>([{}, { inPage: true }, { showViewChanger: true }])(
  'in a side panel, with %j, the next month is one press away from each',
  async (settings) => {
    await page.viewport(430, 768); // a phone that has the long names of the months
    const panel = $('<div style="width: 280px"><div></div></div>').appendTo('body');
    const view = new MonthView(panel.children(), { month: 0, year: 2026, ...settings });
    onTestFinished(async () => {
      view.destroy();
      panel.remove();
      await page.viewport(innerWidth, innerHeight);
    });
    const places = Array.from({ length: 12 }, () => {
      // The button is looked up anew on each round and measured before its press, so twelve
      // positions are collected, January's first.
      const [next] = panel.find('.next');
      const { right, top } = next?.getBoundingClientRect() ?? new DOMRect();
      next?.click();
      return `${right}, ${top}`;
    });
    // One distinct position means that no month name, however long, moved the button or wrapped
    // the header.
    expect(new Set(places).size).toBe(1);
    expect(Number.parseFloat(places[0] ?? '')).toBeLessThanOrEqual(
      panel[0]?.getBoundingClientRect().right ?? 0,
    );
  },
);
