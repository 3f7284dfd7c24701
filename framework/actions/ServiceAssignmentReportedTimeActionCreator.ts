import { ServiceAssignmentReportedTimeAPI as API } from '../api/ServiceAssignmentReportedTimeAPI';
import { readReportsOfAgenda } from '../api/time/readReports';
import type { ServiceAssignmentReportedTimeLineTypes } from '../common/constants';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { ServiceAssignmentReportedTime } from '../common/records/transactions';
import type { EntityMap, EntityUpload } from '../common/records/uploads';
import { ServiceAssignmentReportedTimeStore as ReportedTimeStore } from '../stores/ServiceAssignmentReportedTimeStore';
import { announce } from './announce';
import { openRecord } from './entities/openRecord';

/** Shows a report in the form as one that has just been created. */
const displayEntityToScreen = (entities: EntityMap): void =>
  dispatch('CREATE_NEW_TIME_REPORT_ENTITY_SUCCESS', entities);

/** The time reports of an assignment. */
export const ServiceAssignmentReportedTimeActionCreator = {
  createEntity: (entityName: string, lineType?: ServiceAssignmentReportedTimeLineTypes | null) =>
    openRecord.announce({
      what: 'ServiceAssignmentReportedTimeActionCreator - createEntity',
      work: () => API.createEntity(entityName, lineType),
      done: (report) => displayEntityToScreen({ [entityName]: { ...report } }),
      failed(error) {
        LoggerUtils.error(`Failed to create ServiceAssignmentReportedTime. Error: ${error.message}`);
        dispatch('CREATE_NEW_TIME_REPORT_ENTITY_FAILED');
      },
    }),

  /** Loads the reports of the open assignment into the store. */
  fetchServiceAssignmentReportedTimeEntries: (assignmentId: string) =>
    announce(
      'ServiceAssignmentReportedTimeActionCreator - fetchServiceAssignmentReportedTimeEntries',
      () => API.fetchServiceAssignmentReportedTimeEntries(assignmentId),
      (reports) => {
        ReportedTimeStore.setIsFetchingAllServiceAssignmentReportedTimeEntries(false);
        dispatch('FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_SUCCESS', reports);
      },
      () => dispatch('FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_FAILED'),
    ),
  /** Adds the reports of these assignments to those of all, against which a new report is checked for overlaps. */
  getServiceAssignmentReportedTimeEntriesAndSave: (...assignmentIds: readonly string[]) =>
    announce(
      'ServiceAssignmentReportedTimeActionCreator - getServiceAssignmentReportedTimeEntriesAndSave',
      () => readReportsOfAgenda(assignmentIds),
      (reports) => {
        const byAssignment = new Map<string, ServiceAssignmentReportedTime[]>();
        for (const report of reports) {
          const id = String(report.ServiceAssignmentID).toUpperCase();
          byAssignment.set(id, [...(byAssignment.get(id) ?? []), report]);
        }
        for (const ofOne of byAssignment.values())
          ReportedTimeStore.addToAllServiceAssignmentReportedTimeEntries(ofOne);
      },
    ),

  entityRemove: (change: EntityUpload) =>
    announce(
      'ServiceAssignmentReportedTimeActionCreator - entityRemove',
      () => API.entityRemove(change),
      () => dispatch('ENTITY_REMOVED', {}),
      (error) => {
        LoggerUtils.error(`Failed to remove ServiceAssignmentReportedTime. Error: ${error.message}`);
        dispatch('ENTITY_REMOVE_FAILED', { error });
      },
    ),

  // All that follows announces no outcome of its own: a failure goes to the caller.
  submitServiceAssignmentReportedTimeForApproval: API.submitServiceAssignmentReportedTimeForApproval,
  hasFailedTimeReportTransaction: API.hasFailedTimeReportTransaction,

  // This app uses nothing of what follows.
  displayEntityToScreen,

  saveEntity: API.saveEntity,
  fetchPendingServiceAssignmentReportedTimeEntries: API.fetchPendingServiceAssignmentReportedTimeEntries,
};
