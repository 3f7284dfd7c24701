/*
 * Shows the rows that a field's own SQL statement reads, as cards that can be searched and opened.
 * `SqlRows` runs the statement and holds the rows; each render turns them into texts through
 * `rowTexts`, filters them by the search text and draws one card per row. The outer component keys
 * the inner one by control and record, because `SqlRows` keeps the field it was constructed with:
 * another record needs a new model, not just new props.
 */
import { IsFeatureEnabled } from '../../../common/facts/features';
import type { EntityRecord } from '../../../common/records/uploads';
import { findItems } from '../../../common/utils/findItems';
import { DeviceSettingsStore } from '../../../stores/DeviceSettingsStore';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import { useModel } from '../../kit/follow';
import { ListToolbar, useListSearch } from '../../kit/search/ListToolbar';
import { cardFrom } from '../cards/cardOf';
import { ListBody, listEmptyState } from '../cards/ListBody';
import { ListCard } from '../cards/ListCard';
import { MissingColumns } from '../cards/MissingColumns';
import { currentTabName } from '../currentTabName';
import { cardColumns, rowTexts } from './rowTexts';
import { type SqlListField, SqlRows } from './SqlRows';

export interface SqlChildListProps extends SqlListField {
  /** Opens a row's record. Rows can be tapped only where the definition names their table and they have a key. */
  onListItemClick?: (mainTableId: string, primaryKey: string) => void;
}

interface ItemProps extends Pick<SqlChildListProps, 'onListItemClick'> {
  row: EntityRecord;
  definition: UserDefinedData;
}

/**
 * Dates are long only when the feature is off and the device's regional settings are in use;
 * otherwise they are short. The search goes through these same texts, so it matches what the cards
 * show, not the raw column values.
 */
function cardTexts(row: EntityRecord, definition: UserDefinedData): string[] {
  const isShort = IsFeatureEnabled('LocalizationSettings') || !DeviceSettingsStore.useDeviceRegionalSettings;
  return rowTexts(row, definition, isShort ? 'short' : 'long');
}

export function SqlChildListItem({ row, definition, onListItemClick }: ItemProps) {
  // A row without a key gets an empty one, which `canOpen` below takes as a reason not to offer a
  // tap.
  const card = cardFrom(String(row.PrimaryKey ?? ''), cardTexts(row, definition));
  const { mainTableId } = definition;
  const open = () => onListItemClick?.(String(mainTableId), card.primaryKey);
  const canOpen = mainTableId && card.primaryKey && onListItemClick;
  return <ListCard {...card} className="child-filter-item" onClick={canOpen ? open : undefined} />;
}

/** A list in a form whose rows a statement of its definition reads from the base data. It works without a network. */
export const SqlChildList = (props: SqlChildListProps) => (
  <ListOfRecord key={`${props.controlName} ${props.parentPrimaryKey}`} {...props} />
);

function ListOfRecord(props: SqlChildListProps) {
  const model = useModel(() => new SqlRows(props));
  const search = useListSearch();
  const definition = props.userDefinedData ?? {};
  const name = currentTabName();
  const [first] = model.rows;
  // The first row stands for all, as the rows of one statement share their columns. With
  // `headerCol: 'Name1'` and a statement that does not select Name1, this gives ['Name1']. Without
  // rows nothing can be told, so nothing is reported.
  const missing = first ? cardColumns(definition).filter((column) => !Object.hasOwn(first, column)) : [];
  const found = findItems(model.rows, search.text, (row) => cardTexts(row, definition));
  const empty = listEmptyState({
    name,
    hasError: model.hasError,
    isSearching: search.isOpen,
    onReload: () => void model.load(),
    onResetSearch: search.reset,
  });
  return (
    <div className="sql-child-list">
      <ListToolbar search={search} listName={name} />
      <MissingColumns listId={props.controlName} columns={missing} />
      <ListBody isLoading={model.isLoading} empty={empty}>
        {found.map((row, index) => (
          <SqlChildListItem
            // biome-ignore lint/suspicious/noArrayIndexKey: a statement need not give its rows a key
            key={index}
            row={row}
            definition={definition}
            onListItemClick={props.onListItemClick}
          />
        ))}
      </ListBody>
    </div>
  );
}
