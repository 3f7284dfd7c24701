import { TableIDs } from '../../common/constants';
import { getChildFilterParameters } from '../../common/lists/childParameters';
import { getValueFromFilterRow } from '../../common/lists/rowValues';
import { StringUtils } from '../../common/utils/StringUtils';
import { FilterListService } from '../../services/FilterListService';
import { type Params, startOfToday } from '../../services/filterlists/contentRequest';
import { BatchDlDB } from '../BatchDlDB';
import { chosenListId } from '../chosenList';
import { readAsShown } from '../contents/ChildFilterContentExecutor';
import { type Form, readForm } from '../screens/readForm';
import { FROM_SERVER, forAll } from '../steps';
import type { EntityBatch } from '../tables/EntityDLQueue';
import { ASSIGNMENT_ELEMENT } from '../tables/FilterLayoutColumnMapping';
import type { ChosenAssignment } from '../tables/ServAssignToDlList';
import { EntityQueueRunner } from './EntityQueueRunner';
import { preReadSafetyTasks } from './preReadSafetyTasks';

/** The panel's cards beside the assignment's own: their table, and the key of their record. */
const CARDS = [
  [TableIDs.Account, 'AccountId'],
  [TableIDs.Contact, 'ContactId'],
  [TableIDs.Equipment, 'EquipmentId'],
] as const;

interface Job extends ChosenAssignment {
  readonly elementId?: string;
  /** What all lists are asked with while the assignment is open. */
  readonly params: Params;
}
type ListToRead = readonly [filterGroupId: string, params: Params];

/** Joins the chosen assignments with their rows. One that was made on this device has none, and nothing to fetch. */
async function readJobs(): Promise<Job[]> {
  const filterGroupId = await chosenListId();
  const [chosen = [], layout, { FilterRow }] = await Promise.all([
    BatchDlDB.getServiceAssignmentToDlList(),
    FilterListService.getFilterLayout(filterGroupId, FROM_SERVER),
    readAsShown(filterGroupId, { P8: startOfToday() }),
  ]);
  return chosen.flatMap((job) =>
    FilterRow.filter((row) => StringUtils.equalsIgnoreCase(row.PrimaryKey, job.RowPrimaryKey)).map((row) => ({
      ...job,
      elementId: getValueFromFilterRow(layout, row, ASSIGNMENT_ELEMENT)?.toString(),
      params: getChildFilterParameters(layout, row),
    })),
  );
}

const queueRecords = ({ Main, Sub }: Form, PrimaryKeyList: EntityBatch['PrimaryKeyList']): Promise<void> =>
  BatchDlDB.addEntityDLQueueEntries({
    MainTableId: Main.TableId,
    MainTableName: Main.TableName,
    SubTableIdList: Sub.map(({ TableId }) => TableId),
    SubTableNameList: Sub.map(({ TableName }) => TableName),
    PrimaryKeyList,
  });

/** Queues the records of the cards, and gives the lists of their forms. */
async function queueCards(jobs: readonly Job[]): Promise<ListToRead[]> {
  const lists: ListToRead[] = [];
  for (const [table, key] of CARDS) {
    const form = await readForm(table);
    if (!form) continue;
    const withCard = jobs.filter((job) => job[key] && job[key] !== StringUtils.emptyGUID());
    await queueRecords(
      form,
      withCard.map((job) => ({ Main: job[key] ?? '' })),
    );
    lists.push(...form.childLists.flatMap((id) => withCard.map(({ params }) => [id, params] as const)));
  }
  return lists;
}

export const LeftPanelQueueManager = {
  /** Downloads the chosen assignments themselves, and the forms of their customer, contact and equipment with their lists. */
  async startProcessSequence(): Promise<boolean> {
    const [jobs, form] = await Promise.all([readJobs(), readForm(TableIDs.ServiceAssignment)]);
    if (!form) throw new Error('There is no form for assignments');
    await queueRecords(
      form,
      jobs.map(({ RowPrimaryKey, elementId }) => ({ Main: RowPrimaryKey, Sub: elementId })),
    );
    const lists = await queueCards(jobs);
    const hasRecords = await EntityQueueRunner.startQueueItemExecution();
    const hasLists = await forAll('LeftPanelQueueManager', lists, async ([id, params]) => {
      await FilterListService.getFilterLayout(id, FROM_SERVER);
      await readAsShown(id, params);
    });
    const hasTasks = await forAll('LeftPanelQueueManager', jobs, async ({ RowPrimaryKey }) => {
      await preReadSafetyTasks(RowPrimaryKey);
    });
    return hasRecords && hasLists && hasTasks;
  },
};
