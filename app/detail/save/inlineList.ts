// The save of what was typed into the rows of a list.
import { EditableFilterActionCreator } from 'tavrin-common/actions/EditableFilterActionCreator';
import type { EditableTable } from 'tavrin-common/actions/lists/editedRows';
import { isMaterialSyncPoint } from 'tavrin-common/api/material/cart';
import { RowLinks, TableIDs } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { ServiceAssignmentLocalStorage } from 'tavrin-common/common/storage/ServiceAssignmentLocalStorage';
import { writtenNumber } from 'tavrin-common/common/utils/writtenNumber';
import { lastReadingIn } from 'tavrin-common/common/validation/meterReading';
import { hintOfMoreThanUsed, readPartUse } from 'tavrin-common/common/validation/usedQuantity';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { EditableFilterStore, type EditedItem, isTypedInto } from 'tavrin-common/stores/EditableFilterStore';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { returnToRefused } from 'tavrin-common/ui/kit/fields/returnToRefused';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { meterWarning } from 'tavrin-common/ui/lists/child/rows/meterRules';
import { shownRows } from 'tavrin-common/ui/lists/child/shownRows';
import { confirmDoubts } from '../../base/dialogs/confirmDoubts';
import { type OpenRecord, showsEditableList } from '../OpenRecord';
import { endWith, type SaveEnd, type SaveStep } from './Save';
import { isCostForApproval, uploadIfDue } from './syncPoints';

const NOTICE_MS = 2000;
const LISTS_WITH_SYNC_POINTS: readonly unknown[] = [RowLinks.expense, RowLinks.material];

interface EditedList {
  readonly record: OpenRecord;
  readonly items: readonly EditedItem[];
  /** Whether one of these columns can be typed into. */
  edits(...columns: readonly string[]): boolean;
}
/** How the rows of a list are saved. */
interface RowsSave {
  readonly table: EditableTable;
  readonly isSyncPoint?: boolean;
  readonly isSentAtOnce?: boolean;
}
type ListRule = (list: EditedList) => RowsSave | false;

const shownListId = (): string => DetailStore.getServiceAssignmentFilterGroupId() ?? '';

/** Whether the costs are records of their own. The shown list knows best: its layout is not stored with every feature. */
function keepsCostsApart(): boolean {
  const layout =
    DetailStore.getChildFilterLayoutAndContent(shownListId())?.layout ??
    ServiceAssignmentLocalStorage.miscCostLayout.get();
  return (
    IsFeatureEnabled('UseTkw402MiForMiscCost') &&
    layout?.MainTableID.toUpperCase() === TableIDs.ServiceMiscCostLine
  );
}
const needsApproval = ({ lineType, miscCostForApproval }: EditedItem): boolean =>
  isCostForApproval({ LineType: lineType }, miscCostForApproval);
const isSentWithMaterial = ({ lineType, issueMethod }: EditedItem): boolean =>
  isMaterialSyncPoint({ LineType: lineType, IssueMethod: issueMethod });

const costs: ListRule = ({ record, items }) => {
  if (!IsFeatureEnabled('MiscCostReporting') || record.view.editableListRowLink !== RowLinks.expense)
    return false;
  return keepsCostsApart()
    ? { table: 'ServiceMiscCostLine', isSyncPoint: SettingsStore.getMiscCostLinesForApproval() }
    : { table: 'ServiceLine', isSyncPoint: items.some(needsApproval) };
};
const usedQuantities: ListRule = ({ edits, items }) =>
  edits('ServiceLine.UsedQty') && {
    table: 'ServiceLine',
    isSyncPoint: items.some((item) => isSentWithMaterial(item) || needsApproval(item)),
  };
const costsForApproval: ListRule = ({ edits }) =>
  edits('ServiceMiscCostLine.UsedQty', 'ServiceMiscCostLine.Remark') &&
  keepsCostsApart() &&
  SettingsStore.getMiscCostLinesForApproval() && { table: 'ServiceMiscCostLine', isSyncPoint: true };
const meters: ListRule = ({ edits, record }) =>
  edits('EquipmentMeter.LastMeterReadingValue') && {
    table: record.table === 'Equipment' ? 'Equipment' : 'ServiceAssignment',
  };
