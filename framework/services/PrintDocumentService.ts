import { WebApiModes } from '../common/constants';
import { queueWrite } from './executor/queueWrite';

export type PrintableDocument =
  'WorkOrder' | 'OrderConfirmation' | 'Quotation' | 'InvoiceProposal' | 'Invoice' | 'ErrorReport';

export const PrintDocumentService = {
  /** Has the server print a document, or mail it to that address. Gives the id of the queued event. */
  printDocument: (
    assignmentId: string,
    document: PrintableDocument,
    { contact, email, usePrint = false }: { contact?: string; email?: string; usePrint?: boolean } = {},
  ): Promise<string> =>
    queueWrite(['Print', document], undefined, {
      isOnce: true,
      about: { kind: `Print${document}`, assignmentId },
      queueId: assignmentId,
      mode: WebApiModes.UPDATE_WITHOUT_CACHE,
      query: {
        ServiceAssignmentID: assignmentId,
        ...(document === 'ErrorReport' && { UsePrint: usePrint }),
        ...(contact && { Contact: contact }),
        ...(email && { Email: email }),
      },
    }),
};
