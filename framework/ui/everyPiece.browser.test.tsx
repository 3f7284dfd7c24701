/*
 * Draws the pieces of the user interface in a real browser, with texts that are hard to fit, and
 * checks them from four sides: accessibility in each theme, size and place on a phone, stillness
 * while opening, and the colour of the focus ring. The first three walk through the table
 * `pieces`, where `open` replaces the piece before and taps what the entry names. `show` also
 * brings the opening animations to their end. Theme, direction and text size are set on the root
 * element, which the tests share, so they are taken back after each test.
 */
import 'voskix/css/index.css';
import { cleanup, render } from '@testing-library/react';
import axe from 'axe-core';
import type { ReactNode } from 'react';
import { startMenu } from 'tavrin-server/data/startMenu';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { theme } from 'voskix/themes/theme';
import { FeatureConstants } from '../common/constants';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { features } from '../common/facts/features';
import { OfflineSyncStatus } from '../common/utils/OfflineSyncStatus';
import { FilterChip } from './kit/buttons/FilterChip';
import { DateRangeSelector } from './kit/dates/DateRangeSelector';
import { DateTimePicker } from './kit/dates/DateTimePicker';
import { DateTimePickerPopup } from './kit/dates/DateTimePickerPopup';
import { MonthListPicker } from './kit/dates/MonthListPicker';
import { YearListPicker } from './kit/dates/YearListPicker';
import { AlertMessageDialog } from './kit/dialogs/AlertMessageDialog';
import { DialogWithCheckBox } from './kit/dialogs/DialogWithCheckBox';
import { ModalDialog } from './kit/dialogs/ModalDialog';
import { SortByDialog } from './kit/dialogs/SortByDialog';
import { Checkbox } from './kit/fields/Checkbox';
import { Dropdown } from './kit/fields/Dropdown';
import { FileInput } from './kit/fields/FileInput';
import { SwitchToggle } from './kit/fields/SwitchToggle';
import { Textbox } from './kit/fields/Textbox';
import { Section } from './kit/layout/Section';
import { SplitPane } from './kit/layout/SplitPane';
import { TabBar } from './kit/layout/TabBar';
import { ToolbarTitle } from './kit/layout/ToolbarTitle';
import { BusyIndicator } from './kit/notices/BusyIndicator';
import { EmptyStateComponent } from './kit/notices/EmptyStateComponent';
import { FieldHelperMessage } from './kit/notices/FieldHelperMessage';
import { ProgressBar } from './kit/notices/ProgressBar';
import { ToastActionCreator } from './kit/notices/ToastActionCreator';
import { OptionsMenu } from './kit/popups/OptionsMenu';
import { OverflowPopup } from './kit/popups/OverflowPopup';
import { FilterSearchBar } from './kit/search/FilterSearchBar';
import { ListToolbar, useListSearch } from './kit/search/ListToolbar';
import { VoskSearchField } from './kit/search/VoskSearchField';
import type { TreeNode } from './kit/tree/forest';
import { TreeViewComponent } from './kit/tree/TreeViewComponent';
import { StartMenu } from './menu/StartMenu';
import { SettingsDialog } from './settings/SettingsDialog';

/**
 * A long word without a space and an address: neither has a blank at which a line could break, so
 * a piece that does not wrap or cut its text is pushed over the edge of the page.
 */
const LONG = 'Betriebsmittelinstandhaltungsauftrag northgate.dairy.maintenance@example.com';
/**
 * Nine entries with the values 0 to 8. The form has value 1 selected; the list that is tapped open
 * starts without a selection.
 */
const codes = Array.from({ length: 9 }, (_, value) => ({ value, description: `${value} ${LONG}` }));
const nothing = (): void => undefined;
/**
 * Months count from zero here, so 8 is September, as in the month picker below. `2 * NOON` doubles
 * the time since 1970 and lands more than fifty years later: that gives one range a start after
 * its end, and the popup a value below its minimum.
 */
const NOON = Date.UTC(2026, 8, 23, 12);

/**
 * Adds no members: it only makes the children of a node nodes of the same kind.
 */
interface Branch extends TreeNode<Branch> {}
/**
 * Each level holds the next one and a leaf "Seal"; depth 0 ends the recursion with no children.
 * `branch(8)` is therefore nine long titles nested in each other, with eight leaves that the
 * search of the tree can match.
 */
const branch = (depth: number): Branch => ({
  title: LONG,
  expanded: true,
  children: depth ? [branch(depth - 1), { title: 'Seal' }] : [],
});
/**
 * A component of its own because `useListSearch` is a hook: the table of pieces is built when the
 * module loads, where no hook may be called.
 */
