// All kinds of pending records.

import { assignmentOf } from '../../../common/cache/jobOf';
import { queueAndMark } from '../../../common/cache/queueAndMark';
import { KabroService } from '../../../services/KabroService';
import { ServiceAssignmentService } from '../../../services/ServiceAssignmentService';
import { AsBuiltRemoveInstallAPI } from '../../AsBuiltRemoveInstallAPI';
import { EntityAPI } from '../../EntityAPI';
import { anyRecord } from './anyRecord';
import { jobRecord } from './jobRecord';
import type { Change, Correction, Kind, Kinds, RequestKind } from './Kind';
import { readings } from './readings';
import { receipts } from './receipts';
import { reportedWork } from './reportedWork';

/**
 * Shared by `send` and `create`, so an opportunity that waited is created by the same request as
 * one sent at once.
 */
const createOpportunity = (change: Parameters<NonNullable<Kind['create']>>[0]): Promise<void> =>
  EntityAPI.saveEntityMainOnly(change, { isSave: true, isResponsible: true });
const signature: Kind = { send: KabroService.saveSignature };
const signedDocument: Kind = { send: ServiceAssignmentService.saveServiceAssignmentDocument };

/**
 * The keys are entity names. The groups are spread into one object, so a name given twice would
 * keep only its later entry. correctionOf searches in this order and takes the first kind that has
 * the request.
 */
const KINDS: Kinds = {
  ServiceAssignment: jobRecord,
  ...reportedWork,
  ...readings,
  ...receipts,
  Opportunity: {
    // Anything but "YES" leads to a creation, also when it is not known whether the server has the
    // record.
    send: (change) => (change.serverHasIt === 'YES' ? anyRecord.send(change) : createOpportunity(change)),
    create: createOpportunity,
  },
  AsBuiltRemoveInstall: {
    send: AsBuiltRemoveInstallAPI.saveAsBuiltRemoveInstall,
    create: AsBuiltRemoveInstallAPI.saveAsBuiltRemoveInstall,
  },
  ServiceAssignment_Close: {
    // Only the assignment's id goes into the request; the fields of the record are not passed on.
    send: (change) =>
      queueAndMark(change, (record, write) =>
        ServiceAssignmentService.completeAssignment(assignmentOf(record), false, write),
      ),
  },
  CustomerSignature: signature,
  TechnicianSignature: signature,
  CustomerServiceAssignmentDocument: signedDocument,
  TechnicianServiceAssignmentDocument: signedDocument,
};
/**
 * Brings a single kind, a list and an unknown name to one list, empty for the last, and kindOf
 * then falls back to anyRecord. A kind without `isOn` counts as on. The question is asked at each
 * call, so a kind that is switched off drops out of sending and correcting alike.
 */
const named = (name: string): readonly Kind[] =>
  [KINDS[name] ?? []].flat().filter(({ isOn }) => isOn?.() ?? true);

/** Finds what kind of record that is. */
export const kindOf = (change: Change): Kind & typeof anyRecord => ({
  ...anyRecord,
  ...named(change.entityName).find(({ fits }) => fits?.(change) ?? true),
});

/** Finds what corrects a refused request of that kind. */
export const correctionOf = (request: RequestKind): Correction | undefined =>
  Object.keys(KINDS)
    .flatMap(named)
    .find(({ corrections }) => corrections?.[request])?.corrections?.[request];
