/*
 * Checks how controls behave while the page's answer to a question, or the content they asked for,
 * is still on its way. Two tables supply the cases: an entry draws a control and hands back two
 * functions, one that acts as a user or caller would and one that reads the outcome from the page
 * or the control. The shared test bodies hold the promise or callback themselves, so they decide
 * when the answer arrives and what happens before it. Three single tests at the end cover
 * questions that overlap. The cases share one document, so what they leave in the body or the
 * address has to be cleared in between.
 */
import $ from 'jquery';
import { afterEach, describe, expect, test, vi } from 'vitest';
import type { Datagrid } from '../datagrid/Datagrid';
import { formatters } from '../datagrid/formatters';
import { makeGrid, parts } from '../datagrid/testing/grids';
import { editorOf } from '../editor/testing/editorOf';
import { ListView } from '../lists/listview/ListView';
import { Stepprocess } from '../lists/stepprocess/Stepprocess';
import { moveTab } from '../lists/tabs/editing';
import { drawTabs, shownPanel } from '../lists/tabs/testing/drawTabs';
import { Tree } from '../lists/tree/Tree';
import { Wizard } from '../lists/wizard/Wizard';
import { Accordion, type AccordionSettings } from '../navigation/accordion/Accordion';
import { Cards } from '../navigation/cards/Cards';
import { ExpandableArea } from '../navigation/expandablearea/ExpandableArea';
import { Homepage } from '../navigation/homepage/Homepage';
import '../page/Initialize';
import { Modal } from '../overlays/modal/Modal';
import type { Given } from './settings';

// Controls are destroyed while their elements are still in the body, and only then is the body
// emptied.
afterEach(() => void $('body').destroy().empty());

const inPage = (markup: string): JQuery => $(markup).appendTo('body');
type Ask = () => unknown;
/**
 * jQuery keeps a handler's return value as the event's result, so the promise that `ask` returns
 * becomes the answer to the event.
 */
const refusable = (event: string, host: JQuery, ask: Ask): unknown => host.on(event, ask);
const drawAccordion = (settings?: Given<AccordionSettings>): Accordion =>
  new Accordion(
    inPage(`<div class="accordion"><div class="accordion-header" id="a"><a href="#">A</a></div>
      <div class="accordion-pane"><div class="accordion-content">Text</div></div></div>`),
    settings,
  );

/**
 * The row starts without `expanded`, so a later true can only come from the click on its button.
 */
const drawBranch = (onExpandChildren: Ask): Datagrid =>
  makeGrid({
    columns: [{ id: 'name', field: 'name', formatter: formatters.Tree }],
    dataset: [{ name: 'a', children: [{ name: 'b' }] }],
    treeGrid: true,
    selectable: 'single',
    onExpandChildren,
  });

