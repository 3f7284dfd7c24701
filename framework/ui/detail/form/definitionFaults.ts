import { TriggerConstants } from '../../../common/constants';
import { EntityUtils } from '../../../common/entities/EntityUtils';
import { convertIfColumnNameIsPrimaryKey, splitColumnName } from '../../../common/entities/entityMaps';
import type { DialogDefinition, DialogTrigger } from '../../../common/records/dialogs';
import type { EntityMap } from '../../../common/records/uploads';
import { fieldDescriptor, fieldsOf } from './fieldDescriptor';

export interface UnreadableField {
  readonly groupName: string;
  readonly fieldName: string;
}

/**
 * Finds the first field whose extra rules are no JSON. Its limits and linked columns are then unknown, so the form
 * cannot be used: it might save what the rules forbid.
 */
export function unreadableField({ groups }: DialogDefinition): UnreadableField | undefined {
  return groups.group.flatMap((group) =>
    group.section
      .flatMap(({ fields }) => fields.field.map((field) => field['@attributes']))
      .filter(
        (field) => /\{|%7B/i.test(field.userdefineddata ?? '') && !fieldDescriptor(field).userDefinedData,
      )
      .map(({ name }) => ({ groupName: group['@attributes'].translatedname, fieldName: name })),
  )[0];
}

/** A table of the form may have any column while it has no record, or only one that the device has made up. */
function isMissing(columnName: string, { maintables, subtables }: DialogDefinition, entities: EntityMap) {
  const [table, column] = splitColumnName(columnName);
  const [, keptAs] = splitColumnName(convertIfColumnNameIsPrimaryKey(columnName));
  const record = entities[table];
  const isMain = table === maintables.table['@attributes'].name;
  if (!record || !(isMain || record.PrimaryKey))
    return ![maintables.table, ...subtables.table].some((one) => one['@attributes'].name === table);
  return (
    !EntityUtils.isHuxNotebook(table) && !Object.hasOwn(record, column) && !Object.hasOwn(record, keptAs)
  );
}

const isOneOf = (known: object, word: string): boolean => Object.values(known).includes(word);

function triggerFaults(trigger: DialogTrigger, dialog: DialogDefinition, entities: EntityMap): string[] {
  const { TriggerEvents, ConditionOperators, SetterActions } = TriggerConstants;
  const { group: groups } = dialog.groups;
  const idsOf = (parts: readonly { '@attributes': { id: string } }[]) =>
    parts.map((part) => part['@attributes'].id.toUpperCase());
  const targets = new Map([
    ['group', idsOf(groups)],
    ['section', idsOf(groups.flatMap(({ section }) => section))],
    ['column', fieldsOf(groups).map(({ columnName }) => columnName)],
  ]);
  return [
    !isOneOf(TriggerEvents, trigger.event) && `the unknown event "${trigger.event}"`,
    ...trigger.conditions.flatMap(({ column, operator }) => [
      !isOneOf(ConditionOperators, operator) && `the unknown operator "${operator}"`,
      isMissing(column, dialog, entities) && `the missing column ${column}`,
    ]),
    ...trigger.setters.flatMap(({ type, action, id = '', name = '' }) => [
      !isOneOf(SetterActions, action) && `the unknown action "${action}"`,
      !targets.get(type)?.includes(type === 'column' ? name : id.toUpperCase()) &&
        `the ${type} ${name || id}, which the form does not have`,
    ]),
  ].filter((fault) => fault !== false);
}

/** Lists what is wrong with a form that can be drawn all the same, in words for whoever keeps the definitions. */
export function definitionFaults(dialog: DialogDefinition, entities: EntityMap): string[] {
  return [
    ...fieldsOf(dialog.groups.group)
      .filter(({ columnName }) => columnName.includes('.') && isMissing(columnName, dialog, entities))
      .map(({ columnName }) => `The record has no column ${columnName}.`),
    ...dialog.triggers.flatMap((trigger, index) =>
      triggerFaults(trigger, dialog, entities).map((fault) => `Trigger ${index + 1} names ${fault}.`),
    ),
  ];
}
