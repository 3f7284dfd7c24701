/*
 * Serves the inspection tasks of an assignment, lets a reported value be cleared, and logs safety
 * checks. The read routes and safetyTasks start from inspectionTasks, so they agree on which tasks
 * belong to an assignment. A check is written twice, to SafetyCheckLog and to
 * ServiceAssignmentTime, and the shared key ties the two rows together. Both writing routes do
 * their saves inside transactions.accept.
 */
import { StatusType } from 'tavrin-common/common/constants/statuses';
import type { Call, Resources } from '../Demo';
import { isInForce } from '../data/lists/ofAssignment';
import { parameter, recordOf, requiredParameter } from '../http/input';
import { JoinedRow } from '../lists/JoinedRow';
import type { Store } from '../store/Store';

const MINUTE_MS = 60_000;

/**
 * Starts from the element values and joins outwards, since the assignment's key stands on the
 * element and not on the value. Only the argument is upper-cased, so the stored keys have to be in
 * upper case to match. An unknown assignment gives an empty list, not an error.
 */
export const inspectionTasks = (store: Store, assignment: string): readonly JoinedRow[] =>
  store
    .table('ServiceAssignmentElementValue')
    .all()
    .map((value) => new JoinedRow(store, 'ServiceAssignmentElementValue', value))
    .filter(
      (row) =>
        row.value('ServiceAssignmentElement.ServiceAssignmentID') === assignment.toUpperCase() &&
        isInForce(row),
    );

/** What has to be checked before the work begins: each task with the records that belong to it. */
export const safetyTasks = (store: Store, assignment: string) =>
  inspectionTasks(store, assignment)
    .filter((row) => row.value('ServiceCheckList.InspectionSkillCODE'))
    .map((row) => ({
      ServiceAssignmentElement: row.record('ServiceAssignmentElement'),
      ServiceAssignmentElementValue: row.main,
      ServiceCheckListTask: row.record('ServiceCheckListTask'),
      ServiceCheckListResult: row.record('ServiceCheckListResult'),
      InspectionSkill: row.value('ServiceCheckList.InspectionSkill'),
      InspectionSkillCODE: row.value('ServiceCheckList.InspectionSkillCODE'),
    }));

/** Inspection tasks, the safety check before work and its log. */
export const safety: Resources = (server, { store, transactions, clock }) => {
  const tasksOf = (c: Call) => inspectionTasks(store, requiredParameter(c, 'ServiceAssignmentID'));
  // Goes by truthiness: null and the '' that ClearReportedValue stores both count as unreported,
  // while the text '0' counts as reported.
  const isReported = ({ main }: JoinedRow): boolean => Boolean(main.ReportedValue);

  server.get('/ServiceAssignmentElementValue/GetSafetyTasks', (c) =>
    c.json(safetyTasks(store, requiredParameter(c, 'ServiceAssignmentID'))),
  );
  server.get('/ServiceAssignmentElementValue/GetUnreported', (c) =>
    c.json(
      tasksOf(c)
        .filter((row) => !isReported(row))
        .map(({ main }) => main.PrimaryKey),
    ),
  );
  server.get('/ServiceAssignmentElementValue/GetReported', (c) =>
    c.json(
      tasksOf(c)
        .filter(isReported)
        .map(({ main }) => main),
    ),
  );
  server.post('/ServiceAssignmentElementValue/Update/ClearReportedValue', (c) => {
    const PrimaryKey = requiredParameter(c, 'ServiceAssignmentElementValueID');
    const values = store.table('ServiceAssignmentElementValue');
    return transactions.accept(c, () => {
      // A key without a record is passed over, so the request is still accepted and nothing is
      // saved.
      if (values.get(PrimaryKey)) values.save({ PrimaryKey, ReportedValue: '' });
    });
  });

  /** A check is an event among the status changes of the assignment; its row leads to what was checked. */
  server.post('/SafetyCheck/AddEventLog', async (c) => {
    // The body has to be read before accept is called, because the callback there is synchronous
    // and cannot wait for it.
    const entry = await recordOf(c, requiredParameter(c, 'ID'));
    return transactions.accept(c, () => {
      const { ServiceAssignmentID, ReportingDATE } = store.table('SafetyCheckLog').save(entry);
      // Without a ReportingDATE the server's clock gives the time. It is then cut down to the full
      // minute: 1000090500 % 60000 is 10500, which leaves 1000080000.
      const checkedAt = Number(ReportingDATE ?? clock.now());
      store.table('ServiceAssignmentTime').save({
        PrimaryKey: entry.PrimaryKey,
        ServiceAssignmentID,
        CRMUserID: c.var.user.PrimaryKey,
        Status: StatusType.SafetyCheck,
        // Technicians give the minute of a status. With its seconds, the check would come after the work that it allowed.
        UpdateDATE: checkedAt - (checkedAt % MINUTE_MS),
      });
    });
  });
  server.get('/SafetyCheck/GetNotebookLog', (c) => {
    // A time's key finds its log entry because AddEventLog saves the ServiceAssignmentTime row
    // under the key of the entry.
    const log = store.table('SafetyCheckLog').get(parameter(c, 'ServiceAssignmentTimeID'));
    return c.json(log ? { Block: log.TextLine1, TextData: log.TextData } : {});
  });
};
