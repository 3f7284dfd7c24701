import { onJob, type Switches } from 'tavrin-common/api/testing/onJob';
import type { ServiceAssignmentDetail } from '../../selection/Batch';
import type { GivenSignature } from '../signatureRecords';

export const ORDER = { workOrderNo: '4711', workOrderOperationNo: '10' };
export const DOCS = { workOrder: { workOrderNumber: '4711', operationNumber: '10', status: '20' } } as const;

export const signatureOf = (signer: string, kind: GivenSignature['kind'] = 'customer'): GivenSignature => ({
  kind,
  signer,
  comment: 'All well',
  image: 'UE5H',
});

/** A selected assignment whose work is completed and not signed. */
export const selected = (fields: Partial<ServiceAssignmentDetail>): ServiceAssignmentDetail =>
  ({
    Status: '189',
    OrderNumber: '4711',
    AssignmentNumber: '10',
    AccountID: 'A',
    ...fields,
  }) as ServiceAssignmentDetail;

/** The modules of the app that is running now. */
export const modules = async () => {
  const { signaturesOf } = await import('../jobSignatures');
  return {
    signaturesOf,
    /** The signatures that are on their way. */
    waitingSignatures: async (assignmentId: string) =>
      (await signaturesOf(assignmentId)).filter(({ standing }) => standing === 'waiting'),
    ...(await import('../KabroActionCreators')),
    ...(await import('../batch/SignatureUploadAPI')),
    ...(await import('tavrin-common/api/uploadPendingChanges')),
  };
};

/** The demo technician on a job, with a document server, and the template that a sign-in keeps. */
export async function withDocuments(switches?: Switches) {
  const work = await onJob(2, switches);
  const { SettingsService } = await import('tavrin-common/services/SettingsService');
  const { EntityService } = await import('tavrin-common/services/EntityService');
  await SettingsService.setGuvUrl('https://server.test/kabro');
  await EntityService.create('ServiceAssignmentDocument');
  const uploads = () => work.requests.filter(({ line }) => line.startsWith('POST /kabro/api/items?'));
  return {
    ...work,
    ...(await modules()),
    assignment: { ...ORDER, serviceAssignmentID: work.id },
    /** The attributes of every upload that was posted. */
    posted: (): Promise<Record<string, unknown>[]> =>
      Promise.all(
        uploads().map(async ({ copy }) => {
          const { attr } = (await copy.clone().json()).item.attrs as {
            attr: { name: string; value: unknown }[];
          };
          return Object.fromEntries(attr.map(({ name, value }) => [name, value]));
        }),
      ),
    signedOnServer: () => work.server.store.table('ServiceAssignmentDocument').all(),
  };
}
