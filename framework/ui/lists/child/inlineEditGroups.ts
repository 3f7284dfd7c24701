import { DialogActionCreator } from '../../../actions/DialogActionCreator';
import { EntityAPI } from '../../../api/EntityAPI';
import { LoggerUtils } from '../../../common/device/LoggerUtils';
import { DialogTriggerEvaluator } from '../../../common/dialogs/DialogTriggerEvaluator';
import { makeTriggeredMap } from '../../../common/dialogs/DialogTriggerMap';
import { visibleGroups } from '../../../common/dialogs/visibleGroups';
import { application } from '../../../common/facts/application';
import type { DialogDefinition, DialogGroup } from '../../../common/records/dialogs';
import type { FilterLayoutResponse, FilterRow } from '../../../common/records/lists';

export type GroupsByRow = ReadonlyMap<string, readonly DialogGroup[]>;

/** The groups that the form would show for this record. The trigger map is its own: the open form keeps its one. */
async function groupsOf(dialog: DialogDefinition, primaryKey: string): Promise<DialogGroup[]> {
  const { maintables, subtables, groups, triggers } = dialog;
  const { Entity } = await EntityAPI.fetchToJudge([], maintables.table, subtables.table, primaryKey);
  const setters = DialogTriggerEvaluator.generateSetterMapForOnLoad(triggers, Entity);
  return visibleGroups(dialog, makeTriggeredMap(groups, setters));
}

/** Finds for each cost the groups of its own form, by which its inputs are checked. A row that fails gets none. */
export async function inlineEditGroups(
  layout: FilterLayoutResponse,
  rows: readonly FilterRow[],
): Promise<GroupsByRow> {
  const byRow = new Map<string, readonly DialogGroup[]>();
  const form = await DialogActionCreator.fetchDialog(layout.MainTableID, application.formFactor, true);
  if (!form.ok) {
    LoggerUtils.logZelkError(
      '[ChildFilterList - getDialogGroupForEntities] Failed to get dialog filter groups. Error ',
      form.error,
    );
    return byRow;
  }
  const dialog = form.result?.dialog;
  // A later read of the list has taken over.
  if (!dialog) return byRow;
  await Promise.all(
    rows.map(async ({ PrimaryKey }) => {
      try {
        byRow.set(PrimaryKey, await groupsOf(dialog, PrimaryKey));
      } catch (error) {
        LoggerUtils.logZelkError(
          '[ChildFilterList - getDialogGroupForEntities - getDialogFilterGroup] Failed to get entities. Error ',
          error,
        );
      }
    }),
  );
  return byRow;
}
