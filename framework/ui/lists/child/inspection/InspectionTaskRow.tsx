/*
 * Draws one row of an inspection list: the common list item with the task's result control inside
 * it. Values are read from the row's cells and passed down. The row's own edit mode, which a
 * cancelled inspection switches off, decides whether the control takes input and which class the
 * item gets.
 */
import { StatusType } from '../../../../common/constants';
import { ParseUtils } from '../../../../common/utils/ParseUtils';
import { InspectionTaskStore } from '../../../../stores/InspectionTaskStore';
import { text } from '../../../kit/text';
import type { ChildRowProps } from '../../rowTypes';
import { ChildFilterListItem } from '../rows/ChildFilterListItem';
import { cellOf, valueIn } from '../rows/cells';
import { InspectionResultSelection, isInWords } from './InspectionResultSelection';
import { UNIT } from './inspectionTask';

const RESULT = 'ServiceAssignmentElementValue.ReportedValue';

/** An inspection task with its result. A task of a cancelled inspection is only read. */
export function InspectionTaskRow(props: ChildRowProps) {
  const { row, layout } = props;
  const status = ParseUtils.parseInt(valueIn(row, 'ServiceAssignmentElement.Status'));
  const isCancelled = status === StatusType.CancelledNotification;
  // From here on `isEditMode` is for this row and `props.isEditMode` for the whole list.
  const isEditMode = props.isEditMode && !isCancelled;
  const resultType = valueIn(row, 'ServiceCheckListResult.ResultType');
  const unit = InspectionTaskStore.getMeasureDescription(String(valueIn(row, UNIT)));
  // Error messages are held back by the list's mode, so on a cancelled row too while others are
  // edited. The result and its unit are named in `shownApart` because the control inside shows
  // them.
  return (
    <ChildFilterListItem
      {...props}
      // While results are entered a tap must not leave the screen.
      onListItemClick={props.isEditMode || isCancelled ? undefined : props.onListItemClick}
      displayErrorMsg={props.isEditMode ? undefined : props.displayErrorMsg}
      shownApart={[RESULT, UNIT]}
      className={isEditMode ? (isInWords(resultType) ? 'has-words' : 'has-input') : undefined}
    >
      <InspectionResultSelection
        primaryKey={row.filterRow.PrimaryKey}
        layout={layout}
        filterRow={row.filterRow}
        checkListResultId={String(valueIn(row, 'ServiceCheckListResult.ServiceCheckListResultID') ?? '')}
        resultType={resultType}
        noOfDecimals={valueIn(row, 'ServiceCheckListResult.NoOfDecimals')}
        unit={String(unit ?? '')}
        label={cellOf(row, RESULT)?.column.Caption || text('Label_Result', 'Result')}
        isEditMode={isEditMode}
      />
    </ChildFilterListItem>
  );
}
