import { RowLinks } from 'tavrin-common/common/constants';
import { LastAssignmentStore } from 'tavrin-common/stores/LastAssignmentStore';
import { text } from 'tavrin-common/ui/kit/text';
import type { OpenRecord } from '../OpenRecord';

/** Says above a further operation that was begun in the agenda whose order it holds, until another one is chosen. */
export function proposedOrderText({ route, current }: OpenRecord): string {
  const { ServiceAssignment: last } = LastAssignmentStore.getProposal();
  const isProposed =
    route.rowLink === RowLinks.createAssignment &&
    last?.ServiceOrderHeadID &&
    last.ServiceOrderHeadID === current.ServiceAssignment?.ServiceOrderHeadID;
  return isProposed
    ? text(
        'Label_ProposedOrder',
        'This adds to the order of the job that you opened last: {0}. You can choose another order.',
        last.Description ?? '',
      )
    : '';
}
