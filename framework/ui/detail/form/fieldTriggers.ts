import type { DialogTriggeredMap } from '../../../common/records/dialogs';
import type { TriggerOverride } from '../formTypes';

/** What the triggers say of a column; undefined when none has named it. */
export function triggerOverride(
  map: DialogTriggeredMap | null,
  columnName: string,
): TriggerOverride | undefined {
  const entry = map?.column.find(({ name }) => name === columnName);
  if (!entry) return undefined;
  const { visible, enable, mandatory, clearValue = false, setValue, value, columnToSet } = entry;
  const order = setValue && value && columnToSet ? { setValue, value, columnToSet } : {};
  return { visible, enable, mandatory, clearValue, ...order };
}

/** Whether a trigger has enabled the tab. No tab is enabled by itself. */
export const isGroupEnabled = (map: DialogTriggeredMap | null, groupId: string): boolean =>
  map?.group.find(({ id }) => id === groupId.toUpperCase())?.enabled ?? false;