/** Each asks the page before a step. The results take the step, and tell whether it was taken. */
const STEPS: Readonly<Record<string, (ask: Ask) => [take: () => unknown, wasTaken: () => boolean]>> = {
  'the next step of a process': (ask) => {
    vi.spyOn(console, 'warn').mockReturnValue();
    const step = (name: string, classes = ''): string =>
      `<li class="js-step ${classes}"><a class="js-step-link" href="#${name}">${name}</a></li>`;
    const host =
      inPage(`<div><ul id="steps">${step('a', 'is-selected')}${step('b')}</ul><p id="a"></p><p id="b"></p>
      <button class="js-step-link-next"></button></div>`);
    // The handler is set after the constructor has run, so nothing that happens during the start
    // can add to the count of questions.
    new Stepprocess(host, { stepList: '#steps' }).settings.beforeSelectStep = ask as () => boolean;
    return [() => host.find('button').trigger('click'), () => $('#b').is('.step-panel-active')];
  },
  'a node of a tree': (ask) => {
    const dataset = [{ id: 'a', text: 'a' }];
    new Tree(inPage('<ul class="tree">'), { dataset, onBeforeSelect: ask as () => boolean });
    return [() => $('#a').trigger('click'), () => $('#a').is('.is-selected')];
  },
  'the end of a tab': (ask) => {
    const tabs = drawTabs(['a', 'b']);
    refusable('beforeclose', tabs.element, ask);
    return [() => tabs.remove('a'), () => !tabs.getAnchor('a').length];
  },
  'the move of a tab': (ask) => {
    // The two sets use different names, so ids do not clash once "a" has moved. The source is the
    // one asked, with the same event as for closing, and the target shows whether the move
    // happened.
    const [from, to] = [drawTabs(['a', 'b']), drawTabs(['c'])];
    refusable('beforeclose', from.element, ask);
    return [() => moveTab(from, to, 'a', true), () => shownPanel(to) === 'a'];
  },
  'the activation of a row': (ask) => {
    const template = '<ul>{{#dataset}}<li>{{name}}</li>{{/dataset}}</ul>';
    const list = new ListView(inPage('<div>'), { dataset: [{ name: 'a' }], template });
    refusable('beforeactivate', list.element, ask);
    return [() => list.activateItem(0), () => list.rows.is('.is-activated')];
  },
  'a tick of a wizard': (ask) => {
    const wizard = new Wizard(inPage('<div>'), { ticks: [{ label: 'A' }, { label: 'B', href: '#b' }] });
    refusable('beforeactivate', wizard.element, ask);
    // Both the index and the address must change: a link followed before the answer would show in
    // the hash alone.
    return [() => wizard.ticks[1]?.click(), () => wizard.currentIndex === 1 && location.hash === '#b'];
  },
  'a row of a grid': (ask) => {
    const columns = [{ id: 'name', field: 'name' }];
    const onBeforeSelect = ask as () => boolean;
    const grid = makeGrid({ columns, dataset: parts(2), selectable: 'single', onBeforeSelect });
    return [() => grid.selectRow(1), () => grid.selectedRows().length > 0];
  },
  'the end of a dialog': (ask) => {
    const modal = new Modal(inPage('<div class="modal">'));
    modal.open();
    refusable('beforeclose', modal.element, ask);
    return [() => modal.close(), () => !modal.visible];
  },
  'a section of an accordion': (ask) => {
    const accordion = drawAccordion();
    refusable('beforeexpand', accordion.element, ask);
    return [() => accordion.expand('a'), () => $('#a').is('.is-expanded')];
  },
  'the choice of a section': (ask) => {
    const accordion = drawAccordion();
    refusable('beforeselect', accordion.element, ask);
    return [() => $('#a a').trigger('click'), () => $('#a').is('.is-selected')];
  },
  'a card': (ask) => {
    const card = new Cards(
      inPage('<div class="card"><div class="card-header">Site</div><div class="card-pane">Quay</div></div>'),
      { expandableHeader: true },
    );
    refusable('beforeexpand', card.element, ask);
    return [() => card.open(), () => card.isOpen];
  },
  'a branch of a grid': (ask) => {
    const grid = drawBranch(ask);
    return [() => grid.dataRowNode(0).find('button')[0]?.click(), () => grid.rowData(0)?.expanded === true];
  },
  'the activation of a grid row': (ask) => {
    const grid = makeGrid({
      columns: [{ id: 'name', field: 'name' }],
      dataset: parts(2),
      selectable: 'mixed',
    });
    refusable('beforerowactivated', grid.element, ask);
    // The shared test calls this twice. A toggle carried out twice would end where it began, so
    // the second call has to be dropped while the first waits.
    return [() => grid.toggleRowActivation(1), () => grid.rowData(1)?._rowactivated === true];
  },
  'the removal of a widget': (ask) => {
    const host = inPage(
      '<div class="homepage"><div class="content"><div class="widget"><p class="widget-header"></p></div></div></div>',
    );
    new Homepage(host, { onBeforeRemoveCard: ask as () => boolean }).setEdit(true);
    return [() => host.find('.card-remove').trigger('click'), () => !host.find('.widget').length];
  },
  'the source view of an editor': (ask) => {
    const editor = editorOf('<p>a</p>');
    refusable('beforesourcemode', editor.element, ask);
    return [() => editor.toggleSource(), () => editor.sourceViewActive()];
  },
  'an expandable area': (ask) => {
    const area = new ExpandableArea(
      inPage(
        '<div class="expandable-area"><div class="expandable-header"></div><div class="expandable-pane"></div></div>',
      ),
    );
    refusable('beforeexpand', area.element, ask);
    return [() => area.open(), () => area.isExpanded()];
  },
};

