import { splitColumnName } from '../entities/entityMaps';
import type {
  DialogDefinition,
  DialogField,
  DialogGroup,
  DialogSection,
  DialogTable,
} from '../records/dialogs';
import type { EntityMap } from '../records/uploads';
import { parseDialogXml } from './parseDialogXml';
import { readUserDefinedData } from './userDefinedData';

type Groups = DialogDefinition['groups'] | readonly DialogGroup[];

const getDialogSectionFields = (section: DialogSection): readonly DialogField[] => section.fields.field;

function fieldsOf(groups: Groups | null | undefined): readonly DialogField[] {
  const list = !groups ? [] : 'group' in groups ? groups.group : groups;
  return list.flatMap(({ section }) => section.flatMap(getDialogSectionFields));
}
const fieldOf = (groups: Groups | null | undefined, columnName: string): DialogField | undefined =>
  fieldsOf(groups).find((field) => field['@attributes'].name === columnName);

const LIST_FIELDS = ['FilterListControl', 'EditableFilterControl', 'FilterBrowseControl'];

export const DialogUtils = {
  getDialogSectionFields,

  /** Gives the fields of these types, in the order of the form. */
  getFieldsByType(dialog: DialogDefinition, types: readonly string[]): DialogField[] {
    return fieldsOf(dialog.groups).filter((field) => types.includes(field['@attributes'].type));
  },

  /** Gives the ids of the lists that fields of these types show, each once and in the order of the form. */
  getListIds(dialog: DialogDefinition, types: readonly string[] = LIST_FIELDS): string[] {
    const fields = DialogUtils.getFieldsByType(dialog, types);
    return [...new Set(fields.flatMap((field) => field['@attributes'].filtergroupid || []))];
  },

  isColumnExistingInDialog: (dialog: DialogDefinition, tableName: string, columnName: string): boolean =>
    fieldOf(dialog.groups, `${tableName}.${columnName}`) !== undefined,

  getColumnAttributesFromDialogFilterGroup: (
    groups: Groups | null | undefined,
    columnName: string,
  ): DialogField['@attributes'] | undefined => fieldOf(groups, columnName)?.['@attributes'],

  getSubTableAttributesByTableId(
    tableId: string,
    dialog: DialogDefinition,
  ): DialogTable['@attributes'] | undefined {
    const id = tableId.toUpperCase();
    const table = dialog.subtables.table.find((one) => one['@attributes'].tableid.toUpperCase() === id);
    return table?.['@attributes'];
  },

  /** Gives the columns' labels by "Table.Column"; a column that the form lacks has no entry. */
  findColumnLabelFromDialog(
    dialog: DialogDefinition,
    tableName: string,
    columnNames: readonly string[],
  ): Record<string, string> {
    const labels = columnNames.flatMap((column) => {
      const name = `${tableName}.${column}`;
      const field = fieldOf(dialog.groups, name);
      return field ? [[name, field['@attributes'].translatedname ?? '']] : [];
    });
    return Object.fromEntries(labels);
  },

  /** Gives one value of a field's user-defined data as text; undefined when the data lacks the key. */
  getUserDefinedValue(userDefinedData: string | null | undefined, key: string): string | undefined {
    const value = readUserDefinedData(userDefinedData)?.[key];
    return typeof value === 'string' || value === undefined ? value : JSON.stringify(value);
  },

  /**
   * Gives each table of the form a record, with null in every field: what is typed into a field of a table that
   * nothing was loaded for has its place then, and an empty mandatory one is noticed.
   */
  addDialogEntities(dialog: DialogDefinition, entities: EntityMap): EntityMap {
    const columns = fieldsOf(dialog.groups).map((field) => splitColumnName(field['@attributes'].name));
    for (const { '@attributes': table } of [dialog.maintables.table, ...dialog.subtables.table]) {
      const own = columns.filter(([name, column]) => name === table.name && column);
      entities[table.name] ??= Object.fromEntries(own.map(([, column]) => [column, null]));
    }
    return entities;
  },

  // This app uses nothing of what follows.
  parseDialogXml,

  isColumnExistingInDialogFilterGroup: (groups: Groups | null | undefined, columnName: string): boolean =>
    fieldOf(groups, columnName) !== undefined,
};
