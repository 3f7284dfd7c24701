// What the back office has done to an assignment since it was dispatched: cancelled it, or replaced it by a new version.
import type { Outcome } from 'tavrin-common/actions/announce';
import { CancelEntityActionCreator as Cancel } from 'tavrin-common/actions/CancelEntityActionCreator';
import { unsentChangesOf } from 'tavrin-common/api/cancel/discardChanges';
import { isLostWith } from 'tavrin-common/api/cancel/isLostWith';
import { isNoticeAnswered } from 'tavrin-common/api/cancel/newVersions';
import { OperationStatus, StatusType } from 'tavrin-common/common/constants';
import { changedIn } from 'tavrin-common/common/entities/news';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityMap, EntityRecord, EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { text } from 'tavrin-common/ui/kit/text';
import { lineOfJob } from './lineOfJob';
import { statusesNotSent, toEnterAgain } from './lostChanges';
import { newPlan } from './newPlan';

/**
 * A notice found due by findNotice, with its text already put together. To confirm it,
 * confirmNotice uses only kind, of and the two keys, so the records need not be read again.
 */
export interface Notice {
  readonly kind: 'cancelled' | 'newVersion';
  readonly of: 'assignment' | 'element';
  /** The key of that assignment or element. */
  readonly id: string;
  /**
   * The assignment that the notice concerns, or the one that its element belongs to. It equals id
   * when of is 'assignment', and the unsent changes are looked up by it in both cases.
   */
  readonly assignmentId: string;
  /**
   * Paragraphs with an empty line between them: the rule's own sentence, then for a new version
   * the lines about the plan, then what is lost.
   */
  readonly text: string;
}

/** The records that the notices read, each empty where it is missing. */
type Work = Readonly<Record<'assignment' | 'element' | 'order', EntityRecord>>;
/**
 * One cell of RULES. isDue and textOf only read the records; giveUp runs after the technician has
 * confirmed.
 */
interface NoticeRule {
  isDue(work: Work): boolean;
  textOf(work: Work): string;
  giveUp(notice: Notice): Promise<Outcome<unknown>>;
}

/**
 * With the feature off no new version is due, whatever the record says.
 */
const isNewVersion = ({ NewVersion }: EntityRecord): boolean =>
  IsFeatureEnabled('HandleCreateEventsWithExistingEntities') && ParseUtils.parseInt(NewVersion) === 1;
/**
 * Fills {0}, {1} and {2} in this order, so the order is part of the contract with the translated
 * texts. A missing value becomes an empty string.
 */
const naming = ({ assignment, order }: Work): unknown[] =>
  [assignment.ServiceAssignmentNumber, assignment.Description, order.OrderNumber].map((value) => value ?? '');

/**
 * Looked up by kind and then by of. The two Record types make the compiler ask for a rule for each
 * of the four pairs, so a new kind cannot be added without its rules.
 */
const RULES: Readonly<Record<Notice['kind'], Readonly<Record<Notice['of'], NoticeRule>>>> = {
  cancelled: {
    assignment: {
      isDue: ({ assignment }) =>
        ParseUtils.parseInt(assignment.Status) === OperationStatus.CancelledNotification,
      textOf: (work) =>
        text(
          'MessageBox_RescindedWorkOrderOperation',
          'Operation {0} - {1} for work order {2} has been rescinded.',
          ...naming(work),
        ),
      giveUp: ({ id }) => Cancel.cancelServiceAssignment(id),
    },
    element: {
      // The element's status is read against StatusType, the assignment's against OperationStatus.
      // The constants share a name but come from different sets, so one must not be put in place
      // of the other.
      isDue: ({ element }) => ParseUtils.parseInt(element.Status) === StatusType.CancelledNotification,
      textOf: ({ assignment, order }) =>
        [
          text(
            'MessageBox_CancelledWorkOrderOperation',
            'You have been deallocated from this work order operation.',
          ),
          lineOfJob(order.OrderNumber, assignment.ServiceAssignmentNumber, assignment.Description),
        ].join('\n\n'),
      giveUp: ({ id, assignmentId }) => Cancel.cancelServiceAssignmentElement(id, null, assignmentId),
    },
  },
  newVersion: {
    assignment: {
      isDue: ({ assignment }) => isNewVersion(assignment),
      textOf: (work) =>
        text(
          'MessageBox_NewVersionServiceAssignment',
          'A new operation {0} - {1} for work order {2} overwrites existing assignment.',
          ...naming(work),
        ),
      giveUp: ({ id }) => Cancel.revertNewVersionServiceAssignment(id),
    },
    element: {
      isDue: ({ element }) => isNewVersion(element),
      // The element number takes {0} here, which moves the values of naming on to {1}, {2} and
      // {3}.
      textOf: (work) =>
        text(
          'MessageBox_NewVersionOperationElement12',
          'New allocation with element number {0} overwrites the existing op element.',
          work.element.ElementNumber ?? '',
          ...naming(work),
        ),
      giveUp: ({ id, assignmentId }) =>
        Cancel.revertNewVersionServiceAssignmentElement(id, null, assignmentId),
    },
  },
};

