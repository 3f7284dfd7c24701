import { TableIDs } from '../../common/constants';
import { getChildFilterParameters } from '../../common/lists/childParameters';
import { keyedRows } from '../../common/lists/keyedRows';
import { getValueFromFilterRow } from '../../common/lists/rowValues';
import { StringUtils } from '../../common/utils/StringUtils';
import { jobReader } from '../../services/assignments/readJob';
import { FilterListService } from '../../services/FilterListService';
import { type Params, startOfToday } from '../../services/filterlists/contentRequest';
import { BatchDlDB } from '../BatchDlDB';
import { chosenListId } from '../chosenList';
import { type Form, readForm } from '../screens/readForm';
import { FROM_SERVER, forAll } from '../steps';
import { ASSIGNMENT_ELEMENT } from '../tables/FilterLayoutColumnMapping';
import type { ChosenAssignment } from '../tables/ServAssignToDlList';
import { EntityQueueRunner } from './EntityQueueRunner';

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
interface ListToRead {
  readonly id: string;
  readonly params: Params;
}

/** Joins the chosen assignments with their rows. One that was made on this device has none, and nothing to fetch. */
async function readJobs(): Promise<Job[]> {
  const filterGroupId = await chosenListId();
  const [chosen = [], { Layout, FilterRow }] = await Promise.all([
    BatchDlDB.getServiceAssignmentToDlList(),
    FilterListService.getContentAsShown(filterGroupId, { P8: startOfToday() }, { mode: FROM_SERVER }),
  ]);
  const rows = keyedRows(FilterRow);
  return chosen.flatMap((job) =>
    rows
      .filter((row) => StringUtils.equalsIgnoreCase(row.PrimaryKey, job.RowPrimaryKey))
      .map((row) => ({
        ...job,
        elementId: getValueFromFilterRow(Layout, row, ASSIGNMENT_ELEMENT)?.toString(),
        params: getChildFilterParameters(Layout, row),
      })),
  );
}

/** Lists what the form shows for each of the jobs, and what it offers them to choose from. */
const listsOf = ({ childLists, browseLists }: Form, jobs: readonly Job[]): ListToRead[] =>
  [...childLists, ...browseLists].flatMap((id) => jobs.map(({ params }) => ({ id, params })));

/** Queues the records of the cards, and gives the lists of their forms. */
async function queueCards(jobs: readonly Job[]): Promise<ListToRead[]> {
  const lists: ListToRead[] = [];
  for (const [table, key] of CARDS) {
    const form = await readForm(table);
    if (!form) continue;
    const withCard = jobs.filter((job) => job[key] && job[key] !== StringUtils.emptyGUID());
    await BatchDlDB.addEntityDLQueueEntries({
      MainTableId: form.Main.TableId,
      MainTableName: form.Main.TableName,
      SubTableIdList: form.Sub.map(({ TableId }) => TableId),
      SubTableNameList: form.Sub.map(({ TableName }) => TableName),
      PrimaryKeyList: withCard.map((job) => ({ Main: job[key] ?? '' })),
    });
    lists.push(...listsOf(form, withCard));
  }
  return lists;
}

export const LeftPanelQueueManager = {
  /**
   * Downloads the chosen assignments themselves, and the forms of their customer, contact and equipment with their lists.
   * `isThere`: the server has at least one of the assignments.
   */
  async startProcessSequence(): Promise<{ isComplete: boolean; isThere: boolean }> {
    const [jobs, form] = await Promise.all([readJobs(), readForm(TableIDs.ServiceAssignment)]);
    if (!form) throw new Error('There is no form for assignments');
    // The work tables have led to the lists of the assignments' own form, but not to what it offers to choose from.
    const lists = [...(await queueCards(jobs)), ...listsOf({ ...form, childLists: [] }, jobs)];
    const hasRecords = await EntityQueueRunner.startQueueItemExecution();
    const hasLists = await forAll('LeftPanelQueueManager', lists, async ({ id, params }) => {
      await FilterListService.getContentAsShown(id, params, { mode: FROM_SERVER });
    });
    const readJob = jobReader();
    let isThere = false;
    const hasJobs = await forAll('LeftPanelQueueManager', jobs, async (job) => {
      const { RowPrimaryKey: assignmentId, elementId, EquipmentId: equipmentId } = job;
      isThere = (await readJob({ assignmentId, elementId, equipmentId })) || isThere;
    });
    return { isComplete: hasRecords && hasLists && hasJobs, isThere };
  },
};
