import { SafetyCheckActionCreator } from 'tavrin-common/actions/SafetyCheckActionCreator';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { Dropdown, type DropdownProps } from 'tavrin-common/ui/kit/fields/Dropdown';
import { resultValueText, useResultValues } from 'tavrin-common/ui/lists/child/inspection/useResultValues';

const entryOf = (option: EntityRecord) => ({
  value: String(option.ExpectedValue),
  description: resultValueText(option),
  option,
});

type Entry = ReturnType<typeof entryOf>;

export interface SafetyInspectionOptionsProps
  extends Pick<DropdownProps<Entry>, 'label' | 'isRequired' | 'errorMessage'> {
  checkListResultId: string;
  /** The key of the task's value, which gets the picked option. */
  serviceAssignmentElementValueID: string;
  selected: Omit<Entry, 'option'> | undefined;
  /** Gets the name of the picked option. */
  onPicked: (name: string) => void;
}

/** Offers the options of a check-list result, and reports the one that is picked. */
export function SafetyInspectionOptions(props: SafetyInspectionOptionsProps) {
  const { checkListResultId, serviceAssignmentElementValueID, selected, onPicked, ...field } = props;
  const { options, notice } = useResultValues(checkListResultId);

  function pick({ option: resultValue }: Entry): void {
    onPicked(String(resultValue.Name ?? ''));
    SafetyCheckActionCreator.onInspectionCheckListValueSelected({
      resultValue,
      serviceAssignmentElementValueID,
    });
  }
  return (
    <Dropdown<Entry>
      {...field}
      menuItems={options?.map(entryOf)}
      notice={notice}
      selectedDropDownMenu={selected && { ...selected, option: {} }}
      onDropDownMenuItemSelected={pick}
    />
  );
}
