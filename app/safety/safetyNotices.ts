import { isNoticeAnswered } from 'tavrin-common/api/cancel/newVersions';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { getString } from 'tavrin-common/common/facts/texts';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { SafetyCheckStore, type TasksByElement } from 'tavrin-common/stores/SafetyCheckStore';

/** Inspection elements that the back office has cancelled, or replaced by a new version. */
export interface SafetyNotice {
  readonly kind: 'cancelled' | 'newVersion';
  readonly elements: TasksByElement;
}

/** Gives the new versions that the technician has not confirmed yet. */
async function untoldVersions(): Promise<TasksByElement> {
  if (!IsFeatureEnabled('HandleCreateEventsWithExistingEntities')) return {};
  const elements = Object.entries(SafetyCheckStore.getNewVersionSafetyCheckList());
  const areAnswered = await Promise.all(
    elements.map(([id]) => isNoticeAnswered('ServiceAssignmentElement', id)),
  );
  return Object.fromEntries(elements.filter((_, index) => !areAnswered[index]));
}

/** Gives the notices of the loaded check, in the order in which they are answered. */
export async function dueNotices(): Promise<SafetyNotice[]> {
  const notices: SafetyNotice[] = [
    { kind: 'newVersion', elements: await untoldVersions() },
    { kind: 'cancelled', elements: SafetyCheckStore.getCancelledSafetyCheckList() },
  ];
  return notices.filter(({ elements }) => Object.keys(elements).length);
}

const WORDING = {
  cancelled: {
    top: [
      'MessageBox_CancelledInspectionElementListTop',
      'The following inspection operation element has been deleted:',
    ],
    lineOf: ({ ElementNumber, InspectionIdentity, Description }: EntityRecord) =>
      ` - ${[ElementNumber, InspectionIdentity, Description].filter((part) => !StringUtils.isEmpty(part)).join(' | ')}`,
    bottom: [
      'MessageBox_CancelledInspectionElementListBottom',
      'All inspection task records and pending inspection transactions will be deleted upon confirmation.',
    ],
  },
  newVersion: {
    top: [
      'MessageBox_NewVersionSafetyCheckTop',
      'New safety check with the following element number overwrites existing safety inspection tasks.',
    ],
    lineOf: ({ ElementNumber }: EntityRecord) =>
      ` ${getString('Label_ElementNumberBullet', ' - Element Number: ')}${ElementNumber ?? ''}`,
    bottom: [
      'MessageBox_NewVersionOpElement5BottomText',
      'Related transactions will be cancelled upon confirmation.',
    ],
  },
} as const;

/** Gives what has happened, a line for each element, and what confirming does. */
export function noticeTexts({
  kind,
  elements,
}: SafetyNotice): [top: string, elements: string, bottom: string] {
  const { top, lineOf, bottom } = WORDING[kind];
  const lines = Object.values(elements).map(([task]) => lineOf(task?.ServiceAssignmentElement ?? {}));
  return [getString(top[0], top[1]), lines.join('\n'), getString(bottom[0], bottom[1])];
}
