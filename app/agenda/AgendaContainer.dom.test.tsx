/*
 * Drives the agenda through its rendered screen and checks where the list scrolls and when a
 * download is allowed. `openAgenda` sets up the app with `onAgenda`, replaces `scrollIntoView` by
 * a recorder, renders the container and waits for the first scroll. The tests then act through
 * buttons or `ListActionCreator` and wait for the page to follow. The last test renders the choice
 * of days alone, after loading the rows itself.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { COLUMN } from './columns';
import { AGENDA, onAgenda } from './testing/onAgenda';

const nothing = (): void => undefined;

/** Shows the whole agenda. Gives the days to which its list goes, and how many bars stand above it then. */
async function openAgenda() {
  const app = await onAgenda();
  const { AgendaContainer } = await import('./AgendaContainer');
  document.body.insertAdjacentHTML('afterbegin', '<div id="splash"></div>');
  const goes = vi.fn();
  // A plain function is used because an arrow would not get the scrolled element as `this`. The
  // bars are counted during the call, so a scroll that comes before the header and the strip are
  // drawn is recorded with less than 2.
  vi.spyOn(Element.prototype, 'scrollIntoView').mockImplementation(function (this: Element) {
    goes(
      this.querySelector('h2')?.textContent,
      document.querySelectorAll('.header, .agenda-calendar').length,
    );
  });
  render(
    <AgendaContainer
      menu={{ name: 'My Agenda', filterGroupId: AGENDA }}
      isSelecting={false}
      onActionButtonClick={nothing}
      onSelectingChange={nothing}
      onLoadingChange={nothing}
    />,
  );
  await app.until(() => expect(goes).toHaveBeenCalled());
  return { ...app, goes };
}

test('the list goes to its day once all stands that pushes the cards down', async () => {
  const { goes } = await openAgenda();
  // The first call is what matters: a later, correct scroll must not hide one that came too early.
  expect(goes.mock.calls[0]).toEqual(['Today', 2]);
});

test('the list is at the selected day once the month is closed, and at its beginning in another order', async () => {
  const { goes, until, ListActionCreator } = await openAgenda();
  const page = document.documentElement;
  // Starting at 500 gives the later 0 a meaning, since a page that was not moved would stand at 0
  // anyway.
  page.scrollTop = 500;
  fireEvent.click(screen.getByRole('button', { name: 'Show four weeks' }));
  await until(() => expect(page.scrollTop).toBe(0));
  // Forgets the scrolls of the opening, so that the next match must come from closing the month.
  goes.mockClear();
  fireEvent.click(screen.getByRole('button', { name: 'Show one week' }));
  await until(() => expect(goes).toHaveBeenLastCalledWith('Today', 2));

  page.scrollTop = 500;
  ListActionCreator.groupCalendarFilterList({
    ColumnName: COLUMN.description,
    Description: '',
    CardViewIndex: 0,
  });
  await until(() => expect(page.scrollTop).toBe(0));
  await until(() => screen.getByText('Below: all days, sorted by Description'));
  ListActionCreator.groupCalendarFilterList(null);
  await until(() => expect(screen.queryByText(/^Below/)).toBeNull());
});

test('a search that finds nothing leaves the list where it stood', async () => {
  const { goes, until, ListActionCreator } = await openAgenda();
  fireEvent.click(document.body);
  goes.mockClear();
  ListActionCreator.filterCalendarFilterList('no such job');
  // The cards must be seen to go first. Otherwise the next wait would be met at once by the old
  // ones.
  await until(() => expect(document.querySelector('[data-key]')).toBeNull());
  ListActionCreator.resetCalendarFilterList();
  await until(() => expect(document.querySelector('[data-key]')).not.toBeNull());
  expect(goes).not.toHaveBeenCalled();
});

test('nothing is downloaded for a range that ends before it starts', async () => {
  const app = await onAgenda();
  const { AssignmentSelection } = await import('./AssignmentSelection');
  await app.load();
  render(<AssignmentSelection assignmentFilterGroupId={AGENDA} isDownloading={false} />);
  const button = (name: string | RegExp) => screen.getByRole<HTMLButtonElement>('button', { name });
  // Shows that the button starts enabled, so its later state comes from the chosen end date.
  expect(button('Download').disabled).toBe(false);
  fireEvent.click(screen.getByRole('combobox', { name: 'End date' }));
  fireEvent.click(button(/December 28,/));
  fireEvent.click(button('OK'));
  screen.getByText('The end date is before the start date.');
  expect(button('Download').disabled).toBe(true);
});
