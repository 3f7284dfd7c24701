// The component library as others get it: one script in a plain page, beside jQuery and its own files.
import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { root } from '../tools/setup.mjs';
import { buildLibrary } from './testing/build';
import { Device } from './testing/Device';
import { pick, press } from './testing/hands';

// Pages that we never see rely on these names.
const words = (text: string): string[] => text.trim().split(/\s+/).sort();
/**
 * `words` sorts by character code, as the plain `sort()` in the test does, so the order in which
 * the names stand here does not matter. The test compares this list and `COMPONENTS` exactly: a
 * name added to the library fails it as much as one that is gone.
 */
const MEMBERS = words(`
  DOM Editors Formatters GroupBy HideFocus Initialize Locale Place RenderLoopItem Validation base
  breakpoints colors components debug defer env excel getColorStyleSheet keyboard longPress masks
  modalManager notificationManager number object personalization renderLoop setColors setTheme
  smoothScrollTo string theme uniqueIdCount utils version xss`);
const COMPONENTS = words(`
  About Accordion ActionSheet ApplicationMenu Autocomplete Bar Blockgrid Breadcrumb Bullet BusyIndicator
  Button ButtonSet Calendar CalendarToolbar Cards ColorPicker Column CompletionChart CompositeForm
  ContextualActionPanel Datagrid DatePicker Drag Dropdown EmptyMessage ExpandableArea FontPicker
  FontPickerStyle FormCompact Header Hyperlink Icon Line ListBuilder ListDetail ListFilter ListView Lookup
  MaskInput Message Modal ModuleNav ModuleNavSettings ModuleNavSwitcher MonthView MultiSelect MultiTabs
  Notification Pager Pie Popdown PopupMenu Radar SearchField Slider Sparkline Spinbox Splitter StepChart
  Stepprocess SwipeAction Tabs Tag TagList Textarea TimePicker Tmpl Toast Toolbar ToolbarFlex Tooltip Tree
  Treemap Validator VirtualScroll WeekView Wizard`);
/**
 * The test asks only that these be among the keys of `$.fn`, because jQuery keeps its own methods
 * there too. A new plugin therefore passes without an entry here.
 */
const PLUGINS = words(`
  about accordion actionsheet applicationmenu arrange autocomplete blockgrid breadcrumb button buttonset
  calendar cards chart colorpicker contextualactionpanel datagrid datepicker drag dropdown editor
  emptymessage expandablearea fileupload fontpicker formcompact header hierarchy homepage icon listbuilder
  listdetail listview lookup mask message modal modulenav modulenavsettings modulenavswitcher monthview
  multiselect multitabs notificationbadge pager place popover popupmenu scrollaction searchfield slider
  spinbox splitter stepchart stepprocess swaplist swipeaction tabs verticaltabs tag taglist textarea
  timepicker toast toolbar toolbarflex toolbarflexitem toolbarsearchfield tooltip trackdirty tree treemap
  validate virtualscroll weekview wizard initialize animateOpen animateClosed isAnimating changeIcon
  getIconName highlight unhighlight revealText clearable timer hideFocus isHiddenAtBreakpoint
  debouncedResize destroy closeChildren handleResize collapse expand scrollIntoView validation validateField
  isValid resetForm getField getMessage getMessages getErrorMessage addMessage removeMessage addError
  removeError`);

/**
 * The month in `new Date(2031, 2, 14)` counts from zero, so this is 14 March, which the German
 * page has to show as 14.03.2031. The second row has no date, so the column also has an empty
 * case. The `initialized` handler is bound before `initialize` runs, so it cannot miss the event,
 * and the grid and the chart are made only once it fires.
 */
const PLAIN_PAGE = `
  <label for="day">Tag</label><input id="day" class="datepicker">
  <div id="parts"></div>
  <div id="faults" style="height: 300px"></div>
  <script>
    const dataset = [{ name: 'Seal', value: 3, due: new Date(2031, 2, 14) }, { name: 'Bearing', value: 2 }];
    const columns = [
      { id: 'name', name: 'Part', field: 'name' },
      { id: 'due', name: 'Due', field: 'due', formatter: Vosk.Formatters.Date },
    ];
    $('body').one('initialized', () => {
      $('#parts').datagrid({ dataset, columns });
      $('#faults').chart({ type: 'pie', dataset: [{ data: dataset }] });
    }).initialize('de-DE');
  </script>`;

