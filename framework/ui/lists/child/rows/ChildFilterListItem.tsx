import './ChildFilterListItem.css';
import { memo, type ReactNode } from 'react';
import { isDraftStatus, ServiceAssignmentReportedTimeStatus } from '../../../../common/constants';
import type { FilterColumn } from '../../../../common/records/lists';
import { text } from '../../../kit/text';
import { useIsServerUsable } from '../../../kit/useIsOnline';
import { cardFrom, cardLines, textInRow } from '../../cards/cardOf';
import { ListCard } from '../../cards/ListCard';
import { RowSyncMark } from '../../cards/RowSyncMark';
import type { ChildRowProps } from '../../rowTypes';
import { isOfTable, NOTE_COLUMNS } from '../listKind';
import { ITEM_WARRANTY, textIn, valueIn } from './cells';
import { useRowTap } from './useRowTap';

const WARRANTY_CLASSES: Readonly<Record<string, string>> = { 0: 'excluded', 2: 'processing' };

export interface ChildFilterListItemProps extends ChildRowProps {
  /** Columns that the card leaves out, since the children show them. */
  shownApart?: readonly string[];
  className?: string;
  children?: ReactNode;
}

/** A line or a result waits for the next sync point. A cloud in the header sends them now, if the servers can be reached. */
function WayToSend() {
  return useIsServerUsable() ? (
    <p className="note">{text('Label_TapCloudToSend', 'Tap the cloud above to send it now.')}</p>
  ) : null;
}

/**
 * A row of a child list: its texts, its notes, its warranty and the state of its last change. A list may have hundreds: a
 * search or an answer of the server draws only those that are new.
 */
export const ChildFilterListItem = memo(function ChildFilterListItem(props: ChildFilterListItemProps) {
  const { row, layout, isEditMode, shownApart = [], displayErrorMsg, className, children } = props;
  const isUnsent =
    isDraftStatus(row.filterRow.CacheStatus) &&
    isOfTable(layout, 'ServiceLine', 'ServiceMiscCostLine', 'ServiceAssignmentElementValue');
  const onTap = useRowTap(props);
  const apart = [...shownApart, ...NOTE_COLUMNS, ITEM_WARRANTY];
  const values = new Map(row.cells.map(({ column, value }) => [column, value]));
  const columns = [...values.keys()].filter(({ ColumnName }) => !apart.includes(ColumnName));
  const textOf = (column: FilterColumn) =>
    textInRow(layout, row.filterRow, column, values.get(column), props);
  const card = cardFrom(row.filterRow.PrimaryKey, cardLines(columns, textOf));
  const notes = NOTE_COLUMNS.map((name) => textIn(row, name)).filter(Boolean);
  const warranty = textIn(row, ITEM_WARRANTY);
  const isRejected =
    Number(valueIn(row, 'ServiceAssignmentReportedTime.Status')) ===
    ServiceAssignmentReportedTimeStatus.Rejected;

  const marks = (
    <>
      {notes.length > 0 && (
        <p className="filter-item-notes" dir="auto">
          {notes.join('\n')}
        </p>
      )}
      {warranty && (
        <p className={`item-warranty ${WARRANTY_CLASSES[String(valueIn(row, ITEM_WARRANTY))] ?? ''}`.trim()}>
          {warranty}
        </p>
      )}
      <RowSyncMark
        layout={layout}
        row={row.filterRow}
        isEdited={isEditMode}
        onOpen={onTap}
        displayErrorMsg={displayErrorMsg}
      />
      {isUnsent && !isEditMode && <WayToSend />}
    </>
  );
  return (
    <ListCard
      {...card}
      className={[className, isRejected && 'is-rejected'].filter(Boolean).join(' ')}
      marks={marks}
      onClick={onTap}
    >
      {children}
    </ListCard>
  );
});
