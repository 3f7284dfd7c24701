import { fireEvent, screen, within } from '@testing-library/react';
import { assignment, timeReport } from 'tavrin-server/data/keys';
import { describe, expect, test, vi } from 'vitest';
import { AGENDA, cardOf, headingOf, onAgenda } from '../testing/onAgenda';

/** The keys of the cards that were drawn. */
const drawn = vi.hoisted(() => [] as string[]);
vi.mock('./cardLines', async (original) => {
  const real = await original<typeof import('./cardLines')>();
  const cardLines: typeof real.cardLines = (card, ...rest) => {
    drawn.push(card.PrimaryKey);
    return real.cardLines(card, ...rest);
  };
  return { ...real, cardLines };
});

const tap = (name: string | RegExp, place: HTMLElement = document.body) =>
  fireEvent.click(within(place).getByRole('button', { name }));

test('the cards show their signs, open, and are selected for a call or a batch', async () => {
  const app = await onAgenda();
  const { calls } = app.show();
  await app.until(() => within(cardOf(6)).getByRole('button', { name: 'The office has refused something' }));
  await app.until(() => within(cardOf(2)).getByRole('img', { name: /safety check/i }));
  expect([headingOf(2), headingOf(8)]).toEqual(['Today', 'Tomorrow']);

  tap('0004000102 | 10', cardOf(2));
  expect(calls.open.mock.calls[0]?.[1].PrimaryKey).toBe(assignment(2));

  tap(/^Select/, cardOf(1));
  expect(screen.getByRole<HTMLButtonElement>('button', { name: /call contact/i }).disabled).toBe(false);
  tap('0004000102 | 10', cardOf(2));
  expect(calls.open).toHaveBeenCalledTimes(1);
  tap(/cancel/i);
  tap('0004000102 | 10', cardOf(2));
  expect(calls.open).toHaveBeenCalledTimes(2);
  for (const job of [1, 2]) tap(/^Select/, cardOf(job));
  expect(document.querySelector('button.status')).toBeNull();
  tap(/service report/i);
  expect(calls.report).toHaveBeenCalledOnce();
  tap(/cancel/i);
  expect(document.querySelector('.calendar-bottomsheet')).toBeNull();

  app.ListActionCreator.filterCalendarFilterList('no such job');
  await app.until(() => screen.getByText('No matches found'));
});

test.each([
  ['entered', 10, 'Hours or costs are not handed in for approval yet'],
  ['rejected', 15, 'Hours or costs are not handed in for approval yet'],
  ['handed in', 20, 'The office still has to approve hours or costs'],
])('the card of a completed job says whose turn its hours are: %s', async (_, Status, words) => {
  const app = await onAgenda();
  app.save('ServiceAssignmentReportedTime', { PrimaryKey: timeReport(7), Status });
  app.show();
  await app.until(() => within(cardOf(7)).getByRole('button', { name: words }));
});

test('the list opens at new work, whose key the device has made in lower case', async () => {
  const app = await onAgenda();
  const { FilterSelectedItemLocalStorage } = await import(
    'tavrin-common/common/storage/FilterSelectedItemLocalStorage'
  );
  const key = assignment(8).toLowerCase();
  FilterSelectedItemLocalStorage.primaryKey(AGENDA).set(key);
  app.network.instead = (path, ask) =>
    path.startsWith('/Filter/GetFilterContent')
      ? ask().then(async (answer) => new Response((await answer.text()).replaceAll(assignment(8), key)))
      : undefined;
  const shown: unknown[] = [];
  vi.spyOn(Element.prototype, 'scrollIntoView').mockImplementation(function (this: Element) {
    shown.push(this);
  });
  app.show();
  await app.until(() => expect(shown).toContain(cardOf(8)));
});

test('completed work leaves an open agenda once the office has approved it', async () => {
  const app = await onAgenda();
  const report = (Status: number) =>
    app.save('ServiceAssignmentReportedTime', { PrimaryKey: timeReport(7), Status });
  report(20);
  app.show();
  await app.until(() => cardOf(7));
  report(90);
  await app.device.advance(80_000);
  await app.until(() => expect(() => cardOf(7)).toThrow());
});

describe.each(['one by one', 'together'])('signs of cards that are asked about %s', (manner) => {
  const features = { EnableControlsForCalendarFiltersInRetrievingAdditionalData: manner === 'together' };
  const refusal = () => within(cardOf(6)).queryByRole('button', { name: 'The office has refused something' });
  const check = () => within(cardOf(2)).queryByRole('img', { name: /safety check/i });

  test('come with the next look when their answer was lost', async () => {
    const app = await onAgenda({ features });
    app.network.instead = (path) =>
      path.includes('Transaction') ? Promise.reject(new TypeError('Failed to fetch')) : undefined;
    app.show();
    await app.until(() => cardOf(6));
    await app.device.advance(10_000);
    expect(refusal()).toBeNull();
    app.network.instead = undefined;
    await app.load();
    await app.until(() => expect(refusal()).not.toBeNull());
  });

  test('stay without a network', async () => {
    const app = await onAgenda({ features });
    app.show();
    await app.until(() => expect([refusal(), check()]).not.toContain(null));
    app.device.setConnection('none');
    await app.device.advance(400_000);
    await app.load();
    await app.device.advance(10_000);
    expect([refusal(), check()]).not.toContain(null);
  });
});

