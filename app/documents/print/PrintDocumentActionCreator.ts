import { announce, type Outcome } from 'tavrin-common/actions/announce';
import { type PrintableDocument, PrintDocumentService } from 'tavrin-common/services/PrintDocumentService';
import { Dispatcher } from '../../base/dispatch/Dispatcher';

declare module '../../base/dispatch/AppActionData' {
  interface AppActionData {
    /** `data` is the id of the queued event. */
    PRINT_DOCUMENT_DONE: { printDocumentType: PrintableDocument; data: string };
    PRINT_DOCUMENT_FAILED: { error: Error };
  }
}

export const PrintDocumentActionCreator = {
  /** Asks the server to print or mail a document. It has succeeded once the request is in the assignment's queue. */
  printDocument: (
    assignmentId: string,
    printDocumentType: PrintableDocument,
    contact?: string,
    email?: string,
    usePrint?: boolean,
  ): Promise<Outcome<string>> =>
    announce(
      'PrintDocumentActionCreator - printDocument',
      () => PrintDocumentService.printDocument(assignmentId, printDocumentType, { contact, email, usePrint }),
      (data) => Dispatcher.dispatch('PRINT_DOCUMENT_DONE', { printDocumentType, data }),
      (error) => Dispatcher.dispatch('PRINT_DOCUMENT_FAILED', { error }),
    ),
};
