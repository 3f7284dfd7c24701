import { render } from '@testing-library/react';
import { assignment, filterGroup } from 'tavrin-server/data/keys';
import { expect, vi } from 'vitest';
import { inTheField } from '../../status/testing/inTheField';

export const AGENDA = filterGroup(1);
Element.prototype.scrollIntoView = () => undefined;
/** In a page without layout all is in sight. */
vi.stubGlobal(
  'IntersectionObserver',
  class {
    constructor(
      readonly report: (entries: readonly { target: Element; isIntersecting: boolean }[]) => void,
    ) {}
    observe(target: Element): void {
      queueMicrotask(() => this.report([{ target, isIntersecting: true }]));
    }
    disconnect(): void {}
  },
);

/** The demo technician with the agenda's modules, and a network that can be changed request by request. */
export async function onAgenda(switches?: Parameters<typeof inTheField>[0]) {
  const app = await inTheField(switches);
  const { ListActionCreator } = await import('../ListActionCreator');
  const { CalendarFilter } = await import('../cards/CalendarFilter');
  const { Calendar } = await import('../strip/Calendar');

  const network = {
    asked: [] as string[],
    /** What it gives takes the place of the server's answer. */
    instead: undefined as
      | ((path: string, ask: () => Promise<Response>) => Promise<Response> | undefined)
      | undefined,
  };
  const send = app.device.fetch;
  app.device.fetch = (request) => {
    const path = request.url.replace(/^.*\/REST/, '');
    network.asked.push(path);
    return network.instead?.(path, () => send(request)) ?? send(request);
  };

  return {
    ...app,
    network,
    ListActionCreator,
    /** Runs one load, and gives the numbers of the demo's jobs that it lists. */
    async load(from: 'device' | 'server' = 'server'): Promise<number[]> {
      const outcome = await app.during(
        ListActionCreator.fetchCalendarFilterList(AGENDA, from === 'device'),
        50,
      );
      if (!outcome.ok) throw outcome.error;
      const keys = outcome.result?.rows.map((row) => row.PrimaryKey.toUpperCase()) ?? [];
      return Array.from({ length: 16 }, (_, job) => job).filter((job) => keys.includes(assignment(job)));
    },
    /** Lets the device work, without moving its clock, until the check holds. */
    until: (check: () => void) =>
      vi.waitFor(async () => {
        await app.device.advance();
        check();
      }),
    show(isEnabled = true) {
      const calls = { open: vi.fn(), status: vi.fn(async () => true), report: vi.fn() };
      const view = render(
        <>
          <Calendar />
          <CalendarFilter
            navigationData={{ filterGroupId: AGENDA }}
            isEnabled={isEnabled}
            onCalendarListItemClick={calls.open}
            onStatusClick={calls.status}
            onPendingIconClicked={vi.fn()}
            onCustomerSignOffClick={vi.fn()}
            onTechnicianSignOffClick={vi.fn()}
            onInspectionTaskClick={vi.fn()}
            onServiceReportClick={calls.report}
          />
        </>,
      );
      return { ...view, calls };
    },
  };
}

export function cardOf(job: number): HTMLElement {
  const card = document.querySelector(`[data-key="${assignment(job)}"]`);
  expect(card, `the card of job ${job}`).not.toBeNull();
  return card as HTMLElement;
}
export const headingOf = (job: number) => cardOf(job).closest('section')?.querySelector('h2')?.textContent;
