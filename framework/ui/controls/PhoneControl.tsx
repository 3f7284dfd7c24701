import { IconButton } from '../kit/buttons/IconButton';
import { callNumber, writeMessage } from '../kit/device';
import { text } from '../kit/text';
import { TextField } from './text/TextField';
import type { TextFieldProps } from './text/textRules';

export interface PhoneControlProps extends TextFieldProps {
  /** Whether the field also offers to write a text message. */
  hasMessageButton?: boolean;
}

/** A telephone number with a button that calls it. */
export function PhoneControl(props: PhoneControlProps) {
  const buttons = (number: string) => (
    <>
      {props.hasMessageButton && (
        <IconButton
          source="#icon-bubble"
          label={text('Label_SendMessageTo', 'Send a message to {0}', number)}
          onClick={() => writeMessage(number)}
        />
      )}
      <IconButton
        source="#icon-phone"
        label={text('Label_CallNumber', 'Call {0}', number)}
        onClick={() => callNumber(number)}
      />
    </>
  );
  return <TextField control={props} inputMode="tel" buttons={buttons} />;
}
