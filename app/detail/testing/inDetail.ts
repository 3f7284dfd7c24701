// The detail screen without its page: the real stores, cache and queues against the demo server.
import 'tavrin-common/ui/testing/jsdom';
import { atWork } from 'tavrin-common/actions/testing/atWork';
import type { Switches } from 'tavrin-common/api/testing/onJob';
import { type FeatureConstants, TableIDs } from 'tavrin-common/common/constants';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { usualFeatures } from 'tavrin-server/data/features';
import { assignment, filterGroup } from 'tavrin-server/data/keys';
import { fieldServiceSettings } from 'tavrin-server/data/settings';
import { vi } from 'vitest';
import type { Question } from '../../base/dialogs/ask';
import type { DetailRoute } from '../../base/navigation/detailRoute';
import type { FormView } from '../OpenRecord';
import type { SaveEnd } from '../save/Save';

/** The demo's lists, by the numbers of their filter groups. */
export const LISTS = {
  agenda: 1,
  time: 2,
  material: 3,
  costs: 4,
  meters: 5,
  tasks: 6,
  costRecords: 18,
  labour: 19,
} as const;

/** Ends once the stores have heard what was sent on the app's dispatcher, whose timers run before this one. */
export const afterDispatches = (): Promise<void> => new Promise((resolve) => setTimeout(resolve, 1));

/** Stands in for the technician: notes all that is asked and told, and gives the prepared answers in turn. */
function technician() {
  const [told, asked, toasts]: [string[], Question[], string[]] = [[], [], []];
  const answers: (boolean | undefined)[] = [];
  vi.doMock('../../base/dialogs/ask', () => ({
    tell: async (message: string) => void told.push(message),
    ask: async (question: Question) => asked.push(question) && answers.shift(),
    askIn: async () => undefined,
  }));
  vi.doMock('../../base/dialogs/say', () => ({
    say: async (title: string, message: string) => void told.push(`${title}: ${message}`),
  }));
  vi.doMock('tavrin-common/ui/kit/notices/ToastActionCreator', () => ({
    ToastActionCreator: { displayToast: (message: string) => toasts.push(message) },
  }));
  return { told, asked, toasts, answers };
}

const modules = async () => ({
  ...(await import('tavrin-common/actions/DetailDataActionCreator')),
  ...(await import('tavrin-common/actions/DialogActionCreator')),
  ...(await import('tavrin-common/api/transactions/failedTransactions')),
  ...(await import('tavrin-common/api/uploadPendingChanges')),
  ...(await import('tavrin-common/common/device/ZelkUtils')),
  ...(await import('tavrin-common/stores/DetailDataStore')),
  ...(await import('tavrin-common/stores/SettingsStore')),
  ...(await import('tavrin-common/stores/SyncPointStore')),
  ...(await import('tavrin-common/ui/detail/form/readRecord')),
  ...(await import('../../base/navigation/detailRoute')),
  ...(await import('../../base/navigation/goToDetail')),
  ...(await import('../../base/navigation/RouterAPI')),
  ...(await import('../../base/state/assignmentSummary')),
  ...(await import('../assignment/ChildDetailStore')),
  ...(await import('../assignment/LeftPanelActionCreator')),
  ...(await import('../assignment/LeftPanelStore')),
  ...(await import('../OpenRecord')),
  ...(await import('../records/addItem')),
  ...(await import('../records/afterSave')),
  ...(await import('../records/leaveDetail')),
  ...(await import('../records/openChildRecord')),
  ...(await import('../save/saveToCache')),
  ...(await import('../save/uploadRecord')),
});

