/*
 * Shows a user by identifier and name, and lets another one be searched for in a dialog. Only the
 * identifier is stored; the name is looked up from it. Picking and clearing both report through
 * `onSetValueOfCustomizedComboBox`, not through `onValueChange`.
 */
import { useRef, useState } from 'react';
import { resultOf } from '../../actions/announce';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { IconButton } from '../kit/buttons/IconButton';
import { PickerButton } from '../kit/fields/PickerButton';
import { text } from '../kit/text';
import { ControlFrame, LockedValue } from './ControlFrame';
import { type ControlProps, isLocked } from './controlTypes';
import { type PersonProps, readsOf } from './person/personTypes';
import { SalesPersonResponsibleBrowseDialog } from './person/SalesPersonResponsibleBrowseDialog';
import { textOf } from './text/textRules';
import { useLookup } from './useLookup';

export interface SalesPersonResponsibleControlProps extends ControlProps, Omit<PersonProps, 'controlName'> {}

/** A user as salesperson or as responsible, stored by their identifier. One who has left stands in parentheses. */
export function SalesPersonResponsibleControl(props: SalesPersonResponsibleControlProps) {
  const { controlName, controlType, label, onSetValueOfCustomizedComboBox } = props;
  const identifier = textOf(props.value).trim();
  const field = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  // An empty identifier starts no read. `controlType` decides which reads are used.
  const user = useLookup(identifier, () =>
    identifier ? readsOf(controlType).fullName(controlName, identifier).then(resultOf) : undefined,
  );
  // "U7" with the name "Sales Desk" gives "U7 - Sales Desk", and "(U7 - Sales Desk)" if inactive.
  // Until the name is there, or if none is found, the identifier stands alone.
  const named = [identifier, user?.FullName?.trim()].filter(Boolean).join(' - ');
  const shown = ParseUtils.parseInt(user?.Inactive) === 1 ? `(${named})` : named;
  const className = 'salesperson-responsible-wrapper';
  if (isLocked(props)) return <LockedValue control={props} className={className} text={shown} />;

  function clear(): void {
    // The clear button goes away once the identifier is empty, and the focus would be lost with
    // it, so it moves to the picker first.
    field.current?.focus();
    onSetValueOfCustomizedComboBox?.([{ ColumnName: controlName, Value: '' }]);
  }
  // Without an identifier this is an empty string, which React renders as nothing.
  const clearButton = identifier && (
    <IconButton
      source="#icon-close"
      label={`${text('Button_Clear', 'Clear')} ${label ?? ''}`.trim()}
      onClick={clear}
    />
  );
  return (
    <>
      <ControlFrame control={props} className={className} buttons={clearButton}>
        {(attributes) => (
          <PickerButton
            {...attributes}
            ref={field}
            text={shown}
            icon="#icon-search"
            isOpen={isOpen}
            onOpen={() => setIsOpen(true)}
          />
        )}
      </ControlFrame>
      {isOpen && (
        <SalesPersonResponsibleBrowseDialog
          title={label}
          controlName={controlName}
          controlType={controlType}
          onSetValueOfCustomizedComboBox={onSetValueOfCustomizedComboBox}
          onCloseDialogContainer={() => setIsOpen(false)}
        />
      )}
    </>
  );
}
