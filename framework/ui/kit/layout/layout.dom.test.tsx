/*
 * Checks the tab bar, the section and the two switches by width through what a user finds on the
 * page. Each `show` takes the former bar away and mounts a new one, as opening a screen does. What
 * was chosen outlives that in `TabLevelLocalStorage`, so `show` and `goBack` together play a walk
 * through screens.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { StrictMode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { ScreenTypes, TableIDs } from '../../../common/constants';
import { ScreenUtils } from '../../../common/device/ScreenUtils';
import { features } from '../../../common/facts/features';
import { CurrentScreenLocalStorage } from '../../../common/storage/CurrentScreenLocalStorage';
import { TabLevelLocalStorage } from '../../../common/storage/TabLevelLocalStorage';
import { FilterListStore } from '../../../stores/FilterListStore';
import { Section } from './Section';
import { type Tab, TabBar, type TabBarProps } from './TabBar';
import { WhenMobile } from './WhenMobile';
import { WhenTablet } from './WhenTablet';

// Tab levels and features outlive a test; left there, they would change how the next bar starts.
afterEach(() => {
  cleanup();
  localStorage.clear();
  features.list = [];
});

/**
 * No index equals its place in the bar, so mixing up the two fails.
 */
const items = [2, 5, 7].map((index) => ({ index, text: `Tab ${index}` }));
const selected = () => screen.getByRole('tab', { selected: true }).textContent;
const tap = (name: string) => fireEvent.click(screen.getByRole('tab', { name }));
/**
 * Strict mode runs the effects of a new bar twice, so the expected calls also show that appearing
 * counts once. The spy includes what is reported on mounting.
 */
function show(props: TabBarProps<Tab> = {}) {
  cleanup();
  const heard = vi.fn();
  render(<TabBar items={items} selectedTabIndex={2} onTabChanged={heard} {...props} />, {
    wrapper: StrictMode,
  });
  return heard;
}

test('tabs are told by their index; a disabled bar says why no other tab opens; the arrows go round without selecting', () => {
  const onDisabledTap = vi.fn();
  const heard = show({ selectedTabIndex: 5, disabled: true, onDisabledTap });
  tap('Tab 5');
  expect(onDisabledTap).not.toHaveBeenCalled();
  tap('Tab 7');
  expect(onDisabledTap).toHaveBeenCalledOnce();
  const [first, , last] = screen.getAllByRole('tab');
  // The bar finds its place by `:focus`, so a key without this would start from no tab. From place
  // 2 the arrow goes to 3 % 3 = 0, the first tab.
  last?.focus();
  fireEvent.keyDown(last ?? document, { key: 'ArrowRight' });
  expect([selected(), heard.mock.calls, document.activeElement]).toEqual(['Tab 5', [], first]);
});

test('going back returns to the tab of that level, but not to that of another record', () => {
  show();
  tap('Tab 7');
  show();
  tap('Tab 5');
  TabLevelLocalStorage.goBack();
  // Back on the first level, the bar reports the tab tapped there, by its own index 7 and not its
  // place 2.
  expect(show().mock.calls).toEqual([[{ item: items[2], index: 7 }]]);
  expect([selected(), TabLevelLocalStorage.getTabLevel()]).toEqual(['Tab 7', 1]);
  // Two new screens, neither with a tap. Tab 5, chosen earlier at that depth, must not come back
  // for them.
  show();
  show();
  TabLevelLocalStorage.goBack();
  expect(show().mock.calls).toEqual([]);
});

test('a bar without tabs is no level; one that returns to its default says so once', () => {
  show({ items: [] });
  // No level was ever stored, which holds only because the storage is cleared after each test.
  expect(TabLevelLocalStorage.getTabLevel()).toBeNaN();
  // The default is reported with index 0, although its item bears index 2.
  expect(show({ returnToDefault: true }).mock.calls).toEqual([[{ item: items[0], index: 0 }]]);
});

// The tabs go only if feature, screen and table all fit. The first row also shows that the case of
// the table's id does not matter; each other row breaks one condition.
test.each([
  [TableIDs.ServiceAssignmentReportedTime.toLowerCase(), true, 0],
  [TableIDs.ServiceAssignmentReportedTime, false, 3],
  [TableIDs.ServiceLine, true, 3],
])("beside a tablet's list of %s, with drafts: %s, there are %i tabs", (MainTableID, Enabled, count) => {
  features.list = [{ FeatureID: 'CacheAndDraftsInTimeLogSummaryScreen', Enabled }];
  CurrentScreenLocalStorage.setCurrentScreen(ScreenTypes.GENERIC_FILTER_TABLET_SCREEN);
  vi.spyOn(FilterListStore, 'getLayout').mockReturnValue({ MainTableID } as never);
  show();
  expect(screen.queryAllByRole('tab')).toHaveLength(count);
});

test('a collapsible section starts closed, keeps what was typed, and has the larger half in its first column', () => {
  const { container } = render(
    <Section title="Notes" isCollapsible twoColumns>
      <input />
      <p />
      <p />
    </Section>,
  );
  // Queries by role pass over hidden content: the field is mounted but not found.
  expect(screen.queryByRole('textbox')).toBeNull();
  fireEvent.click(screen.getByRole('button'));
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'leaks' } });
  // Closes and opens again. React does not hold the field's value, so it would be lost if closing
  // unmounted it.
  fireEvent.click(screen.getByRole('button'));
  fireEvent.click(screen.getByRole('button'));
  expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('leaks');
  // Three children: half is ceil(3 / 2) = 2, which leaves one for the second column.
  expect([...container.querySelectorAll('.ui-section-column')].map((each) => each.childElementCount)).toEqual(
    [2, 1],
  );
});

test('a section without a title is never closed', () => {
  render(
    <Section isCollapsible>
      <input />
    </Section>,
  );
  // This is the check itself: it throws if the field is hidden.
  screen.getByRole('textbox');
});

test("in a narrow part of a tablet's screen the app is that of a phone, for as long", () => {
  // The device stays a tablet throughout, so only the width can make the difference.
  vi.spyOn(ScreenUtils, 'isTablet').mockReturnValue(true);
  const { container } = render(
    <>
      <WhenMobile>phone</WhenMobile>
      <WhenTablet>tablet</WhenTablet>
    </>,
  );
  const shown = [1024, 390, 600].map((width) => {
    vi.stubGlobal('innerWidth', width);
    // `act` has the new width drawn before the text is read.
    act(() => void dispatchEvent(new Event('resize')));
    return container.textContent;
  });
  // Comes before the check, so that a failure does not leave the false width to later tests.
  vi.unstubAllGlobals();
  expect(shown).toEqual(['tablet', 'phone', 'tablet']);
});
