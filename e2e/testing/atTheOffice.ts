// What the servers hold of a job, in the few values that tell whether it has arrived whole and once.
import { assignment, element } from 'tavrin-server/data/keys';
import type { StoredRecord } from 'tavrin-server/store/Table';
import type { DemoServers } from './DemoServers';

/** The log entry of a safety check stands among the statuses, and travels in a queue of its own. */
const SAFETY_CHECKED = 201;
const SUBMITTED = 20;
/** Booked, or refused once and since then sent again or corrected. */
const SETTLED_REQUEST: readonly unknown[] = [3, 5, 8];
/** The element under which the demo keeps a job's safety tasks. */
const safetyElement = (job: number) => element(100 + job);

const attribute = ({ attributes }: StoredRecord, wanted: string) =>
  (attributes as readonly { name: string; value: unknown }[]).find(({ name }) => name === wanted)?.value;

export async function officeView(servers: DemoServers, job: number) {
  const where = async (table: string, column: string, key: string) =>
    (await servers.records(table)).filter((record) => record[column] === key);
  const ofJob = (table: string) => where(table, 'ServiceAssignmentID', assignment(job));
  const [own] = await where('ServiceAssignment', 'PrimaryKey', assignment(job));
  const [ownElement] = await where('ServiceAssignmentElement', 'PrimaryKey', element(job));
  const log = await ofJob('ServiceAssignmentTime');
  const changes = log.filter(({ Status }) => Status !== SAFETY_CHECKED);
  const codes = await servers.records('Code');
  const codeOf = (key: unknown) => codes.find(({ PrimaryKey }) => PrimaryKey === key)?.Description;
  const links = (await ofJob('ServiceAssignmentDocument')).map(({ GUVIdentifier }) => GUVIdentifier);
  const documents = await servers.records('Document');

  return {
    status: ownElement?.Status,
    statuses: changes.map(({ Status }) => Status),
    statusTimes: changes.map(({ UpdateDATE }) => Number(UpdateDATE)),
    safetyChecks: log.length - changes.length,
    safetyAnswers: (
      await where('ServiceAssignmentElementValue', 'ServiceAssignmentElementID', safetyElement(job))
    ).map(({ ReportedValue }) => ReportedValue),
    report: {
      status: own?.ServiceReportStatus,
      symptom: codeOf(own?.ServiceErrorSymptomCODE),
      action: codeOf(own?.ServiceActionCODE),
      notes: (await ofJob('ServiceRepairNotebook')).map(({ TextData }) =>
        Buffer.from(String(TextData), 'base64').toString('utf16le'),
      ),
    },
    // The back office approves what was submitted a minute later, so the status itself says little.
    times: (await ofJob('ServiceAssignmentReportedTime')).map(({ LaborRunTimeHrs, Status }) => ({
      hours: LaborRunTimeHrs,
      isSubmitted: Number(Status) >= SUBMITTED,
    })),
    lines: (await ofJob('ServiceLine'))
      .map(({ ProductNo, UsedQty, MiscCostStatus }) =>
        [UsedQty, ProductNo, ...(Number(MiscCostStatus) >= SUBMITTED ? ['submitted'] : [])].join(' '),
      )
      .sort(),
    readings: (await ofJob('MeterReading')).map(({ ReadingValue }) => Number(ReadingValue)),
    /** One entry for each link of the job, with everybody whose picture it leads to. */
    signatures: links
      .map((link) =>
        documents
          .filter((document) => attribute(document, 'VOKL_Fieldtxt') === link)
          .map((document) => `${attribute(document, 'VOKL_DocType')}: ${attribute(document, 'VOKL_Label')}`)
          .join(),
      )
      .sort(),
    openRequests: (await ofJob('ORREXRequestTable')).filter(
      ({ RequestStatus }) => !SETTLED_REQUEST.includes(RequestStatus),
    ),
  };
}
