import { useState } from 'react';
import { SafetyCheckActionCreator } from 'tavrin-common/actions/SafetyCheckActionCreator';
import { hasRemarks, VALUE } from 'tavrin-common/api/safety/tasks';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { TextboxValueHandler } from 'tavrin-common/common/validation/TextboxValueHandler';
import { Textbox } from 'tavrin-common/ui/kit/fields/Textbox';
import { SafetyInspectionDropdown, type TaskInputProps } from './SafetyInspectionDropdown';
import { failureOfValue } from './taskTexts';

/** Results of type 1 are numbers, and those up to 2 are typed; all others are chosen from their values. */
const NUMBER = 1;
const LAST_TYPED = 2;
const MAX_LENGTH = 12;

interface ReportedValueInputProps extends TaskInputProps {
  /** Stands behind a typed value: its unit. */
  beside: string;
}

/** The input for a task's value, by the type of its result. */
export function ReportedValueInput({ beside, ...props }: ReportedValueInputProps) {
  const { task, label, isRequired } = props;
  const [isChanged, setIsChanged] = useState(false);
  const { ResultType, NoOfDecimals } = task.ServiceCheckListResult ?? {};
  const resultType = ParseUtils.parseWithDefault(ResultType, LAST_TYPED + 1);
  if (resultType > LAST_TYPED) return <SafetyInspectionDropdown {...props} />;

  const isNumber = resultType === NUMBER;
  const noOfDecimals = ParseUtils.parseInt(NoOfDecimals);
  // The keypad of some phones has no minus, which a task with a limit below zero needs.
  const hasNegativeLimit = Object.values(task.ServiceCheckListTask ?? {}).some((limit) => Number(limit) < 0);
  function report(reportValue: string): void {
    setIsChanged(true);
    const serviceAssignmentElementValueID = String(task[VALUE].PrimaryKey);
    SafetyCheckActionCreator.onInspectionItemChanged({ reportValue, serviceAssignmentElementValueID });
  }
  return (
    <Textbox
      label={label}
      required={isRequired}
      type={isNumber ? 'number' : 'text'}
      maxLength={MAX_LENGTH}
      value={String(task[VALUE].ReportedValue ?? '')}
      noOfDecimals={noOfDecimals}
      allowDecimal={noOfDecimals > 0}
      allowNegative={hasNegativeLimit || undefined}
      allowNull={isChanged}
      valueValidators={[
        ...(hasRemarks() ? [] : [TextboxValueHandler.validateNullOrEmpty]),
        ...(isNumber ? [TextboxValueHandler.validateMaxNoDecimalValue] : []),
      ]}
      errorMessage={failureOfValue(task, beside)}
      onValueChange={report}
      unit={beside}
    />
  );
}
