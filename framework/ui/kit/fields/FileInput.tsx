/*
 * Lets somebody choose one file and hands it to the owner, with a caption or bare. A chosen file
 * is first asked for its media type. With one, the file goes to the owner, along with a message if
 * its size is checked and too large; without one, a toast appears and the owner gets null. Only
 * the file's name and the message are kept here, the file itself is not.
 */
import './FileInput.css';
import { type ChangeEvent, useId, useState } from 'react';
import { DeviceUtils } from '../../../common/device/DeviceUtils';
import { LoggerUtils } from '../../../common/device/LoggerUtils';
import { PluginUtils } from '../../../common/device/PluginUtils';
import { Icon } from '../icons/Icon';
import { ToastActionCreator } from '../notices/ToastActionCreator';
import { WarningMessage } from '../notices/WarningMessage';
import { text } from '../text';
import { fileSizeError } from './fileSizeError';
import { LabeledControlWrapper } from './LabeledControlWrapper';

export interface FileInputProps {
  /** Shown until a file is chosen; also what a picker without words is called. */
  placeholder?: string;
  types?: readonly string[];
  onValueChange: (file: File | null) => void;
  checkIfLimitExceeded?: boolean;
  onFileSizeExceedsLimit?: (isTooLarge: boolean) => void;
  /** "{0}" becomes the limit. */
  fileSizeExceedLimitErrMsg?: string;
  errorCallback?: (message: string) => void;
  noMimeTypeErrMsg?: string;
  /**
   * The name of the chosen file is then not shown, but a message about its size still is.
   */
  displayAsIcon?: boolean;
  id?: string;
}

/** Hands over the chosen file, also one that is too large: that is for its owner to refuse. */
export function PlainFileInput(props: FileInputProps) {
  const { placeholder = '', checkIfLimitExceeded, displayAsIcon } = props;
  const ownId = useId();
  const id = props.id ?? ownId;
  const [fileName, setFileName] = useState('');
  const [error, setError] = useState('');

  function onChange({ currentTarget: input }: ChangeEvent<HTMLInputElement>): void {
    const file = input.files?.[0];
    // No file means that nothing was chosen: the name, the message and what the owner holds stay
    // as they are.
    if (!file) return;
    const type = PluginUtils.getMimeType(file);
    LoggerUtils.debug(
      `[FileInput - onFileSelected] SELECTED FILE FOR UPLOAD: ${file.name} , SIZE: ${file.size} bytes , MEDIA TYPE: ${type}`,
    );
    if (type && file.name) {
      // Without `checkIfLimitExceeded` the message is null, which also clears the one left by an
      // earlier file.
      const message = checkIfLimitExceeded ? fileSizeError(file, props.fileSizeExceedLimitErrMsg) : null;
      if (message) props.errorCallback?.(message);
      setFileName(file.name);
      setError(message ?? '');
      props.onValueChange(file);
      // Called for a file within the limit too, so that an owner who blocked its form for a large
      // file hears when a smaller one takes its place.
      if (checkIfLimitExceeded) props.onFileSizeExceedsLimit?.(DeviceUtils.isFileSizeExceedsLimit(file));
    } else {
      ToastActionCreator.displayToast(
        props.noMimeTypeErrMsg || text('MessageBox_FileNoMimeType', 'This kind of file cannot be attached.'),
        undefined,
        'error',
      );
      setFileName('');
      // Takes back a file that was handed over before, so that the owner does not go on with one
      // whose name is no longer shown.
      props.onValueChange(null);
    }
    input.value = ''; // so that the same file can be chosen again
  }

  return (
    <>
      <div className={displayAsIcon ? 'upload-button btn-icon' : 'file-input'}>
        <input
          type="file"
          id={id}
          accept={props.types?.join(',')}
          aria-label={displayAsIcon ? placeholder : undefined}
          aria-describedby={error ? `${id}-error` : undefined}
          onChange={onChange}
        />
        {!displayAsIcon && (
          <span className={fileName ? undefined : 'placeholder'}>{fileName || placeholder}</span>
        )}
        <Icon source={displayAsIcon ? '#icon-upload' : '#icon-attach'} />
      </div>
      {error && <WarningMessage id={`${id}-error`} text={error} />}
    </>
  );
}

export function FileInput({
  label,
  invertLabelControl,
  isRequired,
  ...rest
}: FileInputProps & FileInputCaption) {
  // Settled here and passed down, because the caption's `htmlFor` and the input need the same id.
  const ownId = useId();
  const id = rest.id ?? ownId;
  return (
    <LabeledControlWrapper {...{ label, invertLabelControl, isRequired }} controlId={id}>
      <PlainFileInput {...rest} id={id} />
    </LabeledControlWrapper>
  );
}
interface FileInputCaption {
  label?: string;
  invertLabelControl?: boolean;
  isRequired?: boolean;
}
