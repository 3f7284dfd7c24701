/*
 * Drives the wizard through real elements, once with ticks from markup and once with ticks from
 * settings, and compares the classes, the filled width and the restored markup.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import { Wizard } from './Wizard';

const states = ({ ticks }: Wizard) => ticks.get().map((tick) => tick.className.replace('tick', '').trim());

test('takes over the ticks in the markup, follows clicks, and gives the markup back', () => {
  const markup = `<div class="wizard-header"><div class="bar"><div class="completed-range"></div>
    <a href="#" class="tick current">A</a><a href="#" class="tick">B</a>
    <a href="#" class="tick">C</a><a href="#" class="tick is-disabled">D</a></div></div>`;
  const wizard = new Wizard($('<div class="wizard">').html(markup).appendTo('body'));
  wizard.ticks[2]?.click();
  wizard.ticks[3]?.click();
  // Refuses one activation, so the click on A leaves C current.
  wizard.element.one('beforeactivate', () => false);
  wizard.ticks[0]?.click();
  // The activated position 2 outlasts this rebuild, although the markup names A as current.
  wizard.updated();
  expect(states(wizard)).toEqual(['complete', 'complete', 'current', 'is-disabled']);
  expect(wizard.element.find('[aria-current="step"]').text()).toBe('C');
  // Two of four ticks lie before the current one: 2 / 4 is 50%.
  expect(wizard.completedRange[0]?.style.width).toBe('50%');
  wizard.destroy();
  expect(wizard.element.html()).toBe(markup);
});

test('new ticks bring their own current one; labels are text and addresses checked', () => {
  const wizard = new Wizard($('<div>'), { ticks: [{ label: 'A' }, { label: 'B' }] });
  wizard.activate(1);
  // Given ticks clear the remembered position 1, so the state "current" decides. The script
  // address is turned into "#".
  wizard.updated({ ticks: [{ label: '<b>', href: 'javascript:go()', state: 'current' }, { label: 'D' }] });
  expect(states(wizard)).toEqual(['current', '']);
  expect([wizard.ticks.first().text(), wizard.ticks.attr('href')]).toEqual(['<b>', '#']);
});
