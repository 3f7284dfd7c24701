/*
 * Runs the form for a removal or installation around the selection that was current when it
 * opened. Values reach `DetailStore` in two ways: what follows from the position and the type is
 * proposed by two store listeners, while a picked part or a changed type is written as a change.
 * The entities and the list of types may arrive in either order, so each listener fills in what it
 * can when its event comes. Cancelling clears both stores before it hands control back through
 * `onLeave`.
 */
import './AsBuiltRemoveInstallContainer.css';
import { useEffect, useState } from 'react';
import { defaultType } from 'tavrin-common/actions/entities/asBuiltTemplate';
import { AsBuiltTransactionCodes, TableIDs } from 'tavrin-common/common/constants';
import {
  AsBuiltRemoveInstallStore,
  type AsBuiltSelection,
} from 'tavrin-common/stores/AsBuiltRemoveInstallStore';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { Detail } from 'tavrin-common/ui/detail/Detail';
import type { DetailProps } from 'tavrin-common/ui/detail/detailProps';
import { flushChanges } from 'tavrin-common/ui/kit/fields/useDelayedChange';
import { listen } from 'tavrin-common/ui/kit/follow';
import { askToDiscard } from '../base/dialogs/discard';
import { InstallPicker } from './InstallPicker';
import { type FormValues, positionValues, typeValues } from './removeInstallValues';

export interface RemoveInstallProps
  extends Pick<DetailProps, 'onSave' | 'displayErrorMsg' | 'onGroupChanged'> {
  /** Closes the form; the job's screen then opens the tree again. */
  onLeave: () => void;
}

const TYPE = 'AsBuiltRemoveInstall.AsBuiltUpdTransTypeID';

function write(values: FormValues): void {
  // Each column becomes a change of its own, which `cancel` drops again with the whole delta map.
  for (const [column, value] of Object.entries(values)) DetailStore.updateDeltaEntityValueMap(column, value);
}

/**
 * Joins the code, the assignment's id and the position's values into one string. Equal selections
 * thus give an equal purpose at every render, which a freshly built object would not.
 */
const purposeOf = (selection: AsBuiltSelection): string =>
  [
    selection.transactionCode,
    selection.serviceAssignment.ServiceAssignmentID,
    ...Object.values(positionValues(selection)),
  ].join();

/** The form of the removal or installation that was picked in the tree. */
export function AsBuiltRemoveInstallContainer({ onLeave, ...form }: RemoveInstallProps) {
  // A save forgets the selection while the form still shows.
  const [selection] = useState(() => AsBuiltRemoveInstallStore.getSelectedAsBuiltStructure());
  useEffect(
    () =>
      listen(DetailStore, {
        ALL_ENTITIES_FETCHED: () => {
          if (selection) {
            // What follows from a kind that was entered before the types had come was only proposed, and went with the app.
            const typeId = DetailStore.getTypedValues()[TYPE];
            const types = AsBuiltRemoveInstallStore.getAsBuiltUpdTransTypeList();
            // The type's values are spread last, so they win over the position's where both name
            // the same column.
            DetailStore.propose({ ...positionValues(selection), ...typeValues(typeId, types, selection) });
          }
          DetailStore.setIsEditMode(true);
        },
      }),
    [selection],
  );
  useEffect(
    () =>
      listen(AsBuiltRemoveInstallStore, {
        // On a bad morning the types come after the form was opened, or after one of them was picked.
        FETCH_AS_BUILT_UPDTRANSTYPE_DONE: (types) => {
          const record = DetailStore.getCurrentEntities(true).AsBuiltRemoveInstall;
          // Before the form's record is there, nothing can be proposed; the listener above then
          // reads the list of types itself once the entities have come.
          if (!selection || !record) return;
          const isInstall = selection.transactionCode === AsBuiltTransactionCodes.Install;
          // A type that is already in the record is kept. An empty one, 0 included, gives way to
          // the default for this kind of work.
          const typeId = record.AsBuiltUpdTransTypeID || defaultType(isInstall)?.PrimaryKey;
          DetailStore.propose({
            [TYPE]: typeId,
            ...typeValues(typeId, types, selection),
          });
        },
      }),
    [selection],
  );

  async function cancel(): Promise<void> {
    // Pushes out an entry that is still held back by the delay; otherwise the check below could
    // miss what was typed last.
    flushChanges();
    if (DetailStore.isEntitiesChanged() && !(await askToDiscard())) return;
    DetailStore.clearDeltaEntityValueMap();
    AsBuiltRemoveInstallStore.clearAsBuiltStructure();
    onLeave();
  }

  return (
    <div className="as-built-change">
      {selection?.transactionCode === AsBuiltTransactionCodes.Install && (
        <InstallPicker
          selection={selection}
          onPick={(updates) =>
            write(Object.fromEntries(updates.map(({ ColumnName, Value }) => [ColumnName, Value])))
          }
        />
      )}
      <Detail
        {...form}
        mainTableId={TableIDs.AsBuiltRemoveInstall}
        purpose={selection && purposeOf(selection)}
        isEditMode
        isSaveToCacheNotAllowed
        asBuiltTransactionCode={selection?.transactionCode}
        handleCancelButtonClick={() => void cancel()}
        onValueChangeListener={(_, column, typeId) => {
          // Only a change of the type has consequences here. They are computed from the new value
          // handed in, not from the stored record.
          if (selection && column === TYPE)
            write(typeValues(typeId, AsBuiltRemoveInstallStore.getAsBuiltUpdTransTypeList(), selection));
        }}
      />
    </div>
  );
}
