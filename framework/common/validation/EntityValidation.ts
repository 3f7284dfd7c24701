import { DialogUtils } from '../dialogs/DialogUtils';
import { visibleGroups } from '../dialogs/visibleGroups';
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
  if (value === null || (typeof value === 'string' && !value.trim())) return true;
  const isNothing = value === undefined || Number(value) === 0;
  if (isChoice(name) && isNothing) return true;
  // "No" is 2 in the flag that asks whether the work went without an injury.
  const isRefused = name.endsWith('.InjuryFreeFlag') && Number(value) === 2;
  return type === 'CheckBox' && value !== undefined && (isNothing || isRefused);
}

/** What the technician sees on the selected tab and has to fill in. */
function mandatoryFields({ dialog, dialogTriggeredMap: map, selectedTabIndex }: OpenForm): DialogField[] {
  const hidden = new Set(map?.section.filter(({ visible }) => !visible).map(({ id }) => id));
  return (visibleGroups(dialog, map)[selectedTabIndex]?.section ?? [])
    .filter((section) => !hidden.has(section['@attributes'].id.toUpperCase()))
    .flatMap(DialogUtils.getDialogSectionFields)
    .filter(({ '@attributes': { name, mandatory } }) => {
      const entry = map?.column.find((column) => column.name === name);
      const isBound = name.includes('.');
      return isBound && entry?.visible !== false && (entry?.mandatory ?? mandatory === '1');
    });
}

export const EntityValidation = {
  /** The names of the empty mandatory fields, or null. */
  validateMandatory(form: OpenForm): string | null {
    const missing = mandatoryFields(form).filter((field) => {
      const column = convertIfColumnNameIsPrimaryKey(field['@attributes'].name);
      const changes = form.deltaEntityValueMap ?? {};
      if (Object.hasOwn(changes, column)) return isMissing(field, changes[column]);
      const [table, name] = splitColumnName(column);
      const record = form.entities[table];
      return !record || isMissing(field, record[name]);
    });
    return missing.map((field) => field['@attributes'].translatedname ?? '').join(', ') || null;
  },
};
