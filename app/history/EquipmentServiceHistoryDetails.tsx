/*
 * Turns one history entry into two blocks of labelled cells and draws them through HistoryBlocks.
 * Labels come from the key that each field carries in MappedHistoryData. Values come from there
 * too, except the work order number, which is built from the entry's own properties.
 */
import type { HistoryEntry } from 'tavrin-common/stores/EquipmentServiceHistoryStore';
import { text } from 'tavrin-common/ui/kit/text';
import { HistoryBlocks } from './HistoryBlocks';
import { type Block, cellsOf } from './historyFields';

/**
 * Empty parts go before the join, so no stray hyphen is left: '', '7' and '1' give '7-1', and
 * nothing but empty parts gives ''.
 */
const joined = (...parts: readonly string[]): string => parts.filter(Boolean).join('-');

export function detailBlocks(entry: HistoryEntry): Block[] {
  const { read, cell, multiline, date } = cellsOf(entry.MappedHistoryData);
  // An absent field reads as '', which joined then drops. Passing read straight to map works
  // because it takes one parameter; cell would take the index as its fallback label.
  const reference = ['ReferenceOrderCategory', 'ReferenceOrderNumber', 'ReferenceOrderLineNumber'].map(read);
  return [
    {
      heading: text('Label_WorkOrderInformation', 'Work Order Information'),
      cells: [
        cell('WorkOrderNumber', 'Work order number', joined(entry.OrderNumber, entry.OperationNumber)),
        cell('ReferenceOrderNumber', 'Reference order number', joined(...reference)),
        cell('Service', 'Service number'),
        cell('OrderType', 'Order type'),
      ],
    },
    {
      heading: text('Label_OperationInformation', 'Operation Information'),
      cells: [
        cell('OperationDescription', 'Operation description'),
        cell('WorkCenter', 'Work center'),
        cell('TravelTime', 'Travel time'),
        cell('LaborTime', 'Labor time'),
        date('ActualStartDate', 'Actual start date and time'),
        date('ActualFinishDate', 'Actual finish date and time'),
        date('ReportingDate', 'Last report date and time'),
        cell('Responsible', 'Reponsible'),
        multiline('TextLine1', 'Text Line 1'),
        multiline('TextLine2', 'Text Line 2'),
        cell('Downtime', 'Downtime'),
      ],
    },
  ];
}

/** The tab with the facts of the work order and of its operation. */
export const EquipmentServiceHistoryDetails = ({ entry }: { entry: HistoryEntry }) => (
  <HistoryBlocks blocks={detailBlocks(entry)} />
);
