import { base64 } from '../../core/codec/base64';
import { conditionalRule } from '../dialogs/conditionalRule';
import { DialogUtils } from '../dialogs/DialogUtils';
import { readUserDefinedData } from '../dialogs/userDefinedData';
import { visibleGroups, visibleSections } from '../dialogs/visibleGroups';
import { convertIfColumnNameIsPrimaryKey, splitColumnName } from '../entities/entityMaps';
import { IsFeatureEnabled } from '../facts/features';
import type { DialogDefinition, DialogField, DialogTriggeredMap } from '../records/dialogs';
import type { EntityMap } from '../records/uploads';

interface OpenForm {
  dialogTriggeredMap: DialogTriggeredMap | null;
  selectedTabIndex: number;
  dialog: DialogDefinition;
  deltaEntityValueMap: Readonly<Record<string, unknown>> | null | undefined;
  entities: EntityMap;
  /** The record with its pending changes, which the fields' own rules look at. */
  currentEntities?: EntityMap;
  /** Their fields are locked, and so cannot be filled. */
  unreadTables?: readonly string[];
  /** The record is the device's own, which has no empty columns. In the server's, a missing column is a fault of the form. */
  isOfDevice?: boolean;
}

/** Columns in which 0 means that nothing was chosen. */
const CHOICES: ReadonlySet<string> = new Set([
  'ServiceLine.LineType',
  'ServiceLineAddress.AddressSource',
  'ServiceLineAddress.AddressType',
  'ServiceLine.PriceOrigin',
  'ServiceAssignmentReportedTime.InjuryFreeFlag',
]);
const isChoice = (column: string): boolean =>
  CHOICES.has(column) ||
  column.endsWith('.ReferenceOrderCategory') ||
  (column === 'ServiceMiscCostLine.PriceOrigin' && IsFeatureEnabled('UseTkw402MiForMiscCost'));

function isMissing({ '@attributes': { name, type } }: DialogField, value: unknown): boolean {
  const written = type === 'NotebookControl' && value ? base64.read(String(value)) : value;
  if (written === null || (typeof written === 'string' && !written.trim())) return true;
  const isNothing = value === undefined || Number(value) === 0;
  if (isChoice(name) && isNothing) return true;
  // "No" is 2 in the flag that asks whether the work went without an injury.
  const isRefused = name.endsWith('.InjuryFreeFlag') && Number(value) === 2;
  return type === 'CheckBox' && value !== undefined && (isNothing || isRefused);
}

/** What the technician sees on the selected tab and has to fill in. A field's own rule goes before the triggers. */
function mandatoryFields(form: OpenForm): DialogField[] {
  const { dialog, dialogTriggeredMap: map, selectedTabIndex, currentEntities = form.entities } = form;
  return visibleSections(visibleGroups(dialog, map)[selectedTabIndex], map)
    .flatMap(DialogUtils.getDialogSectionFields)
    .filter(({ '@attributes': { name, mandatory, userdefineddata } }) => {
      const entry = map?.column.find((column) => column.name === name);
      const field = { columnName: name, userDefinedData: readUserDefinedData(userdefineddata) };
      const isShown = entry?.visible !== false && conditionalRule(field, 'Show', currentEntities) !== false;
      const isRequired = conditionalRule(field, 'Mandatory', currentEntities) ?? entry?.mandatory;
      return name.includes('.') && isShown && (isRequired ?? mandatory === '1');
    });
}

export const EntityValidation = {
  emptyMandatoryFields: (form: OpenForm): DialogField[] =>
    mandatoryFields(form).filter((field) => {
      const column = convertIfColumnNameIsPrimaryKey(field['@attributes'].name);
      const changes = form.deltaEntityValueMap ?? {};
      if (Object.hasOwn(changes, column)) return isMissing(field, changes[column]);
      const [table, name] = splitColumnName(column);
      if (form.unreadTables?.includes(table)) return false;
      const record = form.entities[table];
      return !record || isMissing(field, form.isOfDevice ? (record[name] ?? null) : record[name]);
    }),
  /** The names of the empty mandatory fields, or null. */
  validateMandatory(form: OpenForm): string | null {
    const missing = EntityValidation.emptyMandatoryFields(form);
    return missing.map((field) => field['@attributes'].translatedname ?? '').join(', ') || null;
  },
};
