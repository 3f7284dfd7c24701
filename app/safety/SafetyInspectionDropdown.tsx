import { useState } from 'react';
import { VALUE } from 'tavrin-common/api/safety/tasks';
import type { SafetyTask } from 'tavrin-common/stores/SafetyCheckStore';
import { SafetyInspectionOptions } from './SafetyInspectionOptions';
import { failureOfValue } from './taskTexts';

export interface TaskInputProps {
  task: SafetyTask;
  label: string;
  isRequired?: boolean;
}

/** The value of a task that is answered from the options of its result. */
export function SafetyInspectionDropdown({ task, label, isRequired }: TaskInputProps) {
  const [pickedName, setPickedName] = useState('');
  const value = String(task[VALUE].ReportedValue ?? '');
  return (
    <SafetyInspectionOptions
      label={label}
      isRequired={isRequired}
      checkListResultId={String(task.ServiceCheckListResult?.PrimaryKey ?? '')}
      serviceAssignmentElementValueID={String(task[VALUE].PrimaryKey)}
      selected={value ? { value, description: pickedName || value } : undefined}
      errorMessage={failureOfValue(task, '')}
      onPicked={setPickedName}
    />
  );
}
