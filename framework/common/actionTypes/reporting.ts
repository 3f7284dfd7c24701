/*
 * Declares the names for the outcomes of creating misc costs and time reports and of fetching
 * reported time, as constants with types derived from them.
 */
import { keySet, type ValueOf } from '../constants/keySet';

export const MiscCostActionTypes = keySet(
  'CREATE_MISC_COST_ENTITY_SUCCESS',
  'CREATE_MISC_COST_ENTITY_FAILED',
);
export type MiscCostActionTypes = ValueOf<typeof MiscCostActionTypes>;

/**
 * A fetch followed by a save has its own pair of outcomes, apart from the plain fetch's.
 */
export const ServiceAssignmentReportedTimeActionTypes = keySet(
  'CREATE_NEW_TIME_REPORT_ENTITY_SUCCESS',
  'CREATE_NEW_TIME_REPORT_ENTITY_FAILED',
  'FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_SUCCESS',
  'FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_FAILED',
  'FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_THEN_SAVE_SUCCESS',
  'FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_THEN_SAVE_FAILED',
);
export type ServiceAssignmentReportedTimeActionTypes = ValueOf<
  typeof ServiceAssignmentReportedTimeActionTypes
>;