/**
 * The table names under which isNoticeAnswered is asked about a notice.
 */
const TABLE = { assignment: 'ServiceAssignment', element: 'ServiceAssignmentElement' } as const;

type Unsent = readonly EntityUploadRecord[];

/** Says what is new in the plan, unless the technician's own wish, which was not sent, still lies over that. */
function planOf({ ServiceAssignment = {}, ServiceOrderHeadAddress }: EntityMap, unsent: Unsent): string[] {
  const { AssignmentPlannedStartDATE: start, AssignmentPlannedFinishDATE: finish } = ServiceAssignment;
  // One unsent change with either date is enough: a wish for another finish alone also holds back
  // the lines on start and address.
  const isOwnWish = unsent.some((change) => {
    const wish = changedIn(change).ServiceAssignment;
    return wish?.AssignmentPlannedStartDATE || wish?.AssignmentPlannedFinishDATE;
  });
  if (isOwnWish) return [];
  return newPlan(String(ServiceAssignment.PrimaryKey), {
    start,
    finish,
    address: ServiceOrderHeadAddress?.Address,
  });
}

/** Says what of the technician's is lost once he confirms; nothing to somebody who has entered nothing. */
function lossBy({ kind, of, id }: Omit<Notice, 'text'>, unsent: Unsent): string[] {
  const hasNewVersion = kind === 'newVersion';
  // The element's key is passed on only for a notice about an element; for a whole assignment it
  // stays undefined.
  const old = { elementId: of === 'element' ? id : undefined, hasNewVersion };
  const lost = unsent.filter((change) => isLostWith(change, old));
  // An empty list gives no lines here either, because some() is false and every() is true for it.
  if (hasNewVersion) return toEnterAgain(lost);
  // One sentence, however many changes are lost.
  return lost.length ? [statusesNotSent()] : [];
}

/** Gives the first notice that is due for an assignment's records: a cancellation before a new version. */
export async function findNotice(entities: EntityMap): Promise<Notice | undefined> {
  // An undefined record becomes an empty one, so that the rules can read its fields without a
  // check.
  const {
    ServiceAssignment: assignment = {},
    ServiceAssignmentElement: element = {},
    ServiceOrderHead: order = {},
  } = entities;
  const work = { assignment, element, order };
  // The nesting sets the precedence: both cancellations come before both new versions, and within
  // a kind the assignment comes before its element. If the assignment has a new version and its
  // element is cancelled, the element's cancellation is given.
  for (const kind of ['cancelled', 'newVersion'] as const)
    for (const of of ['assignment', 'element'] as const) {
      const [id, assignmentId] = [String(work[of].PrimaryKey), String(assignment.PrimaryKey)];
      if (!RULES[kind][of].isDue(work)) continue;
      // Only a new version is checked for an earlier answer. An answered one is passed over and
      // the search goes on, so the element's new version can still follow the assignment's. A
      // cancellation is given for as long as its status stands.
      if (kind === 'newVersion' && (await isNoticeAnswered(TABLE[of], id))) continue;
      const due = { kind, of, id, assignmentId };
      // Read only once a notice is sure to be given; lossBy then picks out the changes that end
      // with it.
      const unsent = await unsentChangesOf(assignmentId);
      const plan = kind === 'newVersion' ? planOf(entities, unsent) : [];
      return { ...due, text: [RULES[kind][of].textOf(work), ...plan, ...lossBy(due, unsent)].join('\n\n') };
    }
  return undefined;
}

/** Deletes the unsent changes that the notice names, and tells the server. The technician has confirmed it. */
export const confirmNotice = (notice: Notice): Promise<Outcome<unknown>> =>
  RULES[notice.kind][notice.of].giveUp(notice);
