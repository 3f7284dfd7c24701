import { IconButton } from '../kit/buttons/IconButton';
import { writeMail } from '../kit/device';
import { text } from '../kit/text';
import { TextField } from './text/TextField';
import type { TextFieldProps } from './text/textRules';

/** An e-mail address with a button that begins a mail to it. */
export function MailControl(props: TextFieldProps) {
  const button = (address: string) => (
    <IconButton
      name="btn-email"
      source="#icon-mail"
      label={text('Label_SendEmailTo', 'Send an e-mail to {0}', address)}
      onClick={() => writeMail(address)}
    />
  );
  return <TextField control={props} inputMode="email" buttons={button} />;
}
