import type { HistoryEntry } from 'tavrin-common/stores/EquipmentServiceHistoryStore';
import { text } from 'tavrin-common/ui/kit/text';
import { HistoryBlocks } from './HistoryBlocks';
import { type Block, cellsOf } from './historyFields';

/** One row for each meter that was read; no block at all without one. */
export function meterBlocks(entry: HistoryEntry): Block[] {
  const { read, cell } = cellsOf(entry.MappedHistoryData);
  const cells = [1, 2, 3, 4]
    .filter((n) => read(`Meter${n}`))
    .flatMap((n) => [cell(`Meter${n}`, 'Meter'), cell(`MeterValue${n}`, 'Meter value since installation')]);
  return cells.length ? [{ heading: text('Label_MeterReading', 'Meter Reading'), cells }] : [];
}

/** The tab with the meters that were read during the operation. */
export const EquipmentServiceHistoryMeterReadings = ({ entry }: { entry: HistoryEntry }) => (
  <HistoryBlocks blocks={meterBlocks(entry)} />
);
