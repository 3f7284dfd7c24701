/** Groups of the base data's table of codes. */
export const AppCodeGroupIDs = {
  EMPTY_CODE_GROUP_ID: '00000000-0000-0000-0000-000000000000',
  kCountryCODE: 'DB3B6424-6F8B-11D5-AC24-0006294308D9',
  /** Why a time report was refused. */
  kRejectionReasonCODE: '4CF8F790-1313-438C-BA6D-AACBB1B66FD3',
  /** Why work is deferred, refused or handed back. */
  kTransactionReasonCODE: '22E57256-7599-4AF5-BD2C-1AC1B46EC044',
  kUnitCODE: 'DB3B6684-6F8B-11D5-AC24-0006294308D9',
} as const;
