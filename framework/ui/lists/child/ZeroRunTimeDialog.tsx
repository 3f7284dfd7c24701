/*
 * Shows one of two dialogs, depending on zeroRunTime: one only informs, the other asks whether to
 * report time anyway. Both answer through onAnswer, upon which ChildList clears its zeroRunTime,
 * so the dialog goes away, and continues with adding only after a Yes.
 */
import { useState } from 'react';
import { MessageDialog } from '../../kit/dialogs/Dialog';
import { DialogWithCheckBox } from '../../kit/dialogs/DialogWithCheckBox';
import { text } from '../../kit/text';
import type { ZeroRunTime } from './zeroRunTime';

export interface ZeroRunTimeDialogProps {
  zeroRunTime: ZeroRunTime;
  onAnswer: (reportsTime: boolean, hidesNextTime: boolean) => void;
}

/** Stands between Add and a time report on work for which no time was planned. */
export function ZeroRunTimeDialog({ zeroRunTime, onAnswer }: ZeroRunTimeDialogProps) {
  const [hidesNextTime, setHidesNextTime] = useState(false);
  const title = text('Label_Warning', 'Warning');
  // No and dismissing pass false for hidesNextTime even if the box is ticked, so the tick counts
  // only together with Yes.
  const close = (): void => onAnswer(false, false);
  // Here every way out is close, so this case does not lead on to adding a record.
  if (zeroRunTime === 'IS_REPORTED_BY_ITSELF')
    return (
      <MessageDialog
        type="info"
        title={title}
        onDismiss={close}
        buttons={[{ text: text('Button_Close', 'Close'), isPrimary: true, click: close }]}
      >
        {text(
          'MessageBox_ZeroRunTimeIsReported',
          'No time is planned for this operation. Zero time is reported when the work is completed.',
        )}
      </MessageDialog>
    );
  return (
    <DialogWithCheckBox
      type="warn"
      title={title}
      onDismiss={close}
      buttons={[
        { text: text('Button_No', 'No'), click: close },
        { text: text('Button_Yes', 'Yes'), isPrimary: true, click: () => onAnswer(true, hidesNextTime) },
      ]}
      checkBoxDescription={text('Label_DoNotAskAgain', 'Do not ask again')}
      checkBoxValue={hidesNextTime}
      checkBoxValueChange={(_, value) => setHidesNextTime(Boolean(value))}
    >
      {text(
        'MessageBox_ZeroRunTimeReportAnyway',
        'No time is planned for this operation. Report time anyway?',
      )}
    </DialogWithCheckBox>
  );
}
