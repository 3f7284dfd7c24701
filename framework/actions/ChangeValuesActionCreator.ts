import { dispatch } from '../common/dispatch/CommonDispatcher';
import { splitColumnName } from '../common/entities/entityMaps';
import type { EntityRecord } from '../common/records/uploads';
import { StringUtils } from '../common/utils/StringUtils';
import { announce } from './announce';

/**
 * Finds the values that follow from a choice, by column. The field's definition has an entry for each such choice:
 * `{ "SupportedTypes": [{ "Value": "<the code's key>", "Columns": { "Account.City": "Oslo" } }] }`.
 */
function mappedValues({ SupportedTypes }: EntityRecord, chosen: unknown): EntityRecord {
  const entries: EntityRecord[] = Array.isArray(SupportedTypes) ? SupportedTypes.map(Object) : [];
  const entry = entries.find(({ Value }) => StringUtils.equalsIgnoreCase(String(Value), String(chosen)));
  if (!entry) throw new Error(`No values follow from ${String(chosen)}`);
  const columns = Object.entries(Object(entry.Columns));
  return Object.fromEntries(columns.map(([name, value]) => [splitColumnName(name)[1] || name, value]));
}

export const ChangeValuesActionCreator = {
  /** Hands the form's other fields the values that follow from a choice in the field `controlName`. */
  setMappedValues(userDefinedData: EntityRecord, chosen: unknown, controlName: string) {
    dispatch('CHANGE_VALUES_STARTED');
    return announce(
      'ChangeValuesActionCreator - setMappedValues',
      async () => ({ ...mappedValues(userDefinedData, chosen), controlName }),
      (values) => dispatch('CHANGE_VALUES_FINISHED', values),
      (error) => dispatch('CHANGE_VALUES_FINISHED_WITH_ERRORS', error),
    );
  },
};
