/*
 * Offers the columns from the agenda's filter setting as radio buttons and groups the list by the
 * picked one. The pick stays in the dialog until it is confirmed, so cancelling or dismissing
 * changes nothing.
 */
import { useState } from 'react';
import { Dialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import { RadioGroup } from 'tavrin-common/ui/kit/fields/RadioGroup';
import { text } from 'tavrin-common/ui/kit/text';
import { calendarFilterSetting } from '../base/state/calendarFilterSetting';
import { ListActionCreator } from './ListActionCreator';

/** Lets the technician pick the column by which the cards are grouped and ordered. */
export function GroupByPopup({ onClose }: { onClose: () => void }) {
  // Read once, when the dialog opens: later changes of the setting do not alter the choices under
  // the technician's finger.
  const [{ filterGroupList: choices = [], selectedGroupByColumn }] = useState(calendarFilterSetting.get);
  // Holds the whole entry, because the grouping action takes that and not the column's name.
  const [picked, setPicked] = useState(selectedGroupByColumn);
  function confirm(): void {
    ListActionCreator.groupCalendarFilterList(picked);
    onClose();
  }
  return (
    <Dialog
      title={text('Label_Sort_By', 'Sort By')}
      buttons={[
        { text: text('Button_Cancel'), click: onClose },
        { text: text('Button_Sort'), click: confirm, isPrimary: true },
      ]}
      onDismiss={onClose}
    >
      <RadioGroup
        items={choices.map(({ ColumnName, Description }) => ({ value: ColumnName, text: Description }))}
        selectedValue={picked?.ColumnName}
        onSelectChange={(name) => setPicked(choices.find(({ ColumnName }) => ColumnName === name) ?? null)}
      />
    </Dialog>
  );
}