const Toolbar = () => (
  <ListToolbar search={useListSearch()} onSort={nothing} onRefresh={nothing} onAdd={nothing} />
);

/** What it shows, and what is to be tapped first. */
const pieces: Readonly<Record<string, readonly [ReactNode, string?]>> = {
  fields: [
    <form key="1">
      <Textbox label={LONG} value="12" type="number" hasInnerSpinButtons required errorMessage={LONG} />
      <Textbox label="Notes" multiline disabled value={LONG} />
      <Dropdown
        label="Code"
        menuItems={codes}
        selectedDropDownMenu={1}
        onDropDownMenuItemSelected={nothing}
      />
      <Checkbox label={LONG} value isRequired />
      <SwitchToggle label={LONG} isOn onChange={nothing} />
      <FileInput label="Picture" placeholder={LONG} onValueChange={nothing} />
      <ul>
        <FilterChip filterId="1" filterName="Customers" isSelected />
        <FilterChip filterId="2" filterName={LONG} isSelected={false} />
      </ul>
    </form>,
  ],
  states: [
    <div key="1">
      <ProgressBar completed={40}>{LONG}</ProgressBar>
      <BusyIndicator />
      <EmptyStateComponent
        messageType="emptynodata"
        messageTitle={LONG}
        messageInfo={LONG}
        messageAction={{ type: 'reload', action: nothing }}
      />
    </div>,
  ],
  searches: [
    <div key="1">
      <div className="header">
        <FilterSearchBar text={LONG} hasBackButton hasBarcode onSearchClick={nothing} />
      </div>
      <VoskSearchField
        text=""
        placeholder={LONG}
        showGoButton
        button={{ icon: 'barcode', click: nothing }}
        onTextChange={nothing}
      />
      <Toolbar />
      <div className="sub-header">
        <DateRangeSelector isHorizontalView startDateValue={2 * NOON} endDateValue={NOON} />
      </div>
    </div>,
  ],
  'the search of a list': [
    <ListToolbar
      key="1"
      search={{
        isOpen: true,
        text: LONG,
        hasFocus: false,
        reset: nothing,
        close: nothing,
        searchFor: nothing,
        setHasFocus: nothing,
      }}
      onSort={nothing}
      onRefresh={nothing}
      onAdd={nothing}
    />,
  ],
  'a record': [
    <div key="1">
      <ToolbarTitle
        className="header"
        title={LONG}
        action={{ source: '#icon-menu', label: 'Menu' }}
        menu={[{ source: '#icon-edit', label: 'Edit' }]}
      />
      <TabBar items={['A', 'Time'].map((text, index) => ({ text, index }))} />
      <TabBar disabled items={['A', 'Time'].map((text, index) => ({ text, index }))} />
      <Section title={LONG} twoColumns isCollapsible isOpen>
        <DateTimePicker controlName="a" label={LONG} value={NOON} isTimeEnabled errorMessage={LONG} />
        <DateTimePicker controlName="b" label="Ready" value={NOON} isReadOnly />
        <DateRangeSelector isHorizontalView startDateValue={NOON} endDateValue={NOON} />
        {['info', 'warn', 'error'].map((type) => (
          <FieldHelperMessage key={type} type={type} message={LONG} />
        ))}
      </Section>
    </div>,
  ],
  'two panes': [<SplitPane key="1" left="List" right="Record" />],
  'a tree': [
    <TreeViewComponent
      key="1"
      label="Structure"
      treeData={[branch(8)]}
      searchString="Seal"
      doCaseInsensitiveSearch={({ title }, wanted) => title === wanted}
      handleTreeOnChange={nothing}
    />,
  ],
  'a day and a time': [
    <DateTimePickerPopup
      key="1"
      value={NOON}
      minValueAllowed={2 * NOON}
      isTimeEnabled
      onOkClicked={nothing}
      onCancelClicked={nothing}
      onClearClicked={nothing}
    />,
  ],
  'months and years': [
    <div key="1" className="calendar-month-view">
      <MonthListPicker selectedMonth={8} month="September" onMonthChange={nothing} />
      <YearListPicker selectedYear={2026} onYearChange={nothing} />
    </div>,
  ],
  'a list to choose from': [
    <Dropdown key="1" label="Code" menuItems={codes} onDropDownMenuItemSelected={nothing} />,
    'combobox',
  ],
  'a menu': [<OptionsMenu key="1" label="More" onClose={nothing} optionMenus={[{ label: LONG }]} />],
  'a popup': [
    <OverflowPopup key="1" label="Status" anchor={document.body} onClose={nothing}>
      <Checkbox label={LONG} />
    </OverflowPopup>,
  ],
  'a form': [
    <ModalDialog
      key="1"
      title={LONG}
      content={<Textbox label="Name" value={LONG} />}
      tertiaryButtonText="Reassign to another"
      secondaryButtonText="Save as draft"
      primaryButtonText="Submit"
    />,
  ],
  'a question': [
    <DialogWithCheckBox
      key="1"
      title="Confirmation"
      type="warn"
      buttons={[
        { text: 'Delete', click: nothing, isDelete: true },
        { text: 'Keep', click: nothing, isPrimary: true },
      ]}
      checkBoxDescription="Do not ask again"
    >
      {LONG}
    </DialogWithCheckBox>,
  ],
  'an error with its details': [
    <AlertMessageDialog
      key="1"
      errorTitle="Error"
      errorMessage={LONG}
      detailedMessage={LONG.repeat(20)}
      buttonText="Close"
      onCloseCallback={nothing}
    />,
    'button',
  ],
  sorting: [
    <SortByDialog
      key="1"
      layout={{ ColumnList: [{ ColumnName: 'Name', Caption: LONG }] } as never}
      onOk={nothing}
      onClose={nothing}
    />,
  ],
  settings: [<SettingsDialog key="1" onSave={nothing} onClose={nothing} />],
  'the start menu': [
    <StartMenu
      key="1"
      isOpen
      onOpenChange={nothing}
      syncStatus={OfflineSyncStatus.failed}
      showSignOutPopup={false}
      toggleSignOutPopup={nothing}
    />,
  ],
};