test('a selected job is no part of a batch while a search hides it', async () => {
  const app = await onAgenda();
  const { MultipleSelectionStore } = await import('../../selection/MultipleSelectionStore');
  const selected = () =>
    MultipleSelectionStore.serviceAssignmentDetails.map((job) => job.ServiceAssignmentID);
  app.show();
  await app.until(() => cardOf(2));
  for (const job of [1, 2]) tap(/^Select/, cardOf(job));
  expect(selected()).toEqual([assignment(1), assignment(2)]);
  app.ListActionCreator.filterCalendarFilterList('leaks at the shaft');
  await app.until(() => expect(selected()).toEqual([assignment(2)]));
  app.ListActionCreator.filterCalendarFilterList('');
  await app.until(() => expect(selected()).toHaveLength(2));
});

test('with a silent server the kept cards stand at once, and a status change draws only its own card', async () => {
  const app = await onAgenda();
  await app.load();
  await app.device.advance(180_000);
  await app.load();
  app.network.instead = () => new Promise(() => undefined);
  app.show();
  await app.until(() => expect(document.querySelectorAll('.assignment')).toHaveLength(14));

  await app.device.advance(60_000);
  const { CardFactsStore } = await import('./CardFactsStore');
  await app.until(() => expect(CardFactsStore.of(assignment(9)).cachedCount).toBe(0));
  drawn.length = 0;
  await app.change(9, 'Deferred');
  await app.until(() => within(cardOf(9)).getByRole('button', { name: /^1 Not sent/ }));
  expect(cardOf(9).querySelector('.status.Deferred')).not.toBeNull();
  expect([...new Set(drawn)]).toEqual([assignment(9)]);
});

test('a refresh that the server refuses leaves the cards, and is asked for again by its button', async () => {
  const app = await onAgenda();
  const { CalendarFilterStore } = await import('../../base/state/CalendarFilterStore');
  app.show();
  await app.until(() => expect(document.querySelectorAll('.assignment')).toHaveLength(14));
  await app.device.advance(60_000);
  app.network.instead = async () => new Response('Oops', { status: 500 });
  CalendarFilterStore.startRefresh();
  await app.during(app.ListActionCreator.fetchCalendarFilterList(AGENDA, false, true));
  await app.until(() => screen.getByText('This list may be old or incomplete.'));
  expect(document.querySelectorAll('.assignment')).toHaveLength(14);
  app.network.instead = undefined;
  tap('Reload');
  await app.until(() => expect(screen.queryByText('This list may be old or incomplete.')).toBeNull());
});

test('midnight and another time zone leave every job on its right day', async () => {
  const app = await onAgenda();
  app.save('ServiceAssignment', {
    PrimaryKey: assignment(8),
    AssignmentPlannedStartDATE: Date.UTC(2026, 0, 6, 23, 30),
  });
  const { regional } = await import('tavrin-common/common/facts/regional');
  Object.assign(regional, { useDeviceTimeZone: false, serverTimeZone: 'UTC' });
  const { CalendarActionCreator } = await import('../../base/state/CalendarActionCreator');
  CalendarActionCreator.initializeCalendarDisplay();
  app.show();
  await app.until(() => expect(headingOf(8)).toBe('Tomorrow'));

  app.device.now = Date.UTC(2026, 0, 6, 0, 1);
  fireEvent(document, new Event('visibilitychange'));
  await app.until(() => expect(headingOf(8)).toBe('Today'));
  expect(screen.getByRole('button', { current: 'date', pressed: true }).textContent).toBe('6');

  regional.serverTimeZone = 'Europe/Stockholm';
  fireEvent(document, new Event('visibilitychange'));
  await app.until(() => expect(headingOf(8)).toBe('Tomorrow'));
  await app.until(() => screen.getByRole('button', { name: /7, 2026, has jobs|^7 January 2026, has/ }));
});

test('senseless rows and cells cost a detail, not the agenda', async () => {
  const app = await onAgenda();
  app.network.instead = (path, ask) => {
    if (!path.startsWith('/Filter/GetFilterContent')) return undefined;
    return ask().then(async (answer) => {
      const content = await answer.json();
      const row = (job: number) =>
        content.FilterRow.find(({ PrimaryKey }: { PrimaryKey: string }) => PrimaryKey === assignment(job));
      if (!row(2)) return Response.json(content);
      row(2).Row[4].Value = 1e20;
      row(2).Row[3].Value = { not: 'a text' };
      row(4).Row = [...row(4).Row.slice(0, 2), null];
      row(5).Row = null;
      content.FilterRow.push(null, { Row: [] }, row(3));
      return Response.json(content);
    });
  };
  app.show();
  await app.until(() => expect(document.querySelectorAll('.assignment')).toHaveLength(13));
  expect([headingOf(2), headingOf(4)]).toEqual(['Others', 'Others']);
  expect(cardOf(2).textContent).toMatch(/^0004000102 \| 10Northgate Dairy.*Assigned/);
});
