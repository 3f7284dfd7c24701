import { conditionalRule } from '../../../common/dialogs/conditionalRule';
import { columnValue, splitColumnName } from '../../../common/entities/entityMaps';
import type { EntityMap } from '../../../common/records/uploads';
import { StringUtils } from '../../../common/utils/StringUtils';
import type { FieldDescriptor, FieldFacts, FieldState, FormScope, TriggerOverride } from '../formTypes';

/** A field can ask to be disabled while another column holds a text, a list or a record. Numbers don't count. */
function isDisabledByFilledField({ userDefinedData }: FieldDescriptor, entities: EntityMap): boolean {
  const rule = userDefinedData?.DisableOnFieldSet;
  const column = rule && typeof rule === 'object' && 'FieldToCheck' in rule ? rule.FieldToCheck : undefined;
  const value = typeof column === 'string' ? columnValue(entities, column) : null;
  return typeof value !== 'number' && !StringUtils.isEmpty(value);
}

/**
 * How a field is drawn. Whatever hides or disables it wins. Whether it is required is said by its own rule, else by
 * the triggers, else by the layout.
 */
export function fieldState(
  { field, entities }: Pick<FieldFacts, 'field' | 'entities'>,
  form: Pick<FormScope, 'isEditMode' | 'overrideDisabled'> & { readonly unreadTables?: readonly string[] },
  trigger?: TriggerOverride,
): FieldState {
  const isUnread = form.unreadTables?.includes(splitColumnName(field.columnName)[0]);
  const isRequired = conditionalRule(field, 'Mandatory', entities) ?? trigger?.mandatory ?? field.isRequired;
  return {
    isVisible: trigger?.visible !== false && conditionalRule(field, 'Show', entities) !== false,
    isReadOnly: field.isReadonly || !form.isEditMode,
    isDisabled:
      trigger?.enable === false ||
      isUnread ||
      Boolean(form.overrideDisabled?.[field.columnName]) ||
      conditionalRule(field, 'Enable', entities) === false ||
      isDisabledByFilledField(field, entities),
    isRequired: form.isEditMode && !isUnread && isRequired,
  };
}
