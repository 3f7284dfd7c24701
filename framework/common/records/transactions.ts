import type { EntityMap } from './uploads';

/** A row of the transaction viewer: of the server's log or of the pending changes. */
export interface TransactionRow {
  TransactionType: string;
  TableID?: string;
  Key: string;
  ServiceAssignmentID: string | null;
  ElementID: string | null;
  EquipmentID: string | null;
  CreateDate: number | string;
  Assignment: string;
  Request: string;
  RequestStatus: string;
  ResponseErrorMessage: string;
  CanEdit: boolean;
  CanResend: boolean;
  CanCancel: boolean;
  ORREXRequestTableID?: string;
  TableName?: string;
  FilterGroupID?: string;
  DataMap?: EntityMap;
  OrderNumber?: string;
  ServiceAssignmentNumber?: string;
  ElementNumber?: string;
  ServiceLineNumber?: string;
  RowNumber?: string;
  /** The status that a change of status asks for. A server may leave it out of its log. */
  ElementStatus?: unknown;
  /** The id of an unsent change. It differs from `Key` for a status change. */
  ChangeID?: string;
  /** What the refused change is, in the words of `Request`, that this one waits for. */
  WaitsFor?: string;
  /** The row could not be read in full; `ResponseErrorMessage` says so. */
  IsUnreadable?: boolean;
}
export interface TransactionListPage {
  NoOfRecords: number;
  TransactionList: readonly TransactionRow[];
  /** The server's page is an earlier answer: it proves nothing about now. */
  IsKept?: boolean;
}

/** A time report, times in epoch ms. 31 and 41 count hours; 32 and 42 have a start and, once closed, a finish. */
export interface ServiceAssignmentReportedTime {
  PrimaryKey: string;
  ServiceAssignmentID: string | null;
  TechnicianCRMUserID: string | null;
  FacilityID: string | null;
  TimeReportLineType: 31 | 32 | 41 | 42;
  Status: number;
  LaborRunTimeHrs: number | null;
  TravelTimeHrs: number | null;
  ActualStartDATE: number | null;
  ActualFinishDATE: number | null;
  TransactionDATE: number | null;
  UpdateDATE: number;
  LabourChargeCODE: string | null;
  LaborCostingTypeCODE: string | null;
  TimeSuffix: number | string | null;
  InjuryFreeFlag: 0 | 1 | 2;
  ForApproval?: 0 | 1;
  TimeReportMode?: 0 | 1 | 2;
  AutoReporting?: 0 | 1;
}
export interface AssignmentStatusTime {
  Status: number;
  UpdateDATE: number;
  ServiceAssignmentTimeID?: string;
}
