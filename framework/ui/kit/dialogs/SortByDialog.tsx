/*
 * Keeps a draft of column and order in local state and hands both to `onOk` only when Sort is
 * pressed; Cancel and dismissal drop them. The two choices are tied together: picking an order can
 * fill in or clear the column.
 */
import { useState } from 'react';
import { SortOrder } from '../../../common/constants';
import type { FilterLayoutResponse } from '../../../common/records/lists';
import { RadioGroup } from '../fields/RadioGroup';
import { text } from '../text';
import { Dialog } from './Dialog';

const { Ascending, Descending, None } = SortOrder;
const ORDERS = [Ascending, Descending, None];

export interface SortByDialogProps {
  layout: Pick<FilterLayoutResponse, 'ColumnList'>;
  selectedSortBy?: string | null;
  selectedSortOrderType?: SortOrder;
  onOk: (column: string | null, order: SortOrder | undefined) => void;
  onClose: () => void;
}

/** Asks by which column a list is sorted, and which way. */
export function SortByDialog(props: SortByDialogProps) {
  const { layout, onOk, onClose } = props;
  // The props give only the starting values; a later change of them does not reach an open dialog.
  const [column, setColumn] = useState(props.selectedSortBy ?? null);
  const [order, setOrder] = useState(props.selectedSortOrderType);
  const columns = layout.ColumnList;

  function pickOrder(picked: SortOrder): void {
    setOrder(picked);
    // With the columns `Name` and `Date` and none chosen, Ascending takes `Name`. A column already
    // chosen stays, None clears it, and an empty list leaves null.
    setColumn(picked === None ? null : (column ?? columns[0]?.ColumnName ?? null));
  }
  const sort = (): void => {
    // The owner gets the choice first and is told to close after that.
    onOk(column, order);
    onClose();
  };
  return (
    <Dialog
      title={text('Label_Sort_By', 'Sort By')}
      onDismiss={onClose}
      buttons={[
        { text: text('Button_Cancel', 'Cancel'), click: onClose },
        { text: text('Button_Sort', 'Sort'), click: sort, isPrimary: true },
      ]}
    >
      <RadioGroup
        items={ORDERS.map((value) => ({ value, text: text(`Label_${value}`, value) }))}
        selectedValue={order}
        onSelectChange={pickOrder}
      />
      <hr />
      <RadioGroup
        items={columns.map(({ ColumnName, Caption }) => ({ value: ColumnName, text: Caption }))}
        selectedValue={column}
        disableSelection={order === None}
        onSelectChange={setColumn}
      />
    </Dialog>
  );
}
