import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { IsFeatureEnabled } from '../../common/facts/features';
import { StringUtils } from '../../common/utils/StringUtils';
import { BaseDataStore } from '../../stores/BaseDataStore';
import { DetailStore } from '../../stores/DetailStore';
import type { BrowseEntry, ColumnUpdate, UserDefinedData } from '../kit/fields/fieldTypes';
import { listen, useStore, useTextOf } from '../kit/follow';
import { BrowseList } from './browse/BrowseList';
import { DropdownControl } from './browse/DropdownControl';
import { linkedValues, valueIn } from './browse/linkedValues';
import { missingColumnsOf, withoutColumns } from './browse/missingColumns';
import { placeOf, rowColumnsOf } from './browse/rowColumns';
import { hasVariants } from './browse/serviceVariants';
import { LockedValue } from './ControlFrame';
import { isContactDetail } from './contactDetails';
import { type ControlProps, isLocked, type LinkedProps } from './controlTypes';
import { isChosen, isSameKey, newsOf, takingBack } from './recordValues';
import { isChangedHere, isProposed, useArrival } from './useArrival';
import { useChanged } from './useChanged';
import { useLookup } from './useLookup';

export interface BrowseControlProps extends ControlProps, LinkedProps {
  /** Nothing is drawn. */
  isHiddenForTechReport?: boolean;
  isAddress?: boolean;
  /** The form corrects a refused transaction. */
  isFromTransaction?: boolean;
  /** Hears what is wrong with the field's definition. */
  onFault?: (fault: string) => void;
}

const isBlank = StringUtils.isNullOrEmptyOrNULLString;
const recordNow = () => DetailStore.getCurrentEntities(true);

function writesLinkedValues(props: BrowseControlProps): boolean {
  // A serial number that is known already must not be overwritten, nor what hangs on it.
  if (props.controlName === 'Equipment.ManufacturerSerialNumber' && !isBlank(props.value)) return false;
  return (
    props.userDefinedData?.IsReadOnlySetVal === true || !(isLocked(props) || props.isHiddenForTechReport)
  );
}

function updatesOf(
  props: BrowseControlProps,
  data: UserDefinedData,
  item: BrowseEntry['item'],
): ColumnUpdate[] {
  const isCorrection = props.isFromTransaction && IsFeatureEnabled('HandleFailedCreateWOOrWRTransactions');
  const correction = { loaded: DetailStore.getEntities(), changes: DetailStore.getDeltaEntityData() };
  return linkedValues(data, item, recordNow(), isCorrection ? correction : undefined);
}

/**
 * Where another choice writes nothing, what was typed stays, and what the row before has given goes. An empty choice may
 * name the columns that it leaves; only when it leaves all does it take back what they were given.
 */
function outdatedBy(
  updates: readonly ColumnUpdate[],
  { item }: BrowseEntry,
  given: readonly ColumnUpdate[],
): ColumnUpdate[] {
  const isLeft = ({ ColumnName }: ColumnUpdate): boolean =>
    !updates.some((update) => update.ColumnName === ColumnName);
  const record = recordNow();
  // A number that was typed for the one who was chosen is none of the next one's.
  const asItStands = (update: ColumnUpdate): ColumnUpdate =>
    item && isContactDetail(update.ColumnName) && !DetailStore.isOwnEntry(update.ColumnName)
      ? { ...update, Value: valueIn(record, update.ColumnName) }
      : update;
  return item || !updates.length ? takingBack(given.filter(isLeft).map(asItStands), record) : [];
}

