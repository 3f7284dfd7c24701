import { base64 } from 'tavrin-common/core/codec/base64';
import type { Resources } from '../Demo';
import { parameter, recordOf, requiredParameter } from '../http/input';
import { Refusal } from '../http/Refusal';
import type { StoredRecord } from '../store/Table';
import { storing } from '../writes/storing';

const papers: ReadonlySet<string> = new Set([
  'WorkOrder',
  'OrderConfirmation',
  'Quotation',
  'InvoiceProposal',
  'Invoice',
  'ErrorReport',
]);

/** Adds a line below the notes for each person who has signed. */
function withSignatures(notes: string, signatures: readonly StoredRecord[]): string {
  const lines = signatures.map(({ Description, SignedBy }) =>
    [Description, SignedBy].filter(Boolean).join(': '),
  );
  return base64.encode([base64.decode(notes), ...lines].join('\n'));
}

/** Printing, signatures, and the notes that name them. */
export const paper: Resources = (server, demo) => {
  const { store, transactions, newId } = demo;

  /** Nothing is printed: the job is kept for whoever wants to see it. */
  server.post('/Print/:paper', (c) => {
    const Document = c.req.param('paper');
    if (!papers.has(Document)) throw new Refusal(404, `${Document} cannot be printed`);
    const job = {
      PrimaryKey: newId(),
      Document,
      ServiceAssignmentID: requiredParameter(c, 'ServiceAssignmentID'),
      Contact: parameter(c, 'Contact'),
      Email: parameter(c, 'Email'),
    };
    return transactions.accept(c, () => void store.table('PrintJob').save(job));
  });

  /** The signature's picture is removed from the document server by a request of its own. */
  server.delete('/GUV/Remove', (c) => {
    const GUVIdentifier = requiredParameter(c, 'GUVID');
    const documents = store.table('ServiceAssignmentDocument');
    return transactions.accept(c, () => {
      for (const { PrimaryKey } of documents.where({ GUVIdentifier })) documents.remove(PrimaryKey);
    });
  });

  server.post('/ServiceRepairNotebook/Save', async (c) => {
    const table = store.table('ServiceRepairNotebook');
    const sent = await recordOf(c);
    const { TextData, ServiceAssignmentID } = sent;
    const signatures = store.table('ServiceAssignmentDocument').where({ ServiceAssignmentID });
    const isSigned = parameter(c, 'AppendSignOff') === 'true' && typeof TextData === 'string';
    const record = isSigned ? { ...sent, TextData: withSignatures(TextData, signatures) } : sent;
    return storing(c, demo, [{ table, record }]);
  });
};
