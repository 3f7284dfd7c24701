/*
 * Reads a chosen file as base64 and reports it as the column's value, while a Save can wait for
 * the read through `awaitValue`. The face only tells whether something is stored, since the value
 * itself is no readable text. A read that fails is logged and shown as a toast, and the stored
 * value stays.
 */
import { useRef } from 'react';
import { DeviceUtils } from '../../common/device/DeviceUtils';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { base64Of } from '../kit/device';
import { PlainFileInput } from '../kit/fields/FileInput';
import { awaitValue } from '../kit/fields/valuesOnTheirWay';
import { ToastActionCreator } from '../kit/notices/ToastActionCreator';
import { text } from '../kit/text';
import { ControlFrame, LockedValue } from './ControlFrame';
import { type ControlProps, isLocked } from './controlTypes';

/** A file that is stored in a column of the record, as base64. One that is too large is not taken. */
export function FileControl(props: ControlProps) {
  // The latest file taken. A ref, because a read that ends later has to see the current choice,
  // not that of its own render.
  const chosen = useRef<File>(undefined);
  const stored = props.value ? text('Label_FileAttached', 'A file is attached') : '';
  if (isLocked(props)) return <LockedValue control={props} text={stored} />;

  async function take(file: File | null): Promise<void> {
    // Returns before `chosen` is set, so a refused or missing file does not cancel the read of an
    // earlier one.
    if (!file || DeviceUtils.isFileSizeExceedsLimit(file)) return;
    chosen.current = file;
    try {
      await awaitValue(base64Of(file), (content) => {
        // A large one may be read only after the next one was chosen.
        if (chosen.current === file) props.onValueChange?.(props.controlName, content);
      });
    } catch (error) {
      LoggerUtils.error(`[FileControl] ${file.name} cannot be read: ${error}`);
      ToastActionCreator.displayToast(
        text('Label_FileNotRead', 'The file could not be read.'),
        undefined,
        'error',
      );
    }
  }
  return (
    <ControlFrame control={props}>
      {({ id }) => (
        <div>
          <PlainFileInput
            id={id}
            checkIfLimitExceeded
            placeholder={stored || text('Label_TapToSelectFile', 'Tap to select a file')}
            fileSizeExceedLimitErrMsg={text(
              'MessageBox_ErrorFileSizeExceedLimit',
              'The file is larger than {0}.',
            )}
            onValueChange={(file) => void take(file)}
          />
        </div>
      )}
    </ControlFrame>
  );
}
