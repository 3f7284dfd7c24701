/*
 * Lets the user pick an order number, a status and a day for the transaction list of the given
 * model, in a modal dialog. The inputs edit a local copy of the model's filter, and Apply hands
 * that copy to the model in one piece. Clear resets only the copy, so the list changes after a
 * further Apply, while Cancel leaves both as they are.
 */
import { useState } from 'react';
import { requestWord } from 'tavrin-common/api/transactions/requestWord';
import { TransactionQueueStatus, TransactionStatus } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { fromWallTime } from 'tavrin-common/common/dates/displayZone';
import { DateTimePicker } from 'tavrin-common/ui/kit/dates/DateTimePicker';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { Dropdown } from 'tavrin-common/ui/kit/fields/Dropdown';
import { Textbox } from 'tavrin-common/ui/kit/fields/Textbox';
import { text } from 'tavrin-common/ui/kit/text';

import { NO_FILTER, type TransactionFilter, type TransactionModel } from './TransactionModel';
import { timeHeading } from './TransactionTableRow';

/**
 * Keyed by the model's table, so that the dropdown offers the statuses of the list being shown.
 */
const STATUSES = { processed: TransactionStatus, cached: TransactionQueueStatus };

const dayOf = (instant: number | null): string =>
  instant ? DateUtils.customFormat(instant, 'YYYY-MM-DD') : '';
/**
 * Date.parse reads a bare day as midnight UTC, so "2024-03-05" gives 2024-03-05T00:00Z, which
 * fromWallTime then takes as a wall time. An empty day gives null.
 */
const startOf = (day: string): number | null => (day ? fromWallTime(Date.parse(day)) : null);

export interface ViewTransactionsFilterProps {
  model: TransactionModel;
  isOpen: boolean;
  onClose: () => void;
}

/** The filter by order, status and day. Its entries count only after Apply, and stay while it is closed. */
export function ViewTransactionsFilter({ model, isOpen, onClose }: ViewTransactionsFilterProps) {
  // The model's filter is read on the first render only. This hook has to stay above the early
  // return, since React needs the same hooks on each render.
  const [entered, setEntered] = useState(model.filter);
  if (!isOpen) return null;
  // Merges into the latest state, so two changes before the next render don't undo each other.
  const enter = (values: Partial<TransactionFilter>): void => setEntered((now) => ({ ...now, ...values }));

  function apply(): void {
    // The dialog closes first and does not wait for the filtered list.
    onClose();
    void model.applyFilter(entered);
  }
  const fields = (
    <>
      {model.table === 'processed' && (
        <Textbox
          name="orderNumberTextBox"
          label={text('Label_OrderNumber', 'Order Number')}
          maxLength={15}
          value={entered.orderText}
          onValueChange={(orderText) => enter({ orderText })}
        />
      )}
      <Dropdown
        label={text('Label_Status', 'Status')}
        searchable={false}
        menuItems={Object.values(STATUSES[model.table]).map(({ id, description }) => ({
          value: id,
          description: requestWord(description),
        }))}
        selectedDropDownMenu={entered.statusId || TransactionStatus.all.id}
        onDropDownMenuItemSelected={({ value }) => enter({ statusId: value })}
      />
      <DateTimePicker
        controlName="date"
        label={timeHeading(model.table)}
        isClearButtonShown
        isFutureAllowed={false}
        value={startOf(entered.date)}
        onValueChange={(_, instant) => enter({ date: dayOf(instant) })}
      />
    </>
  );
  return (
    <ModalDialog
      name="ViewTransactionsFilter"
      title={text('Label_Filter')}
      content={fields}
      primaryButtonText={text('Button_Apply')}
      onPrimaryButtonClick={apply}
      secondaryButtonText={text('Button_Clear')}
      onSecondaryButtonClick={() => setEntered(NO_FILTER)}
      tertiaryButtonText={text('Button_Cancel')}
      onTertiaryButtonClick={onClose}
      onClose={onClose}
    />
  );
}
