import { RowLinks, TableIDs } from '../../../common/constants';
import { IsFeatureEnabled } from '../../../common/facts/features';
import type { FilterLayoutResponse } from '../../../common/records/lists';

type Layout = FilterLayoutResponse;

export const NOTE_COLUMNS: readonly string[] = ['OrderNotes', 'EquipmentNotes', 'EquipmentAttributeNotes'];

const METER_LINKS: readonly unknown[] = [
  RowLinks.assignmentMeterReading,
  RowLinks.equipmentMeterReading,
  RowLinks.asBuiltMeterReading,
];
/** The lists to which a technician adds records, unless the screen says otherwise. */
const GROWING_LINKS: readonly unknown[] = [
  RowLinks.timeReport,
  RowLinks.labor,
  RowLinks.travel,
  RowLinks.material,
  RowLinks.expense,
];

export const isOfTable = ({ MainTableID }: Layout, ...tables: readonly (keyof typeof TableIDs)[]): boolean =>
  tables.some((table) => TableIDs[table] === MainTableID?.toUpperCase());

/** Whether a field of that type has rows that are typed into. */
export const isEditableType = (listType: string): boolean => listType === 'EditableFilterControl';

export const isInspectionList = (layout: Layout): boolean =>
  isOfTable(layout, 'ServiceAssignmentElementValue');
export const isMaterialList = (layout: Layout): boolean =>
  isOfTable(layout, 'ServiceLine') && layout.RowLink === RowLinks.material;
export const isMeterList = (layout: Layout): boolean =>
  isOfTable(layout, 'EquipmentMeter', 'AsBuiltStructureMeters');

export const hasMeterRows = ({ RowLink }: Layout): boolean => METER_LINKS.includes(RowLink);
/** The rows of costs have an input for each editable column. */
export const hasCostRows = ({ RowLink }: Layout): boolean =>
  RowLink === RowLinks.expense && IsFeatureEnabled('MiscCostReporting');

/** The column that makes a list one of notes. */
export const notesColumnOf = (layout: Layout | undefined): string | undefined =>
  layout?.ColumnList.findLast(({ ColumnName }) => NOTE_COLUMNS.includes(ColumnName))?.ColumnName;

export const takesNewRecords = (layout: Layout): boolean =>
  GROWING_LINKS.includes(layout.RowLink) || isOfTable(layout, 'Opportunity');

export const canBeSorted = (layout: Layout, listType: string): boolean =>
  IsFeatureEnabled('ChildFilterSortButton') &&
  isEditableType(listType) &&
  isOfTable(layout, 'AsBuiltStructureMeters');
