/*
 * Turns the notices about changed inspections into one warning at a time. A cancelled inspection
 * is picked first; new versions are listed together once no cancelled one is left, if their
 * feature is on. Confirming hands back just the notices that were on screen, so the owner has to
 * take those out of its list before another warning can show.
 */
import { IsFeatureEnabled } from '../../../../common/facts/features';
import { MessageDialog } from '../../../kit/dialogs/Dialog';
import { text } from '../../../kit/text';
import type { InspectionNotice } from './inspectionNotices';

export interface InspectionNoticeDialogProps {
  notices: readonly InspectionNotice[];
  onConfirm: (confirmed: readonly InspectionNotice[]) => void;
}

const cancelledLines = ({ elementNumber, inspectionIdentity }: InspectionNotice): string[] => [
  text(
    'MessageBox_CancelledInspectionElement',
    'Inspection Operation Element with Element number {0} and Inspection ID {1} has been deleted. All pending inspection report transactions will be cancelled. Please contact back office for further instruction.',
    elementNumber,
    inspectionIdentity,
  ),
];
const newVersionLines = (notices: readonly InspectionNotice[]): string[] => [
  text(
    'MessageBox_NewVersionInspectionElementTop',
    'New inspection with the following element number overwrites existing inspection tasks.',
  ),
  ...notices.map(
    ({ elementNumber, inspectionIdentity }) =>
      ` ${text('Label_ElementNumberBullet', ' - Element Number: ')}${elementNumber} (${inspectionIdentity})`,
  ),
  text(
    'MessageBox_NewVersionOpElement5BottomText',
    'Related transactions will be cancelled upon confirmation.',
  ),
];

/** Tells of each cancelled inspection in turn, then of all new versions at once. It goes only by being confirmed. */
export function InspectionNoticeDialog({ notices, onConfirm }: InspectionNoticeDialogProps) {
  const cancelled = notices.find(({ kind }) => kind === 'CANCELLED');
  // These count only when nothing is cancelled, so by then each notice is a new version. With the
  // feature off they are passed over without a dialog.
  const newVersions = IsFeatureEnabled('HandleCreateEventsWithExistingEntities') ? notices : [];
  const told = cancelled ? [cancelled] : newVersions;
  if (!told.length) return null;
  // The key changes with the cancelled element, so React mounts a fresh dialog for the next one
  // instead of reusing the one just confirmed.
  return (
    <MessageDialog
      key={cancelled?.elementId}
      type="warn"
      title={text('Label_Warning')}
      buttons={[{ text: text('Button_Confirm', 'Confirm'), isPrimary: true, click: () => onConfirm(told) }]}
    >
      {(cancelled ? cancelledLines(cancelled) : newVersionLines(told)).map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line is known by its place
        <p key={index}>{line}</p>
      ))}
    </MessageDialog>
  );
}