/**
 * Shared by both tests: `beforeAll` builds the library into it, and the React test adds its own
 * script beside that.
 */
let folder: string;
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'voskix-'));
  await buildLibrary(folder);
});
afterAll(() => rm(folder, { recursive: true }));

/** Opens a page that has the built library. `complaints` is what stands on its console. */
async function openPage(content: string) {
  const icons = await readFile(join(folder, 'icons.svg'), 'utf8');
  // jQuery stands before the library and the culture after it; the content comes last, so its
  // script finds them all loaded. The empty `data:` icon keeps the browser from asking for a
  // favicon, which the route below would look for in `folder`.
  const body = `<!doctype html>
    <html><head><meta charset="utf-8"><title>Depot</title>
      <link rel="icon" href="data:,">
      <link rel="stylesheet" id="stylesheet" href="dist/css/theme-new-light.css">
    </head><body>
      ${icons}
      <script src="jquery.js"></script>
      <script src="dist/voskix.min.js"></script>
      <script src="dist/cultures/en-US.js"></script>
      ${content}
    </body></html>`;
  // The trailing slash makes Node resolve from inside the `voskix` folder, so the page gets the
  // jQuery that code in that folder would get.
  const jQuery = createRequire(`${root}voskix/`).resolve('jquery');
  const device = await Device.unpack('about:blank', { screen: 'desktop' });
  const page = await device.openApp();
  // Callers get this very array and not a copy, so what the page reports later in a test still
  // lands in it. Both listeners are set before `goto`, and so catch errors of the first load as
  // well.
  const complaints: unknown[] = [];
  page.on('console', (message) => {
    if (message.type() !== 'info') complaints.push(message.text()); // React recommends its tools
  });
  page.on('pageerror', (error) => complaints.push(error));
  await page.route('https://depot.test/**', (route) => {
    // The split drops the leading slash and an optional `dist/`: `/dist/css/theme-new-light.css`
    // gives `css/theme-new-light.css`, and `/` gives an empty string, which means the page itself.
    const [, file] = new URL(route.request().url()).pathname.split(/^\/(?:dist\/)?/);
    if (!file) return route.fulfill({ body, contentType: 'text/html' });
    return route.fulfill({ path: file === 'jquery.js' ? jQuery : join(folder, file) });
  });
  await page.goto('https://depot.test/');
  return { page, complaints };
}

test('the built library has all its names, and works in a plain page in another language', async () => {
  const { page, complaints } = await openPage(PLAIN_PAGE);
  expect(await page.evaluate('Object.keys(Vosk).sort()')).toEqual(MEMBERS);
  expect(await page.evaluate('Object.keys(Vosk.components).sort()')).toEqual(COMPONENTS);
  expect(await page.evaluate('Object.keys($.fn)')).toEqual(expect.arrayContaining(PLUGINS));

  await page.getByRole('gridcell', { name: '14.03.2031' }).waitFor();
  await page.locator('#faults svg path').first().waitFor();
  // The label is matched by its start only, so further text in it does no harm. The key has to
  // open the calendar, since the `Heute` button is clicked next.
  await page.getByLabel(/^Tag/).press('ArrowDown');
  await page.getByRole('button', { name: 'Heute' }).click();
  // Today's date changes from run to run, so only its German form is checked, with one or two
  // digits for day and month.
  expect(await page.locator('#day').inputValue()).toMatch(/^\d\d?\.\d\d?\.\d{4}$/);
  await page.evaluate("Vosk.setTheme('theme-new-dark')");
  // A `link` in the head is never visible, and `waitFor` waits for visibility unless told
  // otherwise.
  await page.locator('link[href="dist/css/theme-new-dark.css"]').waitFor({ state: 'attached' });
  expect(complaints).toEqual([]);
});

