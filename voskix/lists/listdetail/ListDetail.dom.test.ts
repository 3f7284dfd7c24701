/*
 * Drives the layout through clicks, list events and pretended window widths. The helper layoutAt
 * builds a list and a layout around it, records which items reach the detail element, and returns
 * a state pair: detail shown, list disabled. Tests compare these pairs after each step.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import type { Given } from '../../core/settings';
import '../../locale/english';
import { ListView } from '../listview/ListView';
import { ListDetail, type ListDetailSettings } from './ListDetail';

/**
 * Sets the width first, because the handlers called next read it.
 */
const resize = (innerWidth: number) => {
  Object.assign(window, { innerWidth });
  $('body').triggerHandler('resize');
};
function layoutAt(width: number, given: Given<ListDetailSettings> = {}, parent = $('body')) {
  resize(width);
  const element = $(`<div class="list-detail">
    <div class="sidebar"><div class="listview"><ul><li>Pump</li><li>Fan</li></ul></div></div>
    <div class="main"><button><i class="icon"></i></button><button><i class="icon"></i></button></div>
  </div>`).appendTo(parent);
  // The list has to exist before the layout, which looks up its control while building.
  const list = new ListView(element.find('.listview'));
  const [back, toggle] = element.find('button');
  const main = element.find('.main');
  // Passed as elements and not as selectors, since a nested layout repeats the same classes.
  const parts = { listElement: list.element, detailElement: main, backElement: back, toggleElement: toggle };
  const layout = new ListDetail(element[0], { ...parts, ...given });
  const shown: string[] = [];
  main.on('activatescreen', (_event, item) => void shown.push($(item).text()));
  return {
    layout,
    list,
    back,
    toggle,
    main,
    shown,
    state: () => [element.hasClass('show-detail'), list.isDisabled],
  };
}
afterEach(() => void $('body').off('resize').empty());

test('on a phone an item shows its detail, and the back button the lists, nested ones too', () => {
  const { list, back, main, shown, state } = layoutAt(600);
  const nested = layoutAt(600, {}, main);
  // The outer layout was built before the nested one existed. Starting it again makes it collect
  // the nested layout, which its back button then closes.
  $('.list-detail').first().listdetail();
  // The nested layout stops the event, so the outer state stays as it was.
  nested.list.rows[0]?.click();
  expect([state(), nested.state()]).toEqual([
    [false, false],
    [true, true],
  ]);
  list.rows[1]?.click();
  // The detail is already shown, so this second event is ignored and "Pump" is not recorded.
  list.raise('drilldown', list.rows[0]);
  expect([state(), shown, $(back ?? []).find('.go-back').length]).toEqual([[true, true], ['Fan'], 1]);
  back?.click();
  expect([...state(), ...nested.state()]).toEqual([false, false, false, false]);
});

test('on a phone an item that is opened again stays the chosen one', () => {
  const { list, back, shown } = layoutAt(600);
  for (const _time of [1, 2]) {
    list.rows[1]?.click();
    back?.click();
  }
  expect([shown, list.getSelected().text()]).toEqual([['Fan', 'Fan'], 'Fan']);
});

test('with edge bleed the back button leads to the selected item, and the list follows the width', () => {
  const { list, back, state } = layoutAt(900, { edgeBleed: true, edgeBleedBreakpoint: 'tablet' });
  // Nothing is selected yet, so there is no detail to lead to.
  back?.click();
  expect(state()).toEqual([false, false]);
  list.select(0);
  back?.click();
  expect(state()).toEqual([true, true]);
  // 1100 is above the tablet breakpoint, so the list is usable beside the open detail; 900 is not,
  // and disables it again.
  resize(1100);
  expect(state()).toEqual([true, false]);
  resize(900);
  expect(state()).toEqual([true, true]);
});

test('the toggle hides the sidebar until the window is narrow; a destroyed layout hears nothing', () => {
  const { layout, list, toggle } = layoutAt(1100);
  const isHidden = () => $('.sidebar').hasClass('hidden');
  toggle?.click();
  expect(isHidden()).toBe(true);
  // A narrow window brings the sidebar back without a click on the toggle.
  resize(600);
  expect(isHidden()).toBe(false);
  layout.destroy();
  toggle?.click();
  expect([isHidden(), list.isControllingDetails]).toEqual([false, undefined]);
  // An idle instance has no list, which gives an empty string and not undefined.
  expect(new ListDetail().getCurrentSelectedListItem()).toBe('');
});
