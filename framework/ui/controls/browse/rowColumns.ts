import { DialogUtils } from '../../../common/dialogs/DialogUtils';
import { columnValue } from '../../../common/entities/entityMaps';
import type { DialogDefinition } from '../../../common/records/dialogs';
import type { EntityMap } from '../../../common/records/uploads';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import { listOf } from '../recordValues';
import { isMultiFilter } from './recordFilter';

/** Whether the form has a field in which the column can be entered. */
function isEntered(column: string, dialog: DialogDefinition | null): boolean {
  const field = DialogUtils.getColumnAttributesFromDialogFilterGroup(dialog?.groups, column);
  return field !== undefined && field.readonly !== '1';
}

/**
 * The columns that a record only shows of the row that a field stands for, such as the stock of an item. Nobody can enter
 * them, so they are always those of that row.
 */
export const rowColumnsOf = (data: UserDefinedData, dialog: DialogDefinition | null): string[] =>
  listOf(data.SetVal).filter((entry) => !entry.includes('=') && !isEntered(entry, dialog));

/** The columns that say which row a value stands for, where its key alone doesn't: an item has a row in each warehouse. */
export const placeColumnsOf = (data: UserDefinedData): string[] =>
  data.DisregardDefaultFtr === true && isMultiFilter(data) ? listOf(data.Val) : [];

/** What the record has in these columns beside the field's own, as one text. */
export function placeOf(data: UserDefinedData, controlName: string, read: () => EntityMap): string {
  const columns = placeColumnsOf(data).filter((column) => column !== controlName);
  const record = columns.length ? read() : {};
  return columns.map((column) => columnValue(record, column)).join();
}
