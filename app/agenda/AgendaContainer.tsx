/*
 * Lays out the agenda screen and connects its parts to one `AgendaScreenModel`. Taps on cards,
 * batches and the refresh go to the model, while the selecting mode and the loading state belong
 * to the parent and go back to it through callbacks. The same `filterGroupId` goes to the model,
 * to new records and to the download, so that all of them work on one agenda.
 */
import './AgendaContainer.css';
import { lazy, Suspense } from 'react';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { useModel } from 'tavrin-common/ui/kit/follow';
import { useLook } from 'tavrin-common/ui/kit/layout/UISwitcher';
import { useIsCovered } from 'tavrin-common/ui/kit/layout/useIsCovered';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';
import { text } from 'tavrin-common/ui/kit/text';
import { sayOffline } from '../base/dialogs/say';
import { MultipleSelectionActionCreator } from '../selection/MultipleSelectionActionCreator';
import { AgendaScreenModel } from './AgendaScreenModel';
import { CalendarFilter } from './cards/CalendarFilter';
import { Header } from './Header';
import { sayReportsArePending } from './notices';
import { createRecord } from './openAssignment';
import { Calendar } from './strip/Calendar';

/** Few choose days to download, and its calendar is large. */
const AssignmentSelection = lazy(async () => ({
  default: (await import('./AssignmentSelection')).AssignmentSelection,
}));

export interface AgendaContainerProps {
  /** The agenda's entry of the start menu. */
  menu: { name: string; filterGroupId: string };
  onActionButtonClick: () => void;
  /** Days are being chosen for a download. */
  isSelecting: boolean;
  /**
   * Called here with true, once the device is known to be online. The mode changes when the parent
   * passes a new `isSelecting`.
   */
  onSelectingChange: (isSelecting: boolean) => void;
  /**
   * Handed to the list as it is; the overlay for downloads depends on the model instead.
   */
  onLoadingChange: (isLoading: boolean) => void;
}

/** The technician's agenda: header, the strip of days or the days to download, and the jobs. */
export function AgendaContainer(props: AgendaContainerProps) {
  const { menu, isSelecting } = props;
  const { filterGroupId } = menu;
  // `open` and `settleChanges` share one tap in the model: a tap on a status aborts a job that
  // still waits to open, and the other way round. The batches abort neither.
  const model = useModel(() => new AgendaScreenModel(filterGroupId));
  const isModern = useLook() === 'modern';
  const isCovered = useIsCovered();
  // The `Suspense` has no fallback, so the place stays empty while the code of the selection
  // loads. The rest of the screen keeps showing, because the boundary encloses the selection
  // alone.
  const subHeader = isSelecting ? (
    <Suspense>
      <AssignmentSelection assignmentFilterGroupId={filterGroupId} isDownloading={model.isDownloading} />
    </Suspense>
  ) : (
    <Calendar />
  );
  // The connection is checked before anything changes: offline, the technician gets the message
  // and keeps both the selected cards and the current mode.
  function startSelecting(): void {
    if (!ZelkUtils.isOnline()) return void sayOffline();
    MultipleSelectionActionCreator.clearSelection(); // its bar would seem to count the jobs to download
    props.onSelectingChange(true);
  }
  // When the screen is covered, the header and the bar below it are taken out, but `main` stays
  // mounted and the list keeps its state. In the modern look the strip is not drawn here; the list
  // is told of that look by `displayEnhancedCalendarAndHeroBanner`.
  return (
    <>
      {!isCovered && (
        <>
          <Header
            title={menu.name}
            isSelecting={isSelecting}
            onActionButtonClick={props.onActionButtonClick}
            onStartSelecting={startSelecting}
            onRefresh={() => model.refresh()}
            onCreate={(kind) => createRecord(kind, filterGroupId)}
          />
          {!isModern && subHeader}
        </>
      )}
      <main id="maincontent" className="agenda-content">
        <BusyIndicator
          overlay
          isActive={model.isDownloading}
          text={text(
            'MessageBox_TakingAlong',
            'Copying the assignments to this device. This takes a moment.',
          )}
        />
        <CalendarFilter
          navigationData={menu}
          isEnabled={!isSelecting}
          displayEnhancedCalendarAndHeroBanner={isModern}
          onCalendarListItemClick={(layout, row, parentQueueId) => model.open({ layout, row, parentQueueId })}
          onStatusClick={(layout, row) => model.settleChanges({ layout, row })}
          onPendingIconClicked={() => void sayReportsArePending()}
          onScreenLoadingStatusUpdate={props.onLoadingChange}
          onCustomerSignOffClick={() => model.runBatch('CUSTOMER_SIGNATURE')}
          onTechnicianSignOffClick={() => model.runBatch('TECHNICIAN_SIGNATURE')}
          onServiceReportClick={() => model.runBatch('SERVICE_REPORT')}
          onInspectionTaskClick={() => model.runBatch('INSPECTION_TASKS')}
        />
      </main>
    </>
  );
}
