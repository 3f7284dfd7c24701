/** Columns of the other application that need controls of their own. */
const PRODUCT_COLUMNS: readonly string[] = ['OpportunityProduct.ProductID', 'ActivityProduct.ProductID'];
const QUOTE_HEADER_COLUMNS: readonly string[] = ['QuoteHeader.AccountID', 'QuoteHeader.AgreementHeaderID'];
const SALES_STATISTICS_COLUMNS: readonly string[] = [
  'SalesStatistics.AccountID',
  'SalesStatistics.ProductGroupID',
  'SalesStatistics.CRMUserID',
  'SalesStatistics.FacilityID',
  'SalesStatistics.SalesOrderTypeID',
];

/**
 * Each check compares the whole name, table and column, and minds the case:
 * 'QuoteHeader.AccountID' passes `isMCOQuoteHeaderField`, but 'AccountID' alone does not. No name
 * stands in two of the lists, so at most one check holds for a column.
 */
export const ControlUtils = {
  hasProduct: (columnName: string): boolean => PRODUCT_COLUMNS.includes(columnName),
  isMCOQuoteHeaderField: (columnName: string): boolean => QUOTE_HEADER_COLUMNS.includes(columnName),
  isSalesStatisticsField: (columnName: string): boolean => SALES_STATISTICS_COLUMNS.includes(columnName),
};
