// The fields into which a value is typed, ticked or chosen from a calendar.

import { columnValue } from '../../../common/entities/entityMaps';
import { isNumbered } from '../../../common/entities/isNumbered';
import { noNumberYet } from '../../../common/entities/jobNumber';
import { DetailStore } from '../../../stores/DetailStore';
import { AddressControl } from '../../controls/AddressControl';
import { isLocked } from '../../controls/controlTypes';
import { FileControl } from '../../controls/FileControl';
import { MailControl } from '../../controls/MailControl';
import { MultiLineTextBox } from '../../controls/MultiLineTextBox';
import { NotebookChapterSelector } from '../../controls/NotebookChapterSelector';
import { NumericTextBox } from '../../controls/NumericTextBox';
import { NumericTextBoxV2 } from '../../controls/NumericTextBoxV2';
import { PhoneControl } from '../../controls/PhoneControl';
import { QuantityControl } from '../../controls/QuantityControl';
import { ReminderControl } from '../../controls/ReminderControl';
import { SingleLineTextBox } from '../../controls/SingleLineTextBox';
import type { TextFieldProps } from '../../controls/text/textRules';
import { DateTimePicker } from '../../kit/dates/DateTimePicker';
import { CheckBoxControl } from '../../kit/fields/CheckBoxControl';
import { useTextOf } from '../../kit/follow';
import { useLook } from '../../kit/layout/UISwitcher';
import { WarningMessage } from '../../kit/notices/WarningMessage';
import { type FieldProps, type FieldRenderers, useForm } from '../formTypes';
import { controlProps } from './controlProps';
import { hasMessageButton } from './controlRules';
import { getNoOfDecimals } from './fieldFacts';

/** A text field checks its format only when somebody listens; it shows the finding itself. */
const hearNothing = (): void => undefined;

/**
 * The props shared by the text controls. It calls `useForm`, so it is bound by the rules of hooks:
 * call it while rendering, and not inside a condition.
 */
function useTextProps(props: FieldProps): TextFieldProps {
  const form = useForm();
  // The spread comes first, so the keys named after it win over equal ones from `controlProps`.
  // The fallback makes `handleFieldFormatError` a function even when the form supplies none.
  return {
    ...controlProps(props, form),
    index: props.place.index,
    upperCaseOnly: props.field.upperCaseOnly,
    overRideUserDefinedObj: form.overRideUserDefinedObj,
    codeEventValidationShouldUpdate: form.codeEventValidationShouldUpdate,
    handleFieldFormatError: form.handleFieldFormatError ?? hearNothing,
  };
}

const ORDER_NUMBER = 'ServiceOrderHead.OrderNumber';
/** Whether the record has an order, and it is known what the office has said of it. */
const knowsOrder = (): boolean =>
  !DetailStore.getUnreadTables().includes('ServiceOrderHead') &&
  Boolean(columnValue(DetailStore.getCurrentEntities(true), 'ServiceAssignment.ServiceOrderHeadID'));

/**
 * Draws a plain text field, and works out a replacement text for one case: an order number that is
 * still to come.
 */
function Text(props: FieldProps) {
  // Three things must hold together: it is the order number's column, the field is locked, and its
  // value is not yet a number of an order. A field that can be edited therefore keeps what is
  // typed.
  const isToCome = props.field.columnName === ORDER_NUMBER && isLocked(props) && !isNumbered(props.value);
  // The condition sits inside the callback so that the hook runs on each render. `isToCome` is
  // tested first, so for other fields `knowsOrder` does not query the store. A record without an
  // order, or whose order table is unread, gets no `noNumberYet` text.
  const overrideValue = useTextOf(DetailStore, () => (isToCome && knowsOrder() ? noNumberYet() : ''));
  const { mainTableId } = useForm();
  return (
    <SingleLineTextBox {...useTextProps(props)} mainTableId={mainTableId} overrideValue={overrideValue} />
  );
}
const LongText = (props: FieldProps) => <MultiLineTextBox {...useTextProps(props)} />;
const Address = (props: FieldProps) => <AddressControl {...useTextProps(props)} />;
const Mail = (props: FieldProps) => <MailControl {...useTextProps(props)} />;
/**
 * The message button depends on the column name alone, not on the value or on whether the field is
 * locked.
 */
const Phone = (props: FieldProps) => (
  <PhoneControl {...useTextProps(props)} hasMessageButton={hasMessageButton(props.field.columnName)} />
);
/**
 * Uses `controlProps` directly, as `AttachedFile` does, so the extras of `useTextProps`, such as
 * `index` and `upperCaseOnly`, are not added.
 */