// Runs once, before a piece is drawn. Features and dispatched data stay for all the tests here, as
// `afterEach` resets only the document.
beforeAll(() => {
  const { NewUiAndEnhancedUxForMobile, DeviceTimezoneSettings, NewShortcutsMenu } = FeatureConstants;
  // Replaces the whole list, so just these three features are listed as enabled.
  features.list = [NewUiAndEnhancedUxForMobile, DeviceTimezoneSettings, NewShortcutsMenu].map(
    (FeatureID) => ({ FeatureID, Enabled: true }),
  );
  // The name and the mail address are the long text too, so what draws the user has to cope with
  // it.
  const user = { PrimaryKey: '1', FirstName: LONG, EMail: LONG, AddShortcuts: 1 };
  dispatch('SIGNIN_DONE', { user, authToken: '' } as never);
  dispatch('FETCH_START_MENU_DONE', { result: startMenu });
});
// Toasts can outlast the test that raised them, and what is set on the root element would reach
// the next test: a text size of 200% would change every measurement there.
afterEach(() => {
  document.querySelector('.toasts')?.replaceChildren();
  document.documentElement.removeAttribute('style');
  document.documentElement.className = '';
  document.documentElement.dir = '';
});

async function open(name: string): Promise<void> {
  // The piece before has to go first, since the checks search the whole document and would find it
  // again.
  cleanup();
  const [piece, tapped] = pieces[name] ?? [];
  render(<main>{piece}</main>);
  // What stands under a dialog cannot be tapped.
  const front = page.elementLocator(document.querySelector('dialog') ?? document.body);
  // `first` is needed because a locator that matches several elements refuses the click, and a
  // dialog may hold more than one button. The cast only satisfies the type; the role can also be
  // "combobox".
  if (tapped) await userEvent.click(front.getByRole(tapped as 'button').first());
}
/**
 * Takes animations to their last frame at once, so that nothing is measured halfway through a fade
 * or a slide. Those that repeat are left alone: `finish` throws on an endless one.
 */
function endAnimations(): void {
  for (const animation of document.getAnimations())
    if (animation.effect?.getTiming().iterations === 1) animation.finish();
}
async function show(name: string): Promise<void> {
  await open(name);
  endAnimations();
}

