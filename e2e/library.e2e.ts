// The component library as others get it: one script in a plain page, beside jQuery and its own files.
import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { root } from '../tools/setup.mjs';
import { buildLibrary } from './testing/build';
import { Device } from './testing/Device';

// Pages that we never see rely on these names.
const words = (text: string): string[] => text.trim().split(/\s+/).sort();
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

const pageWith = (icons: string): string => `<!doctype html>
  <html><head><meta charset="utf-8"><title>Depot</title>
    <link rel="icon" href="data:,">
    <link rel="stylesheet" id="stylesheet" href="dist/css/theme-new-light.css">
  </head><body>
    ${icons}
    <label for="day">Tag</label><input id="day" class="datepicker">
    <div id="parts"></div>
    <div id="faults" style="height: 300px"></div>
    <script src="jquery.js"></script>
    <script src="dist/voskix.min.js"></script>
    <script src="dist/cultures/en-US.js"></script>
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
    </script>
  </body></html>`;

test('the built library has all its names, and works in a plain page in another language', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'voskix-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  await buildLibrary(folder);
  const jQuery = createRequire(`${root}voskix/`).resolve('jquery');
  const body = pageWith(await readFile(join(folder, 'icons.svg'), 'utf8'));

  const device = await Device.unpack('about:blank', { screen: 'desktop' });
  const page = await device.openApp();
  const complaints: unknown[] = [];
  page.on('console', (message) => complaints.push(message.text()));
  page.on('pageerror', (error) => complaints.push(error));
  await page.route('https://depot.test/**', (route) => {
    const [, file] = new URL(route.request().url()).pathname.split(/^\/(?:dist\/)?/);
    if (!file) return route.fulfill({ body, contentType: 'text/html' });
    return route.fulfill({ path: file === 'jquery.js' ? jQuery : join(folder, file) });
  });
  await page.goto('https://depot.test/');

  expect(await page.evaluate('Object.keys(Vosk).sort()')).toEqual(MEMBERS);
  expect(await page.evaluate('Object.keys(Vosk.components).sort()')).toEqual(COMPONENTS);
  expect(await page.evaluate('Object.keys($.fn)')).toEqual(expect.arrayContaining(PLUGINS));

  await page.getByRole('gridcell', { name: '14.03.2031' }).waitFor();
  await page.locator('#faults svg path').first().waitFor();
  await page.getByLabel(/^Tag/).press('ArrowDown');
  await page.getByRole('button', { name: 'Heute' }).click();
  expect(await page.locator('#day').inputValue()).toMatch(/^\d\d?\.\d\d?\.\d{4}$/);
  await page.evaluate("Vosk.setTheme('theme-new-dark')");
  await page.locator('link[href="dist/css/theme-new-dark.css"]').waitFor({ state: 'attached' });
  expect(complaints).toEqual([]);
});
