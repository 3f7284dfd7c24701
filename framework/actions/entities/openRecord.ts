import { LatestReads } from '../LatestReads';

/** The reads of records and templates for the form. There is one form, and it is to show what was asked for last. */
export const openRecord = new LatestReads();
