import 'tavrin-common/ui/testing/jsdom';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { newDevice } from 'tavrin-common/actions/testing/newDevice';
import { assignment, element, equipment, filterGroup, other } from 'tavrin-server/data/keys';
import type { DemoTable } from 'tavrin-server/data/tables';
import type { DemoServer } from 'tavrin-server/server';
import { afterEach } from 'vitest';
import type { AssignmentForStatus, StatusChoice } from '../gates/StatusChoice';

afterEach(cleanup);

type Switches = Parameters<DemoServer['switchTo']>[0];

/** One of the demo's jobs, signed by both, as a card would hand it to its button. */
export const job = (
  number: number,
  status: string,
  more: Partial<AssignmentForStatus> = {},
): AssignmentForStatus => ({
  id: assignment(number),
  elementId: element(number),
  filterGroupId: filterGroup(1),
  equipmentId: equipment(1),
  workOrderNumber: '0004000104',
  operationNumber: '10',
  description: 'Pump P-7 leaks at the shaft',
  status,
  listedSignatures: { technician: other(1), customer: other(2) },
  ...more,
});

/** The modules of the app that is running now. */
export const modules = async () => ({
  ...(await import('../AssignmentButton')),
  ...(await import('../carryThrough')),
  ...(await import('../changeStatus')),
  ...(await import('../ServiceAssignmentStatusStore')),
  ...(await import('../StatusChangeModel')),
  ...(await import('../statusRecords')),
  ...(await import('../waitingChange')),
  ...(await import('tavrin-common/common/cache/LocalCache')),
  ...(await import('tavrin-common/ui/kit/dialogs/DialogHost')),
});

/** Fetches what a status change goes by: features, settings, the status flow, texts and the users' names. */
async function fetchConfiguration(): Promise<void> {
  await import('tavrin-common/stores/allStores');
  const { FeatureActionCreator } = await import('tavrin-common/actions/FeatureActionCreator');
  const { NavigationActionCreator } = await import('tavrin-common/actions/NavigationActionCreator');
  const { StringTableActionCreator } = await import('tavrin-common/actions/StringTableActionCreator');
  const { CRMUserActionCreator } = await import('tavrin-common/actions/CRMUserActionCreator');
  const { ReportingSettingsAPI } = await import('tavrin-common/api/ReportingSettingsAPI');
  const { VoklOnlyBaseDataActionCreators } = await import(
    '../../base/basedata/VoklOnlyBaseDataActionCreators'
  );
  await FeatureActionCreator.getFeatureList();
  await NavigationActionCreator.fetchGuvAndFsSettings();
  await VoklOnlyBaseDataActionCreators.downloadVoklOnlyBaseData();
  await ReportingSettingsAPI.getReportingSettingsFromDB();
  await StringTableActionCreator.fetchStringTable();
  await CRMUserActionCreator.getCRMUserList();
}

/** The demo technician after the morning's sign-in, on a page that can show dialogs. */
export async function inTheField(switches: Switches = {}) {
  const place = await newDevice();
  const { device, server, during } = place;
  // Most tests complete jobs without hours.
  const features = { AdditionalChecksOnWorkCompletionForTimeReports: false, ...switches.features };
  server.switchTo({ ...switches, features });
  /** The writes that have reached the server, in order. */
  const posts: string[] = [];
  device.fetch = (request) => {
    const { pathname, search } = new URL(request.url);
    if (/\/(Save|Update|Remove)/.test(pathname)) posts.push(pathname.replace('/REST', '') + search);
    return server.fetch(request);
  };
  const { signIn, loadBaseData } = await place.start();
  const app = await modules();
  await signIn();
  await loadBaseData();
  await during(fetchConfiguration());
  render(<app.DialogHost />);

  const save = (
    table: DemoTable,
    record: { PrimaryKey: string } & Record<string, string | number | boolean | null>,
  ) => server.store.table(table).save(record);
  const known = new Set(
    server.store
      .table('ServiceAssignmentTime')
      .all()
      .map(({ PrimaryKey }) => PrimaryKey),
  );
  function requestFor(number: number, newStatus: string, more: Partial<StatusChoice> = {}) {
    const operation = server.store.table('ServiceAssignment').get(assignment(number));
    const order = server.store.table('ServiceOrderHead').get(String(operation?.ServiceOrderHeadID));
    const numbers = {
      workOrderNumber: String(order?.OrderNumber),
      operationNumber: String(operation?.ServiceAssignmentNumber),
    };
    const date = device.now - 1_000;
    return app.statusRequest({ assignment: job(number, '', numbers), newStatus, date, ...more });
  }

  return {
    ...place,
    ...app,
    posts,
    save,
    requestFor,
    /** Changes the status without gates and answers. */
    change: (number: number, newStatus: string, isHandedIn = false) =>
      during(app.changeStatus(requestFor(number, newStatus), isHandedIn), 100),
    /** Gives the job a service report with that status, and repair notes. */
    fileReport(number: number, ServiceReportStatus = 5): void {
      save('ServiceAssignment', { PrimaryKey: assignment(number), ServiceReportStatus });
      const notes = { ServiceAssignmentID: assignment(number), Status: 20, TextData: btoa('Done') };
      save('ServiceRepairNotebook', { PrimaryKey: other(9_000 + number), ...notes });
    },
    /** The changes that a sync point would send. */
    waiting: async (number: number) =>
      (await app.LocalCache.getCachedTransactionsPerAssignment(assignment(number))).map(
        ({ dataForCache }) => dataForCache,
      ),
    /** Lets the queues run, and gives the job's status changes that the server has got from this device. */
    async arrived(number: number) {
      await device.advance(180_000);
      return server.store
        .table('ServiceAssignmentTime')
        .where({ ServiceAssignmentID: assignment(number) })
        .filter(({ PrimaryKey }) => !known.has(PrimaryKey));
    },
    onServer: (table: DemoTable, key: string) => server.store.table(table).get(key),
  };
}

export const read = (words: string | RegExp) => screen.findByText(words);
export const press = async (name: string | RegExp) =>
  fireEvent.click(await screen.findByRole('button', { name }));
export async function pick(label: string, option: string): Promise<void> {
  fireEvent.click(await screen.findByRole('combobox', { name: label }));
  fireEvent.click(await screen.findByRole('option', { name: option }));
}
