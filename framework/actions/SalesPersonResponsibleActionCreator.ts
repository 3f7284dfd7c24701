/*
 * Makes the read actions of two user pickers from one set of functions. The kind and the page form
 * the names of the dispatched actions, so a new entry in PICKERS needs actions with matching
 * names. List reads go through the shared LatestReads and count their pages from
 * SalesPersonResponsibleStore, while name lookups are announced on their own.
 */
import { SalesPersonResponsibleAPI as API } from '../api/SalesPersonResponsibleAPI';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { SalesPersonResponsibleStore } from '../stores/SalesPersonResponsibleStore';
import { announce } from './announce';
import { LatestReads } from './LatestReads';

const PICKERS = {
  SALESPERSON: {
    label: 'Salesperson',
    readPage: API.fetchSalesPerson,
    readName: API.fetchSalespersonFullName,
  },
  RESPONSIBLE: {
    label: 'Responsible',
    readPage: API.fetchResponsible,
    readName: API.fetchResponsibleFullName,
  },
} as const;
type Kind = keyof typeof PICKERS;

/** Both pickers share one list. */
const reads = new LatestReads();
const nextPageNumber = (): number => SalesPersonResponsibleStore.getPageNumber() + 1;

/**
 * The page number is fixed at the call and compared again when the rows arrive. With the store at
 * page 2, two calls both ask for page 3; if the store has moved to 3 before the second answer,
 * nextPageNumber() gives 4 and those rows are dropped.
 */
const fetchPage = (kind: Kind, page: '' | 'NEXT_PAGE_') => (searchText?: string, pageSize?: number) => {
  const { label, readPage } = PICKERS[kind];
  const pageNumber = page ? nextPageNumber() : 1;
  return reads.announce({
    what: `SalesPersonResponsibleActionCreator - Failed to fetch ${page && 'next page of '}${label.toLowerCase()} list:`,
    continues: Boolean(page),
    work: () => readPage(searchText, pageNumber, pageSize),
    done(rows) {
      // A page that was asked for twice is appended once.
      if (!page || pageNumber === nextPageNumber()) dispatch(`FETCH_${kind}_${page}LIST_SUCCESS`, rows);
    },
    failed: () => dispatch(`FETCH_${kind}_${page}LIST_FAILED`),
  });
};

/**
 * `controlName` is handed on unchanged with the result, and a user that is not found becomes an
 * empty list.
 */
const fetchFullName = (kind: Kind) => (controlName: string, identifier: string) =>
  announce(
    `SalesPersonResponsibleActionCreator - Failed to fetch CRM User Info (${PICKERS[kind].label}):`,
    () => PICKERS[kind].readName(identifier),
    (user) => dispatch(`FETCH_${kind}_FULL_NAME_SUCCESS`, { controlName, result: user ?? [] }),
    () => dispatch(`FETCH_${kind}_FULL_NAME_FAILED`),
  );

/** Pages through the users who can be picked, and finds the name behind a stored identifier. */
export const SalesPersonResponsibleActionCreator = {
  fetchSalesPerson: fetchPage('SALESPERSON', ''),
  fetchSalesPersonNextPage: fetchPage('SALESPERSON', 'NEXT_PAGE_'),
  fetchSalespersonFullName: fetchFullName('SALESPERSON'),
  fetchResponsible: fetchPage('RESPONSIBLE', ''),
  fetchResponsibleNextPage: fetchPage('RESPONSIBLE', 'NEXT_PAGE_'),
  fetchResponsibleFullName: fetchFullName('RESPONSIBLE'),
};
