import { TextField } from './text/TextField';
import type { TextFieldProps } from './text/textRules';

/** Several lines of text. The box grows with them. */
export const MultiLineTextBox = (props: TextFieldProps) => <TextField control={props} isMultiline />;
