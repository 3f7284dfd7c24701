/*
 * Turns the raw string attributes of a layout field into a typed record, and gathers those records
 * for whole tabs. A conversion is kept against its attributes object, so a repeated call returns
 * the same record and callers may compare by identity. The upper-case flag is worked out anew on
 * each call, because it also hangs on a feature switch; a kept record is handed out only while its
 * flag still agrees.
 */
import { EMPTY_GUID, FeatureConstants } from '../../../common/constants';
import { readUserDefinedData } from '../../../common/dialogs/userDefinedData';
import { IsFeatureEnabled } from '../../../common/facts/features';
import type { DialogField, DialogGroup } from '../../../common/records/dialogs';
import type { FieldDescriptor } from '../formTypes';

type Attributes = DialogField['@attributes'];

const known = new WeakMap<Attributes, FieldDescriptor>();
/**
 * Missing, non-numeric, zero and negative texts all give undefined, since NaN > 0 is false too:
 * '40' gives 40, '0' gives undefined.
 */
const positive = (text: string | undefined): number | undefined =>
  Number(text) > 0 ? Number(text) : undefined;

function read(attributes: Attributes, upperCaseOnly: boolean | undefined): FieldDescriptor {
  const codeGroupId = attributes.codegroupid?.toUpperCase();
  return {
    columnName: attributes.name ?? '',
    columnId: attributes.columnid ?? '',
    dbType: attributes.dbtype?.toLowerCase() ?? '',
    fieldType: attributes.type ?? '',
    label: attributes.translatedname ?? '',
    maxLength: positive(attributes.length),
    isReadonly: attributes.readonly === '1',
    isRequired: attributes.mandatory === '1',
    isTimeEnabled: attributes.istimeenabled === '1',
    minuteInterval: attributes.interval === '1' ? positive(attributes.minuteinterval) : undefined,
    upperCaseOnly,
    filterGroupId: attributes.filtergroupid,
    codeGroupId: codeGroupId && codeGroupId !== EMPTY_GUID ? codeGroupId : undefined,
    subtableId1: attributes.subtableid1,
    subtableId2: attributes.subtableid2,
    userDefinedData: readUserDefinedData(attributes.userdefineddata) ?? null,
  };
}

/** A field of the layout as the rules and controls read it. The same attributes give the very same record. */
export function fieldDescriptor(attributes: Attributes): FieldDescriptor {
  const knowsUpperCase =
    attributes.uppercaseonly !== undefined &&
    IsFeatureEnabled(FeatureConstants.UpdateCustomerOrderNumberForDispatchedWO);
  // Undefined means that the layout or the feature leaves it open, which is not the same as false.
  const upperCaseOnly = knowsUpperCase ? attributes.uppercaseonly === '1' : undefined;
  const kept = known.get(attributes);
  // Without this comparison a record made before the feature was switched would keep its old flag.
  if (kept && kept.upperCaseOnly === upperCaseOnly) return kept;
  const field = read(attributes, upperCaseOnly);
  known.set(attributes, field);
  return field;
}

/** The fields of these tabs, in the order of the layout. */
export const fieldsOf = (groups: readonly DialogGroup[]): FieldDescriptor[] =>
  groups
    .flatMap(({ section }) => section.flatMap(({ fields }) => fields.field))
    .map((field) => fieldDescriptor(field['@attributes']));
