import { DialogUtils } from '../../common/dialogs/DialogUtils';
import { convertIfColumnNameIsPrimaryKey, splitColumnName } from '../../common/entities/entityMaps';
import type { DialogGroup, DialogTriggeredMap } from '../../common/records/dialogs';
import type { EntityMap } from '../../common/records/uploads';
import type { Changes } from './deltaMap';

/**
 * The rule of the other application (HUX), which Vokaline never uses: names of the mandatory fields that are empty on
 * any tab, where a zero is empty too. Vokaline's rule is `validateMandatory` of `EntityValidation`.
 */
export function emptyHuxMandatoryFields(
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