// Classic themes are checked at the width of a phone, the others at that of a desktop. One test
// walks through all pieces of a theme and stops at the first that fails, whose name is the
// message.
test.each(theme.themes().map(({ id }) => id))('axe finds nothing in %s', async (id) => {
  await page.viewport(id.includes('classic') ? 390 : 1280, 844);
  document.documentElement.className = id;
  // Shown for a minute, so that the toast can be checked along with the pieces, in the colours of
  // the theme.
  ToastActionCreator.displayToast(LONG, 60_000, 'error');
  for (const name of Object.keys(pieces)) {
    await show(name);
    // Takes the body and not the container of the piece, because dialogs, popups and toasts may
    // stand outside it.
    const { violations } = await axe.run(document.body, { resultTypes: ['violations'] });
    // One line for each element: a rule broken by two elements and another broken by one give
    // three lines, and a failure prints them all.
    const found = violations.flatMap(({ id: rule, nodes }) => nodes.map(({ html }) => `${rule}: ${html}`));
    expect(found, name).toEqual([]);
  }
});

/**
 * An input inside a label is not measured itself, because a tap on the label reaches it. The label
 * counts instead: a small check box passes if its label is at least 44 by 44.
 */
const TARGETS = 'button, a, select, textarea, input:not(label input), label:has(input)';

/** What a glove misses, and what stands beyond the edges of the page. */
function obstacles(): string[] {
  // Hidden elements and those of the class `audible` are passed over. The markup is cut to 200
  // characters to keep a failure readable.
  const found = (selector: string, isWrong: (box: DOMRect) => boolean): string[] =>
    [...document.body.querySelectorAll(selector)]
      .filter(
        (each) =>
          each.checkVisibility() && !each.matches('.audible') && isWrong(each.getBoundingClientRect()),
      )
      .map((each) => each.outerHTML.slice(0, 200));
  // Targets need 44 CSS pixels in both directions, also when the text is doubled. The edges
  // concern every element in the page or a dialog and allow one pixel for rounding: at a width of
  // 390 a right edge of 391 passes and one of 392 does not.
  return [
    ...found(TARGETS, ({ width, height }) => width < 44 || height < 44),
    ...found('main *, dialog *', ({ left, right }) => left < -1 || right > innerWidth + 1),
  ];
}
test.each([
  ['ltr', '100%'],
  ['rtl', '100%'],
  ['ltr', '200%'],
])('on a phone all of it can be hit and read: %s, text at %s', async (dir, fontSize) => {
  await page.viewport(390, 844);
  document.documentElement.dir = dir;
  // Lengths in `rem` follow the font size of the root, so 200% doubles them while the page stays
  // 390 wide.
  document.documentElement.style.fontSize = fontSize;
  for (const name of Object.keys(pieces)) {
    await show(name);
    expect(obstacles(), name).toEqual([]);
  }
});

test('what opens does not move: a tap on an entry would hit its neighbour', async () => {
  // The text is part of each entry, so a failure tells which target has moved.
  const places = () =>
    [...document.querySelectorAll(TARGETS)].map((each) => {
      const { x, y } = each.getBoundingClientRect();
      return `${each.textContent}: ${x}, ${y}`;
    });
  // Holds CSS animations at their beginning. Without it the first measurement would come at a
  // chance moment, perhaps after a short animation is over, and a move would go unnoticed.
  const paused = document.head.appendChild(document.createElement('style'));
  paused.textContent = '* { animation-play-state: paused !important }';
  for (const name of Object.keys(pieces)) {
    // Uses `open` and not `show`, which would end the animations before the first measurement.
    await open(name);
    const atFirst = places();
    endAnimations();
    // The places are read anew after the end of the animations. A menu entry that slides from y =
    // 120 to y = 100 gives two different texts and fails.
    expect(atFirst, name).toEqual(places());
  }
  // It stands in the head, where neither `cleanup` nor `afterEach` removes it, and would hold the
  // animations of later tests.
  paused.remove();
});

test('the ring around what has the focus is white on every dark ground', async () => {
  document.documentElement.className = 'theme-new-light';
  // What the test before has drawn would otherwise take part in the tab order.
  cleanup();
  render(
    ['header', 'in-hand', 'toast', 'paper'].map((ground) => (
      <div key={ground} className={ground}>
        <button type="button" className="btn-icon" />
      </div>
    )),
  );
  const rings: string[] = [];
  for (let i = 0; i < 4; i++) {
    // A real Tab key makes the browser treat the focus as coming from the keyboard, which
    // `:focus-visible` depends on. Each ground has one button, so four presses visit them in the
    // order in which they are drawn.
    await userEvent.tab();
    rings.push(getComputedStyle(document.activeElement ?? document.body).outlineColor);
  }
  const white = 'rgb(255, 255, 255)';
  // Computed colours are given as `rgb()`, hence the notation. The last ground, "paper", expects
  // blue, which shows that the ring follows its ground and is not simply white everywhere.
  expect(rings).toEqual([white, white, white, 'rgb(0, 102, 212)']);
});
