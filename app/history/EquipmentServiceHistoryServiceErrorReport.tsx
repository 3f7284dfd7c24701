/*
 * Shows the service report of an operation in whichever state the caller's props describe:
 * loading, failed, present or absent. It keeps no state, so a reload goes out through onReload and
 * its result has to come back as new props. A report that is there becomes blocks of cells through
 * reportBlocks.
 */
import { EmptyStateIconTypes } from 'tavrin-common/common/constants';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';
import { EmptyStateComponent } from 'tavrin-common/ui/kit/notices/EmptyStateComponent';
import { listEmptyState } from 'tavrin-common/ui/lists/cards/listEmptyState';
import { HistoryBlocks } from './HistoryBlocks';
import { type Block, cellsOf, type Fields } from './historyFields';
import { NoRecords } from './NoRecords';

export function reportBlocks(report: Fields): Block[] {
  const { cell, lines } = cellsOf(report);
  // Each code is followed by its own text, so the pair stays together. The index starts at 0, so
  // ServiceErrorSymptom is numbered 1 and ServiceAction 3. lines adds the digits itself:
  // ServiceActionText1 supplies the label and the first line, ServiceActionText2 the second.
  const codes = ['ServiceErrorSymptom', 'ServiceErrorCause', 'ServiceAction'].flatMap((name, at) => [
    cell(`${name}CODE`, `Error code ${at + 1}`),
    lines(`${name}Text`, `Error code ${at + 1} text lines`),
  ]);
  return [
    {
      cells: [
        cell('ItemNumber', 'Item causing failure - Item number'),
        lines('ItemCausingFailureText', 'Item causing failure text lines'),
        cell('SerialNumber', 'Item causing failure - Serial Number'),
        cell('BreakdownCause', 'Service breakdown cause code'),
      ],
    },
    { cells: [...codes, cell('Technician', 'Technician')] },
    {
      heading: cell('ServiceRepairNotebookID', 'Repair Notes').label,
      cells: [lines('ServiceRepairNotebookText', 'Text')],
    },
  ];
}

/** The tab with the operation's service report: what failed, why, and what was done about it. */
export function EquipmentServiceHistoryServiceErrorReport({
  isLoading,
  hasFailed,
  isNotDownloaded,
  report,
  onReload,
}: {
  isLoading: boolean;
  hasFailed: boolean;
  isNotDownloaded: boolean;
  report: Fields | undefined;
  onReload: () => void;
}) {
  // Loading is tested first because HistoryModel leaves hasFailed set while it fetches again; the
  // other way round, the old error would stay up during a reload.
  if (isLoading) return <BusyIndicator />;
  if (hasFailed)
    return <EmptyStateComponent {...listEmptyState({ hasError: true, isNotDownloaded, onReload })} />;
  return report ? (
    <HistoryBlocks blocks={reportBlocks(report)} />
  ) : (
    <NoRecords icon={EmptyStateIconTypes.EmptyNoData} />
  );
}
