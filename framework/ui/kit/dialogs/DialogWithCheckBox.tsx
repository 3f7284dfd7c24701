/*
 * Adds an optional check box below the content of a message dialog. The caller holds its value and
 * hears of changes; the remaining props go on to `Dialog` untouched.
 */
import { CheckBoxControl } from '../fields/CheckBoxControl';
import { Dialog } from './Dialog';
import type { MessageDialogProps } from './dialogTypes';

export interface DialogWithCheckBoxProps extends MessageDialogProps {
  /** The label of the check box, which shows only with one. */
  checkBoxDescription?: string;
  checkBoxValue?: boolean | number;
  checkBoxValueChange?: (controlName: string, value: number | boolean) => void;
}

export const DialogWithCheckBox = (props: DialogWithCheckBoxProps) => {
  const { checkBoxDescription, checkBoxValue, checkBoxValueChange, children, ...dialog } = props;
  // `Dialog` puts text in a paragraph only when it is the sole child. Here the check box slot
  // stands beside it, so the text is wrapped first.
  return (
    <Dialog isMessage {...dialog}>
      {typeof children === 'string' ? <p>{children}</p> : children}
      {checkBoxDescription && (
        <CheckBoxControl
          controlName="dialogCheckBox"
          description={checkBoxDescription}
          value={checkBoxValue}
          onValueChange={checkBoxValueChange}
        />
      )}
    </Dialog>
  );
};
