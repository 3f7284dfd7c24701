/*
 * A check box without state of its own, ticked when the value counts as 1 or `StringUtils.isTrue`
 * accepts it. The first test already covers 1, '1' and true, since `Number(true)` is 1.
 */
import { StringUtils } from '../../../common/utils/StringUtils';
import { Checkbox } from './Checkbox';

export interface CheckBoxControlSignInProps {
  controlName?: string;
  description?: string;
  value?: unknown;
  isDisabled?: boolean;
  isReadOnly?: boolean;
  onValueChange: (isTicked: boolean) => void;
}

/** Shows what it is given: the owner hands the new value back. */
export const CheckBoxControlSignIn = (props: CheckBoxControlSignInProps) => (
  <Checkbox
    controlName={props.controlName}
    label={props.description ?? ''}
    value={Number(props.value) === 1 || StringUtils.isTrue(props.value)}
    disabled={props.isDisabled || props.isReadOnly}
    className="checkbox-sso"
    onValueChange={props.onValueChange}
  />
);
