import './InspectionTaskOptions.css';
import { InspectionTaskActionCreator } from '../../../../actions/InspectionTaskActionCreator';
import { ScreenUtils } from '../../../../common/device/ScreenUtils';
import { Icon } from '../../../kit/icons/Icon';
import { BusyIndicator } from '../../../kit/notices/BusyIndicator';
import { type InspectionTask, placeOfTask } from './inspectionTask';
import { resultValueText, useResultValues } from './useResultValues';

export interface InspectionTaskOptionsProps extends InspectionTask {
  /** The value that is reported so far. */
  chosenValue?: string;
}

/** The values from which an inspection task is answered. A tap hands the choice to `InspectionTaskStore`. */
export function InspectionTaskOptions(props: InspectionTaskOptionsProps) {
  const { options, notice } = useResultValues(props.checkListResultId);
  if (notice) return <p role="status">{notice}</p>;
  if (!options) return <BusyIndicator />;
  const chosen = options.find(({ ExpectedValue }) => String(ExpectedValue) === props.chosenValue);
  return (
    <ul className={`inspection-task-options ${ScreenUtils.isWide() ? 'tablet' : 'phone'}`}>
      {options.map((data) => (
        <li key={String(data.PrimaryKey)}>
          <button
            type="button"
            value={String(data.ExpectedValue)}
            aria-current={data === chosen || undefined}
            // biome-ignore lint/a11y/noAutofocus: the entries come after their popup has opened, and the keys need a start
            autoFocus={data === (chosen ?? options[0])}
            onClick={() =>
              InspectionTaskActionCreator.onInspectionCheckListValueSelected({ ...placeOfTask(props), data })
            }
          >
            {resultValueText(data)}
            {data === chosen && <Icon source="#icon-check" />}
          </button>
        </li>
      ))}
    </ul>
  );
}
