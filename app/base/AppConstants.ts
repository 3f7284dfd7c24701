import { keySet } from 'tavrin-common/common/constants/keySet';

export const AppConstants = {
  /** "Assigned": the status of work that the technician has received. Compared and sent as a number. */
  initialStatusCode: '140',
} as const;

/** How much each variant of the as-built tree shows. */
export const AsBuiltFilterTypes = keySet('default', 'positionSelect', 'meterSelect', 'selectAll');

/** What a refused batch would have done to the selected assignments. */
export const MultipleSelectionEnums = keySet(
  'CUSTOMER_SIGNATURE',
  'TECHNICIAN_SIGNATURE',
  'SERVICE_REPORT',
  'INSPECTION_TASKS',
);

/** What the checks before a batch answer. */
export const InspectionTaskEnums = keySet(
  'VALIDATION_ERROR',
  'INSPECTION_TASKS_NOT_REPORTED',
  'INSPECTION_TASKS_REPORTED',
);
export const ServiceReportEnums = keySet('VALIDATION_ERROR', 'HAS_EXISTING_SERVICE_REPORT');
export const SignatureUploadEnums = keySet('VALIDATION_ERROR', 'HAS_EXISTING_SIGNATURE');

/** What a service is about, in its field of that name. */
export const ServiceCategory = {
  ItemNumber: 1,
  Function: 2,
  Equipment: 3,
  Position: 4,
  Blank: 5,
  Model: 6,
  SalesModel: 7,
  DealerModel: 8,
  PriceModel: 9,
} as const;
export type ServiceCategory = (typeof ServiceCategory)[keyof typeof ServiceCategory];

/** The tabs of an equipment's service history, in their order. */
export const ServiceHistoryTabEnums = keySet(
  'DETAILS',
  'OPERATION_NOTES',
  'METER_READINGS',
  'SERVICE_REPORTS',
);
export type ServiceHistoryTab = keyof typeof ServiceHistoryTabEnums;

/** Codes that the back office puts into its messages. */
export const K8ResponseCodes = {
  /** The meter reading is far from the usual ones; it can be confirmed. */
  DEVIATING_WARNING_CODE: 'MO_0053',
} as const;
