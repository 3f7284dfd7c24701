/*
 * Shows the result of one inspection task and, in edit mode, lets it be typed or picked from a
 * list. The value is the unsaved change in `InspectionTaskStore`, or else what the row or record
 * holds, and the result type decides which of two inner components draws it. Neither of them keeps
 * the value itself: an entry goes out through `InspectionTaskActionCreator` and is read back from
 * the store. Out of edit mode both end in the same plain paragraph.
 */
import '../../../kit/fields/Dropdown.css';
import './InspectionResultSelection.css';
import { useId, useState } from 'react';
import { InspectionTaskActionCreator } from '../../../../actions/InspectionTaskActionCreator';
import { ParseUtils } from '../../../../common/utils/ParseUtils';
import { writtenNumber } from '../../../../common/utils/writtenNumber';
import { TextboxValueHandler } from '../../../../common/validation/TextboxValueHandler';
import { InspectionTaskStore } from '../../../../stores/InspectionTaskStore';
import { LabeledControlWrapper } from '../../../kit/fields/LabeledControlWrapper';
import { Textbox } from '../../../kit/fields/Textbox';
import { type TextRules, textError } from '../../../kit/fields/textbox/textRules';
import { useStore } from '../../../kit/follow';
import { Icon } from '../../../kit/icons/Icon';
import { OverflowPopup } from '../../../kit/popups/OverflowPopup';
import { InspectionTaskOptions } from './InspectionTaskOptions';
import { type InspectionTask, placeOfTask, taskValue } from './inspectionTask';
import { resultValueText, useResultValues } from './useResultValues';

const NUMBER = 1;
const TEXT = 2;

export interface InspectionResultSelectionProps extends InspectionTask {
  label: string;
  isEditMode: boolean;
  /** 1: a number is typed, 0 and 2: a text; above that, and without one, a value is chosen. */
  resultType?: unknown;
  noOfDecimals?: unknown;
  unit?: string;
}
interface ResultProps extends InspectionResultSelectionProps {
  /** The reported value, with the change that is not saved yet. */
  value: string;
}

/**
 * A missing type falls back to 3, one above `TEXT`, which puts it among the chosen results.
 */
const kindOf = (resultType: unknown): number => ParseUtils.parseWithDefault(resultType, TEXT + 1);
/** Whether the result is an answer in words. */
export const isInWords = (resultType: unknown): boolean => [0, TEXT].includes(kindOf(resultType));

/**
 * A missing value becomes an empty string, so that it equals an empty text box in `isChanged`.
 */
const savedValueOf = (task: InspectionTask): string =>
  String(taskValue(task, 'ServiceAssignmentElementValue.ReportedValue') ?? '');

/** The result of an inspection task. While the form is edited it is typed or chosen here. */
export function InspectionResultSelection(props: InspectionResultSelectionProps) {
  // An emptied field is an empty string, which `??` below keeps, so the saved value does not jump
  // back in while the technician is typing.
  const changed = useStore(
    InspectionTaskStore,
    (store) => store.getChangedInspectionItems()[props.primaryKey],
  );
  // What is only read shows no entry: it would look as if it were saved.
  const value = String((props.isEditMode ? changed : undefined) ?? savedValueOf(props));
  const isTyped = kindOf(props.resultType) <= TEXT;
  return isTyped ? <TypedResult {...props} value={value} /> : <ChosenResult {...props} value={value} />;
}

const ShownResult = ({ text }: { text: string }) => text && <p className="inspection-result">{text}</p>;

function TypedResult(props: ResultProps) {
  const { value, label, unit } = props;
  const isNumber = ParseUtils.parseInt(props.resultType) === NUMBER;
  const shown = isNumber ? writtenNumber(value) : value;
  // An empty value stays empty, so a unit is not shown alone; 12 with the unit mm reads "12 mm".
  if (!props.isEditMode) return <ShownResult text={shown && `${shown} ${unit ?? ''}`.trim()} />;

  const noOfDecimals = isNumber ? ParseUtils.parseInt(props.noOfDecimals) : 0;
  // A temperature or a deviation may lie below zero.
  const rules: TextRules = {
    type: isNumber ? 'number' : 'text',
    allowNegative: true,
    allowDecimal: noOfDecimals > 0,
    numberOfQuantityDecimals: noOfDecimals,
  };
  // A task that was left without a value may stay so; one that is emptied has none to save.
  const rulesOfChange: TextRules = {
    ...rules,
    allowNull: true,
    valueValidators: TextboxValueHandler.validateNullOrEmpty,
  };
  // Text typed back to the saved value counts as no change: with 5 saved, going from 56 back to 5
  // makes `report` send an undefined value and no error.
  const isChanged = (text: string): boolean => text !== savedValueOf(props);
  // Unchanged text is not checked, so a saved value that breaks the rules raises no error until it
  // is edited. With 5 saved, an emptied box is checked; with nothing saved, an empty one is not.
  const errorOf = (text: string) => (isChanged(text) && textError(text, rulesOfChange)) || null;
  const report = (text: string): void =>
    InspectionTaskActionCreator.onInspectionItemChanged({
      ...placeOfTask(props),
      reportValue: isChanged(text) ? text : undefined,
      error: errorOf(text),
    });
  return (
    <Textbox
      className="value"
      label={label}
      value={value}
      {...rules}
      multiline={isInWords(props.resultType)}
      errorMessage={errorOf(value)?.message}
      onValueChange={report}
      unit={unit}
    />
  );
}

function ChosenResult(props: ResultProps) {
  const { value, label, isEditMode } = props;
  const id = useId();
  const [anchor, setAnchor] = useState<Element | null>(null);
  // Both sides are compared as text, since the value is a string here: an `ExpectedValue` of 1
  // matches "1".
  const chosen = useResultValues(props.checkListResultId).options?.find(
    ({ ExpectedValue }) => String(ExpectedValue) === value,
  );
  // Until the options have come, or when none matches, the bare value is shown, such as "1".
  const shown = chosen ? String(chosen.Name || resultValueText(chosen)) : value;
  if (!isEditMode) return <ShownResult text={shown} />;
  return (
    <LabeledControlWrapper label={label} controlId={id}>
      <button
        type="button"
        id={id}
        className="dropdown-field"
        aria-haspopup="dialog"
        aria-labelledby={`${id}-label ${id}-value`}
        onClick={(event) => setAnchor(event.currentTarget)}
      >
        <span id={`${id}-value`}>{shown}</span>
        <Icon source="#icon-dropdown" />
      </button>
      {anchor && (
        <OverflowPopup anchor={anchor} side="right" onClose={() => setAnchor(null)}>
          <InspectionTaskOptions {...props} chosenValue={value} />
        </OverflowPopup>
      )}
    </LabeledControlWrapper>
  );
}