const Quantity = (props: FieldProps) => <QuantityControl {...controlProps(props, useForm())} />;
const AttachedFile = (props: FieldProps) => <FileControl {...controlProps(props, useForm())} />;

function OverriddenText(props: FieldProps) {
  const { mainTableId, overrideValues } = useForm();
  // The form supplies the text here, keyed by the full column name with its table; without a map
  // or an entry it is undefined. `Text` instead derives its own from `DetailStore`.
  const overrideValue = overrideValues?.[props.field.columnName];
  return (
    <SingleLineTextBox {...useTextProps(props)} mainTableId={mainTableId} overrideValue={overrideValue} />
  );
}

/** The measured result of an inspection task has the decimals that its check list says. */
function Numeric(props: FieldProps) {
  const form = useForm();
  const { userDefinedData: data, dbType, columnName } = props.field;
  const isResult = columnName === 'ServiceAssignmentElementValue.ReportedValue';
  // Only the result column asks for its decimals; for others `MaxDec` stays undefined and the
  // field's own data is used.
  const MaxDec = isResult ? getNoOfDecimals(form, DetailStore.getEntities()) : undefined;
  // The two boxes are different component types, so a change of look while the field is shown
  // makes React mount a new box and drop the local state of the old one.
  const Box = useLook() === 'modern' ? NumericTextBoxV2 : NumericTextBox;
  // With `MaxDec` 2, the box gets a copy of the data in which 2 replaces any `MaxDec` already
  // there. The descriptor itself is not changed. A `MaxDec` of 0 also counts, since only undefined
  // is passed over.
  return (
    <Box
      {...controlProps(props, form)}
      userDefinedData={MaxDec === undefined ? data : { ...data, MaxDec }}
      fieldDbtype={dbType}
    />
  );
}

function DateAndTime(props: FieldProps) {
  const form = useForm();
  const { columnName, isTimeEnabled, minuteInterval } = props.field;
  // `isReadOnly` stands after the spread, so the result of `isLocked` replaces the one from
  // `controlProps`. A required date has no clear button. The earliest date is looked up by column,
  // and is undefined when the form sets none.
  return (
    <DateTimePicker
      {...controlProps(props, form)}
      isReadOnly={isLocked(props)}
      isTimeEnabled={isTimeEnabled}
      minuteInterval={minuteInterval}
      minValueAllowed={form.minDateValueAllowed?.[columnName]}
      isClearButtonShown={!props.isRequired}
    />
  );
}

/**
 * The label goes to the box as its description. A required box that is locked is not marked as
 * required, since the user could not tick it. The error message is drawn here, after the box.
 */
const Tick = (props: FieldProps) => (
  <>
    <CheckBoxControl
      {...controlProps(props, useForm())}
      description={props.field.label}
      isRequired={props.isRequired && !isLocked(props)}
    />
    {props.errorMessage && <WarningMessage text={props.errorMessage} />}
  </>
);

/**
 * `place` is spread after `controlProps`, so its members win where names coincide, and the
 * properties written out below win over both. A new member of `place` reaches the selector without
 * a change here.
 */
function Notes(props: FieldProps) {
  const form = useForm();
  return (
    <NotebookChapterSelector
      {...controlProps(props, form)}
      {...props.place}
      codeGroup={props.codes}
      mainTableId={form.mainTableId}
      controlLocation={form.controlLocation}
    />
  );
}

const Reminder = (props: FieldProps) => (
  <ReminderControl
    {...controlProps(props, useForm())}
    initialValue={props.initialValue}
    startDateValue={props.startDateValue}
  />
);

/**
 * The keys are the control types by which `renderers` finds a component. That map spreads this one
 * first, so the same key in `choiceFields` or `listFields` would take its place. A type needs an
 * entry in one of the three to be found.
 */
export const valueFields: FieldRenderers = {
  SingleLineTextBox: Text,
  SingleLineTextBoxOverrideValue: OverriddenText,
  MultiLineTextBox: LongText,
  AddressControl: Address,
  MailControl: Mail,
  PhoneControl: Phone,
  NumericTextBox: Numeric,
  QuantityControl: Quantity,
  DateTimeControl: DateAndTime,
  ReminderControl: Reminder,
  CheckBox: Tick,
  NotebookControl: Notes,
  FileControl: AttachedFile,
};
