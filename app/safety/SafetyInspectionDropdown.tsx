import { useState } from 'react';
import { SafetyCheckActionCreator } from 'tavrin-common/actions/SafetyCheckActionCreator';
import { VALUE } from 'tavrin-common/api/safety/tasks';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import type { SafetyTask } from 'tavrin-common/stores/SafetyCheckStore';
import { Dropdown } from 'tavrin-common/ui/kit/fields/Dropdown';
import { resultValueText, useResultValues } from 'tavrin-common/ui/lists/child/inspection/useResultValues';
import { failureOf, REPORTED_VALUE } from './taskTexts';

export interface TaskInputProps {
  task: SafetyTask;
  label: string;
  isRequired?: boolean;
}

/** An option reads "Y - Yes"; one whose name is its value says it once. */
const entryOf = (option: EntityRecord) => ({
  value: String(option.ExpectedValue),
  description: option.Name === option.ExpectedValue ? String(option.Name) : resultValueText(option),
  option,
});

/** The value of a task that is answered from the options of its result. */
export function SafetyInspectionDropdown({ task, label, isRequired }: TaskInputProps) {
  const options = useResultValues(String(task.ServiceCheckListResult?.PrimaryKey ?? ''));
  const [pickedName, setPickedName] = useState('');
  const value = String(task[VALUE].ReportedValue ?? '');

  function pick(resultValue: EntityRecord): void {
    setPickedName(String(resultValue.Name ?? ''));
    const serviceAssignmentElementValueID = String(task[VALUE].PrimaryKey);
    SafetyCheckActionCreator.onInspectionCheckListValueSelected({
      resultValue,
      serviceAssignmentElementValueID,
    });
  }
  return (
    <Dropdown<ReturnType<typeof entryOf>>
      label={label}
      isRequired={isRequired}
      menuItems={options?.map(entryOf)}
      selectedDropDownMenu={value ? { value, description: pickedName || value, option: {} } : undefined}
      errorMessage={failureOf(task, REPORTED_VALUE)}
      onDropDownMenuItemSelected={({ option }) => pick(option)}
    />
  );
}
