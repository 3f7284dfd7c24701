/*
 * Shows the past work on one machine as cards below a toolbar. `HistoryRows` holds the entries,
 * their order and the state of the read; the toolbar and the dialog call the model, and its
 * changes are drawn again here. The search box has its own state and passes its text on to the
 * model. A failed read closes the search, and outside the modern look it also opens a dialog.
 */
import { useEffect, useEffectEvent } from 'react';
import { historyTexts } from '../../../stores/EquipmentServiceHistoryStore';
import { MessageDialog } from '../../kit/dialogs/Dialog';
import { useModel } from '../../kit/follow';
import { useLook } from '../../kit/layout/UISwitcher';
import { ListToolbar, useListSearch } from '../../kit/search/ListToolbar';
import { text } from '../../kit/text';
import { cardFrom } from '../cards/cardOf';
import { ListBody, listEmptyState, notDownloadedText } from '../cards/ListBody';
import { ListCard } from '../cards/ListCard';
import { currentTabName } from '../currentTabName';
import { HistoryRows } from './HistoryRows';

export interface EquipmentServiceHistoryListProps {
  /** A job without a machine has no history. */
  equipmentId: string | null | undefined;
  /**
   * `primaryKey` is what identifies the entry; these cards come from no filter layout, hence the
   * two nulls.
   */
  onListItemClick?: (layout: null, row: null, source: 'EquipmentServiceHistory', primaryKey: string) => void;
}

/** The operations that were done on a machine, with search, order and refresh. */
export const EquipmentServiceHistoryList = (props: EquipmentServiceHistoryListProps) => (
  <ListOfEquipment key={props.equipmentId} {...props} />
);

/**
 * The model takes its machine once, in the constructor. The key set by the wrapper therefore
 * mounts this anew for another machine, with a fresh model and an empty search.
 */
function ListOfEquipment({ equipmentId, onListItemClick }: EquipmentServiceHistoryListProps) {
  const model = useModel(() => new HistoryRows(equipmentId));
  const search = useListSearch((searchString) => model.searchFor(searchString));
  const isModern = useLook() === 'modern';
  const { hasError, isNotDownloaded } = model;
  // An effect event calls the newest `close` without being a dependency, so the effect below runs
  // when `hasError` changes and not on every render.
  const closeSearch = useEffectEvent(search.close);
  useEffect(() => {
    if (hasError) closeSearch();
  }, [hasError]);

  const name = currentTabName();
  const onReload = (): void => void model.refresh();
  // Comes first among the classic texts for an empty list. After it, a failure gives an empty text
  // because the dialog tells of it, and an open search gives none from here.
  const notDownloaded = isNotDownloaded ? notDownloadedText() : undefined;
  // Serves both the button and the dialog's own dismissal. The model remembers it until the next
  // failed read, which opens the dialog again.
  const dismiss = (): void => model.dismissErrorDialog();
  return (
    <div id="equipment-service-history-list">
      <ListToolbar
        search={search}
        listName={name}
        sortDown={model.sortDown}
        onSort={() => model.reverseOrder()}
        onRefresh={onReload}
      />
      <ListBody
        isLoading={model.isLoading}
        empty={listEmptyState({
          name,
          hasError,
          isNotDownloaded,
          isSearching: search.isOpen,
          onReload,
          onResetSearch: search.reset,
        })}
        classicEmpty={
          notDownloaded ??
          (hasError ? '' : search.isOpen ? undefined : text('Label_NoRecordsFound', 'No records found.'))
        }
      >
        {model.list.map((entry) => (
          <ListCard
            key={entry.PrimaryKey}
            {...cardFrom(entry.PrimaryKey, historyTexts(entry))}
            onClick={() => onListItemClick?.(null, null, 'EquipmentServiceHistory', entry.PrimaryKey)}
          />
        ))}
      </ListBody>
      {!isModern && model.showErrorDialog && (
        <MessageDialog
          type="error"
          title={text('Label_ErrorTitle')}
          buttons={[{ text: text('Button_Close'), click: dismiss }]}
          onDismiss={dismiss}
        >
          {text('MessageBox_ErrorEncountered')}
        </MessageDialog>
      )}
    </div>
  );
}
