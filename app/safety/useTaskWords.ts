import { hasRemarks, VALUE } from 'tavrin-common/api/safety/tasks';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { SafetyCheckStore, type SafetyTask } from 'tavrin-common/stores/SafetyCheckStore';
import { text } from 'tavrin-common/ui/kit/text';
import { AppCodeGroupIDs } from '../base/AppCodeGroupIDs';
import { useCodes } from '../base/codes';
import { REPORTED_VALUE, rowTexts } from './taskTexts';

/** Gives what a task is called, and the unit of its value. */
export function useTaskWords(task: SafetyTask): { name: string; unit: string } {
  const units = useCodes(AppCodeGroupIDs.kUnitCODE);
  if (hasRemarks()) {
    const { title, textOf } = rowTexts(task);
    const column = SafetyCheckStore.getEditableColumns()?.find(
      ({ columnName }) => columnName === REPORTED_VALUE,
    );
    return { name: title, unit: textOf(column?.readOnlyColumnName) };
  }
  const unitKey = String(task[VALUE].UnitCODE ?? task.ServiceCheckListTask?.UnitCODE);
  const unit = units.find(({ PrimaryKey }) => StringUtils.equalsIgnoreCase(String(PrimaryKey), unitKey));
  return {
    name: String(task.ServiceCheckListTask?.Description || text('Label_Result', 'Result')),
    unit: String(unit?.GlobalCodeId ?? ''),
  };
}
