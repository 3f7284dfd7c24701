// What a user has done and what a page has set by call outlast `initialize`, and a setting that is about something else.
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import '../components';
import '../css/index.css';
import { type ControlName, controlOf } from '../core/Control';
import { handlersOf } from '../core/handlers';
import '../locale/english';
import '../page/findComponents';
import '../page/listeners';
import { catalogue } from './catalogue';
import { SAMPLE_DATA } from './Example';
import { createControl, drawStage, settingsOf } from './stage';
import { seen } from './testing/seen';

/**
 * Awaited at the top, so that every example is there before the first test looks one up by its
 * control name.
 */
const examples = await Promise.all([...catalogue.values()].map((load) => load()));
afterEach(() => void $('body').destroy().empty());

/**
 * Clicks the match at `place`, counted from 0. If there is none, nothing happens and nothing is
 * thrown. An act that consists of one such press then leaves the page unchanged, which the test
 * reports.
 */
const press = (root: JQuery, selector: string, place = 0): void =>
  root.find<HTMLElement>(selector).get(place)?.click();

/** An act by hand or by call in the first example of each control. */
const ACTS: { [K in ControlName]?: (control: VoskControls[K], host: JQuery) => unknown } = {
  accordion: (accordion) => accordion.filter(accordion.headers.last()),
  applicationmenu: (menu) => menu.openMenu(),
  autocomplete: (_field, host) => host.val('Pump'),
  blockgrid(_blocks, host) {
    press(host, 'input');
    press(host, '.pager-next button');
  },
  breadcrumb: (trail) => trail.add({ content: 'New', id: 'new', current: true }, true),
  button: (button) => Object.assign(button, { disabled: true }),
  buttonset: (set) => set.add({ text: 'New' } as never, true),
  calendar(calendar, host) {
    press(host, '.next');
    press($('body'), '.calendar-event-types label');
    calendar.addEvent({ subject: 'New' });
  },
  cards: (cards, host) => cards.select(host.find('.card').eq(1)),
  busyindicator: (busy) => busy.activate(),
  chart: (_chart, host) => press(host, '.chart-legend-item'),
  circlepager: (carousel) => carousel.next(),
  colorpicker: (picker) => picker.setColor('#888b94'),
  datagrid(grid) {
    grid.selectRow(1);
    grid.setSortColumn('name', false);
  },
  datepicker: (picker) => picker.setValue(new Date(2024, 2, 5)),
  dropdown: (dropdown, host) => dropdown.selectOption(host.find('option').last()),
  editor: (editor) => editor.toggleSource(),
  expandablearea: (area) => area.toggle(),
  fieldfilter: (field) => field.setFilterType(field.ddApi?.element.find('option').last().val() ?? ''),
  header: (header) => header.drilldown('Pump'),
  hierarchy: (_chart, host) => press(host, '#ada-brandt .btn'),
  homepage: (page) => page.setEdit(true),
  listbuilder: (_builder, host) => press(host, '[data-action="add"]'),
  listview(list, host) {
    list.select(list.rows.eq(1));
    press(host.parent(), '.pager-next button');
  },
  lookup: (_lookup, host) => host.val('4711'),
  mask: (_mask, host) => host.val('12/'),
  modulenav(nav) {
    nav.setDisplayMode('expanded');
    nav.setShowDetailView(true);
  },
  monthview: (month) => month.selectDay(new Date(2024, 2, 5)),
  // The choice is made through the dropdown that stands on the same host.
  multiselect: (_field, host) => controlOf(host, 'dropdown')?.selectOption(host.find('option').last()),
  notificationbadge: (badge) => badge.hide(),
  pager: (pager) => pager.setActivePage(5),
  searchfield: (_field, host) => host.val('Pump').trigger('input'),
  slider: (slider) => slider.setValue(33),
  spinbox: (spinbox) => spinbox.updateVal(3),
  splitter: (_splitter, host) => press(host, 'button'),
  stepprocess: (process) => process.goToNextStep(),
  swaplist(_lists, host) {
    press(host, 'li');
    press(host, 'button:visible');
  },
  tabs(tabs, host) {
    tabs.add('new', { name: 'New', content: 'x' });
    press(host, '.tab a', 1);
  },
  tag: (tag) => tag.disable(),
  taglist: (tags) => tags.add({ content: 'New' }),
  textarea: (_field, host) => host.val('Leaks').trigger('input'),
  timepicker: (_picker, host) => host.val('3:00 AM').trigger('change'),
  toolbar: (toolbar) => toolbar.disable(),
  toolbarflex: (_toolbar, host) => press(host, 'button:visible', 1),
  trackdirty: (_field, host) => host.val('Leaks').trigger('change'),
  tree(tree, host) {
    tree.toggleNode(host.find('.folder > a').first());
    tree.selectNode(host.find('a').eq(1));
  },
  weekview: (_week, host) => press(host, '.next'),
  wizard: (wizard) => wizard.activate(2),
};
/** Controls that go back to their settings whenever they get one: `initialize` alone leaves them as they are. */
const BEGIN_ANEW = new Set<string>([
  ...['breadcrumb', 'circlepager', 'header', 'hierarchy', 'listbuilder', 'listview', 'pager', 'slider'],
  ...['splitter', 'stepprocess', 'tag', 'trackdirty'],
]);
/**
 * Goes into each snapshot alike, so that states which come and go, such as focus and animation, do
 * not count as a difference.
 */
const PASSING = /ripple|hide-focus|has-tooltip|focus|is-active|animate|normal-rowheight/;

/**
 * A plain pause that watches nothing. Whatever a control still does after it falls into the next
 * snapshot and shows up as a difference there.
 */
const settled = (ms = 200) => new Promise((done) => setTimeout(done, ms));
/** The handlers on what all controls of a page share. */
const shared = (): number =>
  [window, document, document.documentElement, document.body]
    .flatMap((target) => Object.values(handlersOf(target) ?? {}).flat())
    .filter(({ namespace }) => !String(namespace).includes('again')).length;

test.each(Object.entries(ACTS))('%s', async (name, act) => {
  // Lets jQuery's effects jump to their end. The pauses below are for what runs on timers or in
  // CSS.
  $.fx.off = true;
  await page.viewport(1280, 900);
  const example = examples.find(({ control }) => control === name);
  if (!example) return expect.fail('no example');
  const { stage, host } = drawStage(example, SAMPLE_DATA);
  stage.appendTo('body');
  const control = createControl(example, host, settingsOf(example, SAMPLE_DATA));
  stage.initialize('en-US');
  await settled();
  const first = seen(PASSING);
  await (act as (control: unknown, host: JQuery) => unknown)(control, host);
  // Whoever is elsewhere stays there.
  $('<button type="button">Next</button>').appendTo('body').trigger('focus');
  await settled(600);
  const [done, handlers] = [seen(PASSING), shared()];
  // Proves that the act did something. Without this, an act that misses its target would pass all
  // that follows, since an untouched page is easily kept.
  expect(done).not.toEqual(first);

  stage.initialize('en-US');
  await settled();
  // The second start may change neither what is seen nor the number of shared handlers.
  expect([seen(PASSING), shared()]).toEqual([done, handlers]);
  if (BEGIN_ANEW.has(name)) return;
  // An update that names only a setting called `unrelated` must leave the user's doing alone, just
  // like the restart. Controls in `BEGIN_ANEW` have returned before this point, as any update
  // takes them back to their settings.
  control?.updated({ unrelated: true });
  await settled();
  expect([seen(PASSING), shared()]).toEqual([done, handlers]);
});
