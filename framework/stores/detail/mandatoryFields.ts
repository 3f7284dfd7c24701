import { DialogUtils } from '../../common/dialogs/DialogUtils';
import { convertIfColumnNameIsPrimaryKey, splitColumnName } from '../../common/entities/entityMaps';
import type { DialogGroup, DialogTriggeredMap } from '../../common/records/dialogs';
import type { EntityMap } from '../../common/records/uploads';
import type { Changes } from './deltaMap';

/**
 * Names of the mandatory fields that are empty on any tab, as the other application asks it: a zero is empty too.
 * For this one, see `EntityValidation`.
 */
export function emptyMandatoryFields(
  groups: readonly DialogGroup[],
  map: DialogTriggeredMap | null,
  changes: Changes,
  entities: EntityMap,
): string[] {
  const isMandatory = (name: string, mandatory?: string): boolean =>
    map?.column.find((column) => column.name === name)?.mandatory ?? mandatory === '1';
  const isEmpty = (name: string): boolean => {
    const key = convertIfColumnNameIsPrimaryKey(name);
    const [table, column] = splitColumnName(key);
    const record = entities[table];
    return !record || !(Object.hasOwn(changes, key) ? changes[key] : record[column]);
  };
  return groups
    .flatMap(({ section }) => section.flatMap(DialogUtils.getDialogSectionFields))
    .map((field) => field['@attributes'])
    .filter(({ name }) => name.split('.').length === 2)
    .filter(({ name, mandatory }) => isMandatory(name, mandatory) && isEmpty(name))
    .map(({ translatedname }) => translatedname ?? '');
}
