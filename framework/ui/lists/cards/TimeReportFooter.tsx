import './TimeReportFooter.css';
import { ServiceAssignmentReportedTimeAPI } from '../../../api/ServiceAssignmentReportedTimeAPI';
import type { FilterLayoutResponse, FilterRow } from '../../../common/records/lists';
import { text } from '../../kit/text';
import { timeReportTotals } from './timeReportTotals';

export interface TimeReportFooterProps {
  layout: FilterLayoutResponse;
  rows: readonly FilterRow[];
}

/** The total labour and travel time under a list of time reports; nothing while both are zero. */
export function TimeReportFooter({ layout, rows }: TimeReportFooterProps) {
  const [labour, travel] = timeReportTotals(layout, rows);
  if (!labour && !travel) return null;
  const { getTotalTimeDisplay } = ServiceAssignmentReportedTimeAPI;
  return (
    <div className="time-report-footer-summary">
      <p>
        {text('Label_TotalLaborTime')} <b>{getTotalTimeDisplay(labour)}</b>
      </p>
      <p>
        {text('Label_TotalTravelTime')} <b>{getTotalTimeDisplay(travel)}</b>
      </p>
    </div>
  );
}
