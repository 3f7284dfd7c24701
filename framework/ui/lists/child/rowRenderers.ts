import { RowLinks } from '../../../common/constants';
import { IsFeatureEnabled } from '../../../common/facts/features';
import type { FilterLayoutResponse } from '../../../common/records/lists';
import type { EditableColumn, RowRenderer } from '../rowTypes';
import { InspectionTaskRow } from './inspection/InspectionTaskRow';
import { isEditableType, isInspectionList } from './listKind';
import { ChildFilterListItem } from './rows/ChildFilterListItem';
import { EditableChildListItem } from './rows/EditableChildListItem';

/** Safety tasks with remarks are answered in the safety check, not in their list. */
const isAnsweredElsewhere = ({ RowLink }: FilterLayoutResponse): boolean =>
  IsFeatureEnabled('AllowRemarksAgainstSafetyCheckTasks') && RowLink === RowLinks.safetyInspectionLine;

const ROW_RENDERERS: readonly RowRenderer[] = [
  {
    fits: (layout, listType) =>
      isEditableType(listType) && isInspectionList(layout) && !isAnsweredElsewhere(layout),
    Row: InspectionTaskRow,
  },
  { fits: (_layout, _listType, editableColumns) => editableColumns.length > 0, Row: EditableChildListItem },
];

/** The component that draws the rows of a list. Rows that are of no special kind are only read. */
export const rowRendererOf = (
  layout: FilterLayoutResponse,
  listType: string,
  editableColumns: readonly EditableColumn[],
): RowRenderer['Row'] =>
  ROW_RENDERERS.find(({ fits }) => fits(layout, listType, editableColumns))?.Row ?? ChildFilterListItem;
