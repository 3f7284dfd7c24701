/*
 * Works out which documents can be printed for an assignment. It starts from a set with everything
 * off and switches on what the status, the reference order number and the service report allow.
 */
import { ServiceReportStatus } from '../constants';

const BEFORE_COMPLETION = ['showQuotation', 'showOrderConfirmation'] as const;
const AFTER_COMPLETION = ['showQuotation', 'showInvoiceProposal', 'showOrderConfirmation'] as const;
const NONE = {
  showWorkOrder: false,
  showOrderConfirmation: false,
  showQuotation: false,
  showInvoiceProposal: false,
  showInvoice: false,
  showErrorReport: false,
};
export type PrintableDocuments = typeof NONE;

/** What needs a reference order number, by status name in lower case. */
const OF_ORDER: Readonly<Record<string, readonly (keyof PrintableDocuments)[]>> = {
  assigned: BEFORE_COMPLETION,
  travelstarted: BEFORE_COMPLETION,
  travelstopped: BEFORE_COMPLETION,
  arrivedonsite: BEFORE_COMPLETION,
  workstarted: BEFORE_COMPLETION,
  workstopped: BEFORE_COMPLETION,
  workcompleted: AFTER_COMPLETION,
  travelbackstarted: AFTER_COMPLETION,
  travelbackstopped: AFTER_COMPLETION,
  arrivedondepot: AFTER_COMPLETION,
  workapprovedbycustomer: AFTER_COMPLETION,
};

export function checkPrintableDocuments(
  statusName: string | null | undefined,
  hasReferenceOrderNumber: boolean,
  serviceReportStatus: number | string | null | undefined,
): PrintableDocuments {
  const name = statusName?.toLowerCase();
  // A copy is returned, so that a caller who changes the result doesn't alter the shared defaults.
  if (!name) return { ...NONE };
  const ofOrder = OF_ORDER[name] ?? [];
  // The work order test compares the list by identity, so statuses must share the constant itself;
  // an equal copy would hide the work order. For "WorkCompleted" with a reference number, the work
  // order, quotation, invoice proposal and order confirmation are on. Without the number, only the
  // work order remains of these.
  return {
    ...NONE,
    showWorkOrder: ofOrder === BEFORE_COMPLETION || name === 'workcompleted',
    showErrorReport: Number(serviceReportStatus) >= ServiceReportStatus.Preliminary,
    ...(hasReferenceOrderNumber && Object.fromEntries(ofOrder.map((document) => [document, true]))),
  };
}
