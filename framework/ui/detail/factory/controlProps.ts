import type { ControlProps } from '../../controls/controlTypes';
import type { FieldProps, FormScope } from '../formTypes';

/** What every control is told of its field. */
export const controlProps = (props: FieldProps, form: FormScope): ControlProps => ({
  controlName: props.field.columnName,
  label: props.field.label,
  maxLength: props.field.maxLength,
  userDefinedData: props.field.userDefinedData,
  value: props.value,
  isReadOnly: props.isReadOnly,
  isDisabled: props.isDisabled,
  isRequired: props.isRequired,
  errorMessage: props.errorMessage,
  onValueChange: form.changeValue,
});
