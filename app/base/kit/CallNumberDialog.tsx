/*
 * Draws a phone button in one of two shapes; both share one click handler that passes the number
 * to the device.
 */
import type { MouseEvent } from 'react';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { callNumber } from 'tavrin-common/ui/kit/device';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';

export interface CallNumberDialogProps {
  value?: string | null;
  isDisabled?: boolean;
  /** A labelled button of the agenda's bottom sheet, which gives it its looks. */
  isFromBottomSheet?: boolean;
  phoneText?: string;
}

/** Calls the number. */
export function CallNumberDialog(props: CallNumberDialogProps) {
  const { value, isDisabled = false, isFromBottomSheet = false, phoneText } = props;
  const call = (event: MouseEvent): void => {
    // The card below is not meant.
    event.preventDefault();
    event.stopPropagation();
    // Needed for the bottom sheet, whose button is drawn even without a number; a press then does
    // nothing.
    if (value) callNumber(value);
  };
  // Here the button keeps its place whatever the number is, and isDisabled alone greys it.
  if (isFromBottomSheet)
    return (
      <button type="button" className="details-icon-right bottom-sheet" disabled={isDisabled} onClick={call}>
        <Icon source="#icon-phone" />
        {phoneText || text('Label_CallContact', 'CALL CONTACT')}
      </button>
    );
  // Outside the sheet a null, empty or absent number draws no button at all.
  return value ? (
    <IconButton
      className="details-icon-right"
      source="#icon-phone"
      label={text('Label_Call', 'Call')}
      isDisabled={isDisabled}
      onClick={call}
    />
  ) : null;
}
