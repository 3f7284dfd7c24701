/*
 * Draws the bars that offer actions for the selected jobs. Both bars follow MultipleSelectionStore
 * themselves, so they appear, change and vanish with the selection and need no props for it. The
 * classic bar shows call and map for exactly one job and the batches from two on; the bar under
 * the calendar shows call and map only. A batch button runs the function it was given and shows
 * that it is busy until the promise settles.
 */
import './CalendarCardBottomsheet.css';
import { type ReactNode, useState } from 'react';
import { MapUtils } from 'tavrin-common/common/lists/MapUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { openMap } from 'tavrin-common/ui/kit/device';
import { useStore } from 'tavrin-common/ui/kit/follow';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';
import { AppCodeGroupIDs } from '../../base/AppCodeGroupIDs';
import { useCodes } from '../../base/codes';
import { CallNumberDialog } from '../../base/kit/CallNumberDialog';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import type { ServiceAssignmentDetail } from '../../selection/Batch';
import { MultipleSelectionActionCreator } from '../../selection/MultipleSelectionActionCreator';
import { MultipleSelectionStore } from '../../selection/MultipleSelectionStore';

/**
 * The promise has to last as long as the work does, because the button shows itself busy for
 * exactly that time.
 */
type BatchAction = () => Promise<void>;
/** What can be done to several jobs at once. Each finds out itself, maybe from the server, whether the selection qualifies. */
export interface BatchActions {
  onCustomerSignOffClick: BatchAction;
  onTechnicianSignOffClick: BatchAction;
  onInspectionTaskClick: BatchAction;
  onServiceReportClick: BatchAction;
}

/**
 * The order here is the order on the screen. The id serves as React key and, with 'multiple-'
 * before it, as element id, so it must be unique. The last entry is checked against BatchActions
 * by the type checker.
 */
const BATCHES: readonly [id: string, icon: string, key: string, fallback: string, keyof BatchActions][] = [
  ['customer-sign-off', 'quality', 'Label_CustomerSignOff', 'CUST SIGN OFF', 'onCustomerSignOffClick'],
  ['technician-sign-off', 'confirm', 'Label_TechnicianSignOff', 'SIGN OFF WORK', 'onTechnicianSignOffClick'],
  ['inspection-tasks', 'number-list', 'Label_ReportInspectionTask', 'REPORT INSP', 'onInspectionTaskClick'],
  ['service-report', 'create-report', 'Label_FileServiceReport', 'FILE SVC REPORT', 'onServiceReportClick'],
];

const isBlank = StringUtils.isNullOrEmptyOrNULLStringWithTrim;

/**
 * The title is hidden from screen readers because the status line of CalendarCardBottomsheet
 * already says the same words.
 */
const Sheet = ({ title, children }: { title?: string; children: ReactNode }) => (
  <section className="calendar-bottomsheet" aria-label={text('Label_SelectedJobs', 'Selected jobs')}>
    {title && <p aria-hidden="true">{title}</p>}
    <div className="icon-style bottom-sheet-container">{children}</div>
  </section>
);

function ContactButtons({ job }: { job: ServiceAssignmentDetail }) {
  const countries = useCodes(AppCodeGroupIDs.kCountryCODE);
  const layout = CalendarFilterStore.getLayout();
  // Compared without regard to case and after conversion to a string, since the two ids may be
  // written differently.
  const row = CalendarFilterStore.getFilterList()?.find(({ PrimaryKey }) =>
    StringUtils.equalsIgnoreCase(PrimaryKey, String(job.ServiceAssignmentID)),
  );
  // Stays empty when the layout is missing or the list no longer has the job.
  const ofOrder =
    layout && row && MapUtils.setMapAddressFilterList('ServiceOrderHeadAddress', layout, row, countries);
  // The address from the agenda row goes first, then the one kept with the selected job. Only null
  // or undefined moves on to the next, so an empty string from the row would be kept.
  const address = ofOrder ?? job.addressValue ?? '';
  return (
    <>
      <CallNumberDialog value={job.contactNumber} isDisabled={isBlank(job.contactNumber)} isFromBottomSheet />
      <button type="button" disabled={isBlank(address)} onClick={() => openMap(address)}>
        <Icon source="#icon-map-pin" />
        {text('Label_ViewAddress', 'VIEW ADDRESS')}
      </button>
    </>
  );
}

function BatchButton({ id, icon, name, run }: { id: string; icon: string; name: string; run: BatchAction }) {
  // Each button has its own flag: while one batch is checking, the others still react.
  const [isBusy, setIsBusy] = useState(false);
  async function press(): Promise<void> {
    // The button is marked busy but not disabled, so a second press still arrives and has to be
    // dropped here.
    if (isBusy) return;
    setIsBusy(true);
    try {
      await run();
    } finally {
      // Also reached when the batch fails; otherwise the flag would stay set and block every later
      // press.
      setIsBusy(false);
    }
  }
  return (
    <button type="button" id={`multiple-${id}`} aria-busy={isBusy} onClick={() => void press()}>
      <Icon source={isBusy ? '#icon-in-progress' : `#icon-${icon}`} />
      {isBusy ? text('Label_CheckingStatus', 'Checking …') : name}
    </button>
  );
}
/**
 * Used as a component, so its props object is itself the set of actions, and `action` picks the
 * function from it.
 */
const BatchButtons = (batches: BatchActions) =>
  BATCHES.map(([id, icon, key, fallback, action]) => (
    <BatchButton key={id} id={id} icon={icon} name={text(key, fallback)} run={batches[action]} />
  ));

/**
 * The bar under the list while jobs are selected: call and map for one, the batches for several. No job opens meanwhile, so
 * it always says how many are selected, and has the way out.
 */
export function CalendarCardBottomsheet(batches: BatchActions) {
  const jobs = useStore(MultipleSelectionStore, (store) => store.serviceAssignmentDetails);
  const [first] = jobs;
  // With three jobs this reads '3 selected'. It is empty without a selection, which clears the
  // status line while the bar disappears.
  const count = first ? text('Label_CountSelected', '{0} selected', jobs.length) : '';
  return (
    <>
      {/* Stands also while nothing is selected: screen readers hear only changes of what was there. */}
      <p role="status" className="audible">
        {count}
      </p>
      {first && (
        <Sheet title={count}>
          {jobs.length > 1 ? <BatchButtons {...batches} /> : <ContactButtons job={first} />}
          <button
            type="button"
            id="multiple-selection-cancel"
            onClick={MultipleSelectionActionCreator.clearSelection}
          >
            <Icon source="#icon-close" />
            {text('Label_Cancel', 'CANCEL')}
          </button>
        </Sheet>
      )}
    </>
  );
}

/** The bar under the calendar: call and map for the job that was selected last. */
export function CalendarCardBottomsheetV2() {
  // An empty selection gives undefined here, and then nothing is drawn.
  const job = useStore(MultipleSelectionStore, (store) => store.serviceAssignmentDetails.at(-1));
  return (
    job && (
      <Sheet>
        <ContactButtons job={job} />
      </Sheet>
    )
  );
}
