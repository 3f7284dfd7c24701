import { Constants, HuxTableIDs } from '../../../common/constants';

/** How the check box of a row stands while several rows are picked. */
export interface SelectionState {
  readonly selected: boolean;
  readonly disabled: boolean;
}
export interface RowFacts {
  readonly mainTableId: string;
  /** What the user may do with the row, as bits; undefined while that is not known. */
  readonly rights: number | undefined;
  readonly isPicked: boolean;
  /** Accounts are picked for a download. Undefined: rows are picked to be deleted. */
  readonly isDownloaded?: boolean;
}

/** A row can be picked if it may be deleted, a contact only if it may be written too; an account until it is downloaded. */
export function selectionStateOf({
  mainTableId,
  rights = 0,
  isPicked,
  isDownloaded,
}: RowFacts): SelectionState {
  const table = mainTableId.toUpperCase();
  if (table === HuxTableIDs.KEY_MAINTABLE_ACCOUNT && isDownloaded !== undefined)
    return { selected: isDownloaded || isPicked, disabled: isDownloaded };
  const needed =
    Constants.SECURITY_CODE_DELETE |
    (table === HuxTableIDs.KEY_MAINTABLE_CONTACT ? Constants.SECURITY_CODE_WRITE : 0);
  return { selected: isPicked, disabled: (rights & needed) !== needed };
}
