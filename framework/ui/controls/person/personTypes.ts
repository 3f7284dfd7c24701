import { SalesPersonResponsibleActionCreator as Actions } from '../../../actions/SalesPersonResponsibleActionCreator';
import { SalesPersonResponsibleType } from '../../../common/constants';
import type { LinkedProps } from '../controlTypes';

/** What all parts of the picker of a user take. */
export interface PersonProps extends LinkedProps {
  controlName?: string;
  /** RESPONSIBLE unless given. */
  controlType?: SalesPersonResponsibleType;
}

const READS = {
  [SalesPersonResponsibleType.SALESPERSON]: {
    firstPage: Actions.fetchSalesPerson,
    nextPage: Actions.fetchSalesPersonNextPage,
    fullName: Actions.fetchSalespersonFullName,
  },
  [SalesPersonResponsibleType.RESPONSIBLE]: {
    firstPage: Actions.fetchResponsible,
    nextPage: Actions.fetchResponsibleNextPage,
    fullName: Actions.fetchResponsibleFullName,
  },
};

/** The reads of one kind of picker. */
export const readsOf = (kind: SalesPersonResponsibleType = SalesPersonResponsibleType.RESPONSIBLE) =>
  READS[kind];
