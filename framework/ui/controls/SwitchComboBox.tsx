import { useRef, useState } from 'react';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { EntityRecord } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { BaseDataDbService } from '../../services/basedata/BaseDataDbService';
import { BaseDataStore } from '../../stores/BaseDataStore';
import { DetailStore } from '../../stores/DetailStore';
import type { BrowseEntry, ColumnUpdate, UserDefinedData } from '../kit/fields/fieldTypes';
import { useStore } from '../kit/follow';
import { text } from '../kit/text';
import { ChoiceField } from './ChoiceField';
import {
  comparedValue,
  entriesOfRows,
  entryOfRow,
  keyColumnOf,
  type RowFilter,
  switchTableOf,
  switchUpdates,
} from './choice/switchTable';
import { chooseFirst, labelInForm } from './chooseFirst';
import { type ControlProps, isLocked, type LinkedProps } from './controlTypes';
import { isChosen, isSameKey, newsOf, spellingsOf, takingBack } from './recordValues';
import { isChangedHere, isProposed, useArrival } from './useArrival';
import { useChanged } from './useChanged';
import { useLookup } from './useLookup';

export interface SwitchComboBoxProps extends ControlProps, LinkedProps {}

const tableNow = (data: UserDefinedData) => switchTableOf(data, DetailStore.getCurrentEntities(true));
const passes = (filter: RowFilter | undefined) => (row: EntityRecord) =>
  !filter || isSameKey(row[filter.column], filter.value);
const rowsWith = (table: string, { column, value }: RowFilter) =>
  BaseDataDbService.fetchTableByColumnFromDb(table, column, spellingsOf(value));

async function readEntries(data: UserDefinedData): Promise<BrowseEntry[]> {
  const table = tableNow(data);
  if (!table) return [];
  const { name, filter, comparator } = table;
  const rows = await (filter ? rowsWith(name, filter) : BaseDataDbService.fetchTableFromDb(name));
  return entriesOfRows(data, rows.filter(passes(comparator)));
}

/** Reads the entry that a stored value stands for. Among several rows with that key, the filter tells the right one. */
async function readEntryOf(data: UserDefinedData, value: unknown): Promise<BrowseEntry | undefined> {
  const table = tableNow(data);
  if (!table) return undefined;
  const rows = await rowsWith(table.name, { column: keyColumnOf(data), value });
  const row = rows.length === 1 ? rows[0] : rows.find(passes(table.filter));
  return row && entryOfRow(data, row);
}

/** Why the list is empty: the field that selects its table is so too, or holds what has no rows. */
function whyEmpty(data: UserDefinedData): string | undefined {
  const column = String(data.Cmp);
  const compared = comparedValue(data, DetailStore.getCurrentEntities(true));
  if (StringUtils.isNullOrEmptyOrNULLString(compared) || Number(compared) === 0) return chooseFirst(column);
  const label = labelInForm(column);
  return (
    label && text('Label_NothingToChooseWith', 'There is nothing to choose here with this "{0}".', label)
  );
}

/** One row out of a table that another column of the record selects. The row fills further columns. */
export function SwitchComboBox(props: SwitchComboBoxProps) {
  const { controlName, value } = props;
  const data = props.userDefinedData ?? {};
  const [picked, setPicked] = useState<BrowseEntry>();
  const isPicked = picked !== undefined && isSameKey(picked.value, value);
  // The table may come with a download that is still running.
  const isDownloading = useStore(BaseDataStore, (store) => store.isDownloadingTable());
  const [openings, setOpenings] = useState(0);
  const [failedAt, setFailedAt] = useState<string>();
  const reading = `${isDownloading} ${openings}`;
  // The compared column may have changed since the list was last open.
  const entries = useLookup(reading, async () => {
    if (!openings) return undefined;
    const read = await readEntries(data).catch((error: unknown) => {
      LoggerUtils.error(`[SwitchComboBox - ${controlName}] ${error}`);
      setFailedAt(reading);
    });
    return read?.length || !isDownloading ? read || undefined : undefined;
  });

  const given = useRef<readonly ColumnUpdate[]>([]);
  /** Fills the linked columns from a row. Without one, those are emptied that still hold what the last row has given. */
  function setLinkedColumns(row: EntityRecord | null, mayOverwrite = true): void {
    const record = DetailStore.getCurrentEntities(true);
    const sources = switchTableOf(data, record)?.sources;
    const updates = row && sources ? switchUpdates(data, sources, row, record) : [];
    const outdated = row ? [] : takingBack(given.current, record);
    given.current = updates;
    props.onGivenValues?.(updates);
    const allowed = mayOverwrite
      ? updates
      : newsOf(updates, record, () => false).filter((each) => isProposed(each.ColumnName, props.isNewEntity));
    const wanted = [...outdated, ...allowed];
    if (wanted.length && !isLocked(props)) props.onSetValueOfCustomizedComboBox?.(wanted, !mayOverwrite);
  }
  const isValueNew = useRef(false);
  useChanged(value, (before) => {
    isValueNew.current = !isPicked && isChangedHere(controlName);
    if (isPicked) return;
    setPicked(undefined);
    if (before && !value && isValueNew.current) setLinkedColumns(null);
  });
  const found = useLookup(
    `${isDownloading} ${value}`,
    () => (value && !isPicked ? readEntryOf(data, value) : undefined),
    // The row of a value that stood there fills only empty columns: another recipient may have been typed since.
    ({ item }) => {
      setLinkedColumns(item, isValueNew.current);
      isValueNew.current = false;
    },
  );
  useArrival(controlName, value, () => found?.item && setLinkedColumns(found.item, false));
  function pick(entry: BrowseEntry): void {
    if (isChosen(entry, value)) {
      if (entry.item && isProposed(controlName, props.isNewEntity)) props.onValueChange?.(controlName, value);
      return;
    }
    setPicked(entry);
    setLinkedColumns(entry.item);
    props.onValueChange?.(controlName, entry.value);
  }
  function notice(): string | undefined {
    if (isDownloading) return text('AppData_DownloadStarted', 'Downloading {0}', '...');
    if (failedAt === reading) return text('Label_ErrorLoadingData', 'Error Loading Data');
    return entries && whyEmpty(data);
  }

  const selected = isPicked ? picked : found;
  return (
    <ChoiceField
      control={props}
      lockedText={selected?.description ?? ''}
      menuItems={entries}
      notice={notice()}
      selectedDropDownMenu={selected}
      onDisplayDropDown={() => setOpenings(openings + 1)}
      onDropDownMenuItemSelected={pick}
    />
  );
}