/** Where the form of the React page shows its fields. */
const PLACES = {
  country: '#country-shdo > span',
  site: '#site-shdo > span',
  day: '#day',
  load: '[role=slider]',
  hours: '#hours',
  plan: '#plan-filename',
};
test('in a page that React draws in strict mode, the screen, the form and the state agree after each step', async () => {
  const input = new URL('testing/reactPage.tsx', import.meta.url).pathname;
  const rolldownOptions = { input, output: { entryFileNames: 'reactPage.js' } };
  // `emptyOutDir: false` keeps the library that `beforeAll` built into the same folder. The fixed
  // entry name, without a hash, is what the script tag below relies on.
  await build({
    configFile: false,
    logLevel: 'error',
    build: { outDir: folder, emptyOutDir: false, rolldownOptions },
  });
  const { page, complaints } = await openPage(
    '<main></main><script type="module" src="dist/reactPage.js"></script>',
  );
  const readForm = () =>
    page.evaluate((places) => {
      const shown = Object.entries(places).map(([name, place]) => {
        const part = document.querySelector(place);
        // Inputs give their `value` in the next line. For other elements `aria-valuenow` comes
        // first, as on the slider, and then the text of the last child. A missing element gives
        // undefined, which fails the comparison and not the reading.
        const text = part?.ariaValueNow ?? part?.lastChild?.textContent;
        return [name, part instanceof HTMLInputElement ? part.value : text];
      });
      // A `File` does not survive the way out of the page, so only its name is returned. A file
      // input without a choice sends a file with an empty name.
      const { plan, ...sent } = Object.fromEntries(new FormData(document.forms[0]));
      const held: unknown = JSON.parse(document.querySelector('output')?.textContent ?? 'null');
      return { shown: Object.fromEntries(shown), sent: { ...sent, plan: (plan as File).name }, held };
    }, PLACES);
  // `shown` and `sent` must match in full, while the state may hold more than these fields. The
  // file is passed apart because a page cannot fill a file input with a stored name: at first
  // `plan` shows `a.pdf` while the form sends an empty name.
  const agree = (job: Readonly<Record<string, string>>, chosenFile = '') =>
    expect.poll(readForm).toEqual({
      shown: job,
      sent: { ...job, plan: chosenFile },
      held: expect.objectContaining(job),
    });
  const open = (name: string) => page.getByRole('gridcell', { name }).click();

  // Each `Object.assign` below changes this one object, so it gathers the edits. By the time of
  // saving it expects France, Lille, 5/1/2031, a load of 100, 3 hours and `b.pdf`.
  const pump = { country: 'Germany', site: 'Kiel', day: '4/3/2031', load: '30', hours: '2', plan: 'a.pdf' };
  await open('Pump');
  await agree(pump);
  await page.getByRole('slider').press('End');
  await agree(Object.assign(pump, { load: '100' }));
  // Only the country is picked; the site has to follow from Kiel to Lille by itself.
  await pick(page, 'country', 'France');
  await agree(Object.assign(pump, { country: 'France', site: 'Lille' }));
  await page.getByRole('spinbutton').press('ArrowUp');
  await page.locator('#day').fill('5/1/2031');
  await page.locator('#day').press('Tab');
  await agree(Object.assign(pump, { hours: '3', day: '5/1/2031' }));
  await page.locator('#plan').setInputFiles({ name: 'b.pdf', mimeType: '', buffer: Buffer.from('') });
  await agree(Object.assign(pump, { plan: 'b.pdf' }), 'b.pdf');
  await press(page, 'Save');

  await open('Pump');
  // The saved `b.pdf` is still shown, but no file has been chosen since the form was opened anew,
  // so the name sent is empty again.
  await agree(pump);
  // Cancel has to discard this edit. Valve is opened in between, where its empty hours and plan
  // would give away values left over from Pump; then Pump must be back at a load of 100.
  await page.getByRole('slider').press('Home');
  await press(page, 'Cancel');
  await open('Valve');
  await agree({ country: 'France', site: 'Lille', day: '5/6/2031', load: '80', hours: '', plan: '' });
  await press(page, 'Cancel');
  await open('Pump');
  await agree(pump);
  await press(page, 'Cancel');

  const done = page.locator('#done');
  await page.getByRole('listitem').first().dragTo(done, { steps: 3 });
  await expect.poll(() => done.innerText()).toBe('Pump');
  await page.getByRole('tab', { name: 'Valve' }).click();
  expect(await page.getByRole('tabpanel').innerText()).toBe('5/6/2031');
  expect(complaints).toEqual([]);
});
