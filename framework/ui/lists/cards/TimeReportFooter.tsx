import './TimeReportFooter.css';
import { lengthOfTime } from '../../../common/dates/lengthOfTime';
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
  return (
    <div className="time-report-footer-summary">
      <p>
        {text('Label_TotalLaborTime')} <b>{lengthOfTime(labour)}</b>
      </p>
      <p>
        {text('Label_TotalTravelTime')} <b>{lengthOfTime(travel)}</b>
      </p>
    </div>
  );
}