// The 16 steps run against four answers, 64 tests in all.
describe.each(Object.entries(STEPS))('%s', (_name, draw) => {
  test.each([
    ['yes', () => true, true],
    ['yes after the page has started its controls anew', () => $('body').initialize().length > 0, true],
    ['no', () => false, false],
    ['a failure', () => Promise.reject(new Error('not saved')), false],
  ])('is asked for once, and waits for the answer, which is %s', async (_answer, give, isTaken) => {
    // The hash outlives the emptied body. Left at "#b" by an earlier case, it would meet half of
    // the wizard's condition in advance.
    history.replaceState(null, '', location.pathname);
    let decide = (): void => {};
    // The executor runs at once, so `decide` is the real one before any control is drawn. `give`
    // is called on deciding, not here.
    const answer = new Promise<unknown>((resolve) => {
      decide = () => resolve(give());
    });
    const ask = vi.fn(() => answer);
    const [take, wasTaken] = draw(ask);
    // The second call comes while the first question is open. `askOnce` returns early for the same
    // step about the same thing, hence one call and nothing taken yet.
    take();
    take();
    expect([ask.mock.calls.length, wasTaken()]).toEqual([1, false]);
    decide();
    // For a refusal the expected value is false from the start, so `waitFor` alone would pass at
    // once. The pause gives a step taken by mistake time to show.
    await new Promise((done) => setTimeout(done, 5));
    await vi.waitFor(() => expect(wasTaken()).toBe(isTaken));
  });
});

/** Each loads what it shows. The results ask for that, and tell what is shown. */
const LOADED: Readonly<Record<string, (source: (respond: (text: string) => void) => void) => [Ask, Ask]>> = {
  'a section of an accordion': (source) => {
    drawAccordion({ source: (_parts, proceed) => source(proceed) });
    return [() => $('#a a').trigger('click'), () => $('.is-expanded .accordion-content').text()];
  },
  'a tab': (source) => {
    const tabs = drawTabs(['a', 'b'], { source });
    // With the panel of "b" gone and the tabs refreshed, the text shown can come only from the
    // source.
    $('#b').remove();
    tabs.updated();
    return [() => tabs.activate('#b'), () => tabs.panels.filter('.is-visible').text()];
  },
};
test.each(Object.entries(LOADED))(
  '%s shows what comes after the page has started its controls anew',
  (_name, draw) => {
    // Stays an empty function if the source is never asked, and then the check of the text fails.
    let answer = (_text: string): void => {};
    const [take, shown] = draw((respond) => {
      answer = respond;
    });
    take();
    $('body').initialize();
    answer('Text');
    expect(shown()).toBe('Text');
  },
);

test('a dialog that is being saved closes with the answer, also if the page refuses Escape meanwhile', async () => {
  const modal = new Modal(inPage('<div class="modal">'));
  const save = vi.fn(() => Promise.resolve());
  // While the dialog is cancelled this gives false at once, and otherwise the promise of the save.
  // That promise resolves to undefined, which is no refusal, since `takeStep` stops only at false.
  modal.on('beforeclose', () => !modal.isCancelled && save());
  modal.open();
  modal.close();
  // A refusal given at once makes `askOnce` put the former, still waiting question back. The
  // save's answer therefore still counts, and the next `close` finds it waiting and does not save
  // a second time.
  modal.cancel();
  modal.close();
  expect(modal.visible).toBe(true);
  await vi.waitFor(() => expect(modal.visible).toBe(false));
  expect(save).toHaveBeenCalledOnce();
});

test('a row that two grids show is selected in both, while the page takes its time to allow that', async () => {
  // Both grids get the same array and so the same record. Questions are kept per control first and
  // per record second; kept by record alone, the second grid's question would displace the first
  // one's.
  const [dataset, onBeforeSelect] = [parts(1), () => Promise.resolve(true) as never];
  const grids = [1, 2].map(() => makeGrid({ dataset, selectable: 'multiple', onBeforeSelect }));
  for (const grid of grids) grid.selectRow(0);
  await vi.waitFor(() => expect(grids.map((grid) => grid.selectedRows().length)).toEqual([1, 1]));
});

test('a branch opens once its rows have come, also if its row was selected meanwhile', async () => {
  const grid = drawBranch(() => Promise.resolve());
  grid.dataRowNode(0).find('button')[0]?.click();
  // The selection concerns the same record as the expansion that is still waiting, and must not
  // make its answer go unheard.
  grid.selectRow(0);
  await vi.waitFor(() => expect(grid.rowData(0)?.expanded).toBe(true));
});