/** The demo technician with a job open, and the demo's features and settings but for `switches`. Texts are their keys. */
export async function inDetail(job: number, { features = {}, settings = {} }: Switches = {}) {
  const talk = technician();
  const switched = { ...Object.fromEntries([...usualFeatures].map((name) => [name, true])), ...features };
  const enabled = Object.entries(switched).flatMap(([name, isOn]) =>
    isOn ? (name as FeatureConstants) : [],
  );
  const work = await atWork(enabled, ({ server }) => server.switchTo({ features }));
  const app = { ...work, ...(await modules()) };
  const { during, resultOf, DetailStore } = app;
  app.dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', { ...fieldServiceSettings, ...settings });
  const id = assignment(job);
  const startWork = vi.fn(async () => true);
  let view: FormView = { areFieldsReadOnly: false, hasNotebookField: false, isLoaded: true };

  const route = (): DetailRoute =>
    app.readDetailPath(app.RouterAPI.history.location.pathname) ?? { mainTableId: '' };
  function record() {
    const open = app.readOpenRecord(route(), view);
    if (!open) throw new Error('No record is open');
    return open;
  }
  async function list(number: number) {
    const read = app.FilterListActionCreator.fetchChildFilterLayoutAndContent(
      filterGroup(number),
      app.ParamLocalStorage.getAllParams(),
    );
    const { layout, content } = resultOf(await during(read)) ?? {};
    if (!layout) throw new Error(`There is no list ${number}`);
    const rowOf = (key: string) =>
      content?.FilterRow.find(({ PrimaryKey }) => PrimaryKey.toUpperCase() === key.toUpperCase()) ?? null;
    return { layout, rowOf };
  }
  /** Loads what the route names, as the form and the panel do. */
  async function load(shows: Partial<FormView> = {}): Promise<void> {
    view = { areFieldsReadOnly: false, hasNotebookField: false, isLoaded: true, ...shows };
    const { mergedFilter: row, codeIds } = app.DetailDataStore.getData();
    if (row.Layout)
      await during(
        app.LeftPanelActionCreator.fetchChildFilterLayoutAndContentWithEntityIdDone(
          row.Layout.FilterGroupID,
          row,
          codeIds,
        ),
      );
    await afterDispatches();
    resultOf(await during(app.DialogActionCreator.fetchDialog(route().mainTableId, '2')));
    const dialog = DetailStore.getDialog();
    const subTablePrimaryKey = app.LeftPanelStore.getServiceAssignmentElementId();
    const transactionType = String(route().transactionType);
    if (dialog)
      resultOf(await during(app.readRecord(dialog, { ...route(), subTablePrimaryKey, transactionType })));
    DetailStore.setIsEditMode(true);
  }
  async function openJob(primaryKey = id): Promise<void> {
    const { layout, rowOf } = await list(LISTS.agenda);
    const row = rowOf(primaryKey);
    if (!row) throw new Error(`The agenda lacks ${primaryKey}`);
    await during(app.DetailDataActionCreator.openDetail({ primaryKey, filter: { layout, content: row } }));
    app.goToDetail(
      { mainTableId: TableIDs.ServiceAssignment, filterGroupId: layout.FilterGroupID, primaryKey },
      'list',
      { layout, row },
    );
    await load();
    await during(app.refusalsOfJob(app.readAssignmentSummary())); // as the form does, for a save
  }
  async function ended(save: typeof app.uploadRecord): Promise<SaveEnd> {
    const open = record();
    const end = await during(save(open, startWork));
    await during(app.afterSave(open, end));
    return end;
  }
  await openJob();

  return {
    ...app,
    ...talk,
    id,
    startWork,
    route,
    record,
    list,
    load,
    openJob,
    /** Opens a row of a child list, or its form for a new one. */
    async open(number: number, key?: string): Promise<void> {
      const { layout, rowOf } = await list(number);
      await during<unknown>(
        key ? app.openChildRecord(route(), layout, rowOf(key)) : app.addItem(route(), layout),
      );
      await load();
    },
    type(table: string, values: EntityRecord): void {
      for (const [column, value] of Object.entries(values))
        DetailStore.updateDeltaEntityValueMap(`${table}.${column}`, value);
      DetailStore.reEvalTrigger('onchanged');
    },
    save: () => ended(app.saveToCache),
    upload: () => ended(app.uploadRecord),
    stored: (key: unknown) => app.LocalCache.getEntityUpload(String(key)),
    /** Sends all that waits for the job, and lets the queues run. */
    async sync(): Promise<void> {
      await during(app.uploadPendingChanges([id]));
      await app.device.advance(120_000);
    },
    onServer: (table: Parameters<typeof app.server.store.table>[0]) => app.server.store.table(table),
    /** Lets the next write of a change fail, as on a device that is full. */
    failNextWrite: () =>
      vi
        .spyOn(app.LocalCache, 'upsertEntityAndMergeEntityMap')
        .mockRejectedValueOnce(new DOMException('full', 'QuotaExceededError')),
  };
}
export type InDetail = Awaited<ReturnType<typeof inDetail>>;
