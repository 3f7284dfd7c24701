/*
 * Checks that controls which ask the page before a step wait when the answer is a promise. Each
 * entry of the table builds its control with that promise as the answer, starts the step, and
 * returns a function that looks whether the step was taken. The shared test calls this function
 * once while the promise is open and once after it has settled. Seven steps with three answers
 * make 21 tests.
 */
import $ from 'jquery';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { makeGrid, parts } from '../datagrid/testing/grids';
import { ListView } from './listview/ListView';
import { Stepprocess } from './stepprocess/Stepprocess';
import { moveTab } from './tabs/editing';
import { drawTabs, shownPanel } from './tabs/testing/drawTabs';
import { Tree } from './tree/Tree';
import { Wizard } from './wizard/Wizard';

// The steps reuse ids such as "a" and "b", so nothing may be left for the next case.
afterEach(() => void $('body').destroy().empty());

const inPage = (markup: string): JQuery => $(markup).appendTo('body');
/**
 * The handler returns the promise itself, so the control gets an answer that is still open.
 */
const refusable = (event: string, host: JQuery, answer: unknown): unknown => host.on(event, () => answer);

/** Each asks the page before a step. The result tells whether the step was taken. */
const STEPS: Readonly<Record<string, (answer: unknown) => () => boolean>> = {
  'the next step of a process': (answer) => {
    vi.spyOn(console, 'warn').mockReturnValue();
    const step = (name: string, classes = ''): string =>
      `<li class="js-step ${classes}"><a class="js-step-link" href="#${name}">${name}</a></li>`;
    const host =
      inPage(`<div><ul id="steps">${step('a', 'is-selected')}${step('b')}</ul><p id="a"></p><p id="b"></p>
      <button class="js-step-link-next"></button></div>`);
    new Stepprocess(host, { stepList: '#steps', beforeSelectStep: () => answer });
    host.find('button').trigger('click');
    return () => $('#b').is('.step-panel-active');
  },
  'a node of a tree': (answer) => {
    const dataset = [{ id: 'a', text: 'a' }];
    new Tree(inPage('<ul class="tree">'), { dataset, onBeforeSelect: () => answer });
    $('#a').trigger('click');
    return () => $('#a').is('.is-selected');
  },
  'the end of a tab': (answer) => {
    const tabs = drawTabs(['a', 'b']);
    refusable('beforeclose', tabs.element, answer);
    tabs.remove('a');
    return () => !tabs.getAnchor('a').length;
  },
  'the move of a tab': (answer) => {
    const [from, to] = [drawTabs(['a', 'b']), drawTabs(['c'])];
    // The question goes to the tabs that lose "a", and the result is read from those that receive
    // it.
    refusable('beforeclose', from.element, answer);
    moveTab(from, to, 'a', true);
    return () => shownPanel(to) === 'a';
  },
  'the activation of a row': (answer) => {
    const template = '<ul>{{#dataset}}<li>{{name}}</li>{{/dataset}}</ul>';
    const list = new ListView(inPage('<div>'), { dataset: [{ name: 'a' }], template });
    refusable('beforeactivate', list.element, answer);
    list.activateItem(0);
    return () => list.rows.is('.is-activated');
  },
  'a tick of a wizard': (answer) => {
    const wizard = new Wizard(inPage('<div>'), { ticks: [{ label: 'A' }, { label: 'B', href: '#b' }] });
    refusable('beforeactivate', wizard.element, answer);
    wizard.ticks[1]?.click();
    // The tick has to be current and its link followed, so a half-done step does not count.
    return () => wizard.currentIndex === 1 && location.hash === '#b';
  },
  'a row of a grid': (answer) => {
    const columns = [{ id: 'name', field: 'name' }];
    const grid = makeGrid({ columns, dataset: parts(2), selectable: 'single', onBeforeSelect: () => answer });
    grid.selectRow(1);
    return () => grid.selectedRows().length > 0;
  },
};

describe.each(Object.entries(STEPS))('%s', (_name, ask) => {
  test.each([
    ['yes', () => true, true],
    ['no', () => false, false],
    ['a failure', () => Promise.reject(new Error('not saved')), false],
  ])('waits for the answer, which is %s', async (_answer, give, isTaken) => {
    // Removes a "#b" that an earlier wizard case left in the address, which would count as a
    // followed link.
    history.replaceState(null, '', location.pathname);
    let decide = (): void => {};
    const answer = new Promise<unknown>((resolve) => {
      // The answer is made only when decide is called. A rejected promise passed to resolve makes
      // the outer one reject too, so "a failure" arrives as a rejection.
      decide = () => resolve(give());
    });
    const wasTaken = ask(answer);
    expect(wasTaken()).toBe(false);
    decide();
    // Gives the promise callbacks time to run before the second look.
    await new Promise((done) => setTimeout(done, 5));
    expect(wasTaken()).toBe(isTaken);
  });
});
