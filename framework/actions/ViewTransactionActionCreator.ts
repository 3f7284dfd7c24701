import * as reads from './transactions/transactionReads';
import * as repairs from './transactions/transactionRepairs';
import * as uploads from './transactions/transactionUploads';

/** Shows what became of the technician's changes, mends those that failed, and sends those that wait. */
export const ViewTransactionActionCreator = { ...reads, ...repairs, ...uploads };