/** One row out of the base data, searched for in a menu. The row fills further columns of the record. */
export function BrowseControl(props: BrowseControlProps) {
  const { controlName, value, onSetValueOfCustomizedComboBox } = props;
  const definition = props.userDefinedData ?? {};
  // Tables and rows may come with a download that is still running.
  const isDownloading = useStore(BaseDataStore, (store) => store.isDownloadingTable());
  const missing = useLookup(
    `${isDownloading} ${definition.Tbl}`,
    () => missingColumnsOf(definition, recordNow()).catch(() => []),
    (columns) => {
      if (columns.length)
        props.onFault?.(`The field ${controlName} names the missing column ${columns.join(', ')}.`);
    },
  );
  const data = withoutColumns(definition, missing ?? []);
  const listNow = (): BrowseList => new BrowseList(controlName, data, recordNow());
  const writes = Boolean(data.SetVal) && writesLinkedValues(props);
  // Another place of the record has another row of the same value.
  const place = useTextOf(DetailStore, () => placeOf(data, controlName, recordNow));
  /** The row that was picked or found last. `pickedIn` is the place that it was picked for. */
  const [shown, setShown] = useState<{ value: unknown; entry: BrowseEntry; pickedIn?: string }>();
  const row = shown && isSameKey(shown.value, value) ? shown : undefined;
  const isPicked = row?.pickedIn === place;

  const isValueNew = useRef(false);
  useChanged(value, () => {
    isValueNew.current = !isPicked && isChangedHere(controlName);
    if (!isPicked) setShown(undefined);
  });
  const isOnlyShown = ({ ColumnName }: ColumnUpdate): boolean =>
    rowColumnsOf(data, DetailStore.getDialog()).includes(ColumnName);
  /** What a new record has brought of its row is newer than this device's copy. */
  const isOfRow = (update: ColumnUpdate): boolean => !props.isNewEntity && isOnlyShown(update);
  function give(updates: readonly ColumnUpdate[], overwrites = false): void {
    const news = newsOf(updates, recordNow(), (update) => overwrites || isOfRow(update));
    if (news.length) onSetValueOfCustomizedComboBox?.(news, !overwrites);
  }
  /** The row of a value that is not new fills only empty columns of a new record: a price may have been typed since. */
  function onFound(entry: BrowseEntry): void {
    const overwrites = isValueNew.current;
    isValueNew.current = false;
    setShown({ value, entry });
    if (!writes || !entry.item) return;
    const isWanted = (update: ColumnUpdate): boolean =>
      overwrites || isOnlyShown(update) || isProposed(update.ColumnName, props.isNewEntity);
    give(updatesOf(props, data, entry.item).filter(isWanted), overwrites);
  }
  useChanged(writes, () => {
    if (writes && row?.entry.item) give(updatesOf(props, data, row.entry.item).filter(isOfRow));
  });
  useLookup(
    `${isDownloading} ${missing?.length} ${place} ${value}`,
    () => (!missing || isBlank(value) || isPicked ? undefined : listNow().entryOf(value)),
    onFound,
  );
  useArrival(controlName, value, () => row && !isPicked && onFound(row.entry));

  function pick(entry: BrowseEntry): void {
    if (isChosen(entry, value)) {
      if (entry.item && isProposed(controlName, props.isNewEntity)) props.onValueChange?.(controlName, value);
      return;
    }
    setShown({ value: entry.value, entry, pickedIn: place });
    props.onValueChange?.(controlName, entry.value);
    if (!writes) return;
    const updates = updatesOf(props, data, entry.item);
    const given = row?.entry.item ? updatesOf(props, data, row.entry.item) : [];
    onSetValueOfCustomizedComboBox?.([...outdatedBy(updates, entry, given), ...updates]);
  }

  // A service that was picked for another machine may not exist for this one, or be another under the same name.
  const model = useTextOf(DetailStore, () =>
    hasVariants(controlName, data) ? String(recordNow().ServiceAssignment?.EquipmentProductID ?? '') : '',
  );
  useLookup(
    model,
    () => (model && row && isPicked && !isLocked(props) ? listNow().offersOf([row.entry]) : undefined),
    ([entry = { value: null, description: '', item: null }]) => pick(entry),
  );

  /** The technician has declined an item that is not in the warehouse: what its pick has set is emptied. */
  const onDiscardValue = useEffectEvent(() => {
    if (!writes) return;
    const SetVal = DetailStore.getPairColumn(controlName)?.hasPromptValue ?? data.SetVal;
    const own =
      controlName === 'ProductWarehouse.ProductID' ? [{ ColumnName: controlName, Value: null }] : [];
    onSetValueOfCustomizedComboBox?.([...updatesOf(props, { ...data, SetVal }, null), ...own]);
  });
  const hasPrompt = data.hasPrompt === 'true';
  useEffect(
    () =>
      hasPrompt ? listen(DetailStore, { DISCARD_VALUES_AND_NOT_PROCEED: () => onDiscardValue() }) : undefined,
    [hasPrompt],
  );

  if (props.isHiddenForTechReport) return null;
  const description = row?.entry.description ?? '';
  if (isLocked(props))
    return (
      <LockedValue control={props} text={description} valueClassName={props.isAddress ? 'is-address' : ''} />
    );
  return (
    <DropdownControl
      control={props}
      description={description}
      barcodeEnabled={StringUtils.isTrue(data.barcodeEnabled) || data.barcodeEnabled === 1}
      onDisplayDropDown={listNow}
      onDropDownMenuItemSelected={pick}
    />
  );
}