const asBuiltMeters: ListRule = ({ edits }) =>
  edits('AsBuiltStructureMeters.LastMeterReadingValue') && {
    table: 'AsBuiltStructureMeters',
    isSentAtOnce: true,
  };

/** The first rule that fits says how. A list that cannot be uploaded is kept; one that no rule fits is not saved. */
const TO_KEEP = [costs, usedQuantities, costsForApproval, meters, asBuiltMeters];
const TO_UPLOAD = [usedQuantities, meters];

function readList(record: OpenRecord): EditedList {
  const given = DetailStore.getEditableColumn(shownListId());
  const names = [given ?? []].flat().map(({ columnName }) => columnName);
  const items = Object.values(EditableFilterStore.getEditedItems());
  return { record, items, edits: (...columns) => columns.some((column) => names.includes(column)) };
}

function stopWith(key: string): SaveEnd {
  ToastActionCreator.displayToast(text(key), NOTICE_MS);
  return 'stopped';
}

/** Each wrong row says by itself what is wrong. The first one comes into view. */
function stopAtWrongRow(): SaveEnd {
  returnToRefused();
  return stopWith('MessageBox_InvalidValuesEntered');
}

/** What goes back to the stock, and what speaks against the readings that were typed into the rows of meters. */
const doubtsAbout = (items: readonly EditedItem[]): (string | undefined)[] =>
  items.map(({ name, row, rowLink, editableColumn, reportValue }) => {
    const layout = DetailStore.getChildFilterLayoutAndContent(shownListId())?.layout;
    const returned = -Number(reportValue);
    if (rowLink === RowLinks.material && returned > 0) {
      const hint = hintOfMoreThanUsed(returned, readPartUse(layout, row));
      const goesBack = text(
        'MessageBox_GoesBack',
        '{0}: {1} goes back to the stock.',
        name,
        writtenNumber(returned),
      );
      return [goesBack, hint].filter(Boolean).join(' ');
    }
    const [table = '', column] = editableColumn.split('.');
    if (column !== 'LastMeterReadingValue' || !layout || !row) return undefined;
    // One's own reading that the office does not have yet may be a slip, and is corrected without a question.
    const last = lastReadingIn(layout, row, table);
    const [meter] = shownRows({ layout, rows: [row] });
    const doubt = meter && meterWarning(layout, meter, String(reportValue), last);
    return doubt && `${name}: ${doubt}`;
  });

/** Names what the list has proposed and nobody has typed. Of several rows one further down may not have been looked at. */
function doubtsAboutProposed(items: readonly EditedItem[]): string[] {
  const proposed = items.filter((item) => !isTypedInto(item));
  if (!proposed.length || items.length < 2) return [];
  const names = proposed.map(({ name, reportValue }) => `${name}: ${writtenNumber(reportValue)}`);
  return [text('MessageBox_ProposedUse', 'Will be reported as used, as filled in:'), ...names];
}

export const inlineList: SaveStep = async ({ record, isUpload }) => {
  if (!showsEditableList(record)) return undefined;
  const list = readList(record);
  if (!list.items.length) return stopWith('MessageBox_NoItemsEdited');
  if (EditableFilterStore.isItemsContainsError()) return stopAtWrongRow();
  const firstOf = (rules: readonly ListRule[]) => rules.map((rule) => rule(list)).find(Boolean);
  const upload = isUpload && firstOf(TO_UPLOAD);
  const how = upload || firstOf(TO_KEEP);
  const doubts = [...doubtsAbout(list.items), ...doubtsAboutProposed(list.items)];
  if (!how || !(await confirmDoubts(...doubts))) return 'stopped';

  const isKept = !upload && !how.isSentAtOnce;
  const outcome = await EditableFilterActionCreator.saveEditableFilterItems(how.table, isKept);
  if (EditableFilterStore.isItemsContainsError()) return stopAtWrongRow();
  const job = record.summary?.serviceAssignmentID;
  const isSyncPoint =
    how.isSyncPoint === true && LISTS_WITH_SYNC_POINTS.includes(record.view.editableListRowLink);
  if (outcome.ok && isKept) uploadIfDue(isSyncPoint, job);
  return endWith(record, outcome);
};
