/*
 * Shows one user as a button that reports the Identifier, not the name, as the value of the
 * field's column and then asks the dialog to close.
 */
import type { PersonRow } from '../../../stores/SalesPersonResponsibleStore';
import type { PersonProps } from './personTypes';

export interface SalesPersonResponsibleCardProps extends PersonProps {
  itemDetails: Pick<PersonRow, 'Identifier' | 'FullName'>;
  onCloseDialogHandler?: () => void;
}

/** One user of the list. A tap puts them into the field. */
export function SalesPersonResponsibleCard(props: SalesPersonResponsibleCardProps) {
  const { itemDetails, controlName = '' } = props;
  function pick(): void {
    // Without a column name no value is set, but the dialog still closes.
    if (controlName.trim())
      props.onSetValueOfCustomizedComboBox?.([{ ColumnName: controlName, Value: itemDetails.Identifier }]);
    props.onCloseDialogHandler?.();
  }
  return (
    <li>
      <button type="button" className="person-card" onClick={pick}>
        <strong>{itemDetails.Identifier} </strong>
        <span className="note sub-info">{itemDetails.FullName}</span>
      </button>
    </li>
  );
}
