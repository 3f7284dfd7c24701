import { assignment, element, filterGroup } from './data/keys';
import type { DemoServer } from './server';

const JOB = 12;
const HOUR_MS = 3_600_000;
const SEEN_AFTER_MS = 60_000;

/**
 * Lets the office plan job 12 anew while somebody looks at the demo. The data begin with the new plan: until a minute after
 * the first agenda was read, the job starts an hour later.
 */
export function planAnewMeanwhile(server: DemoServer): DemoServer {
  const [jobs, elements] = [
    server.store.table('ServiceAssignment'),
    server.store.table('ServiceAssignmentElement'),
  ];
  const PrimaryKey = assignment(JOB);
  const start = Number(jobs.get(PrimaryKey)?.AssignmentPlannedStartDATE);
  const plan = (startsAt: number, NewVersion: 0 | 1): void => {
    const AssignmentPlannedFinishDATE = startsAt + HOUR_MS / 2;
    jobs.save({ PrimaryKey, AssignmentPlannedStartDATE: startsAt, AssignmentPlannedFinishDATE });
    elements.save({ PrimaryKey: element(JOB), NewVersion });
  };
  plan(start + HOUR_MS, 0);
  const status = elements.get(element(JOB))?.Status;
  let isSeen = false;
  return {
    ...server,
    async fetch(request) {
      const answer = await server.fetch(request);
      const isAgenda = request.url.includes(`/GetFilterContent?FilterGroupID=${filterGroup(1)}`);
      if (!isAgenda || !answer.ok || isSeen) return answer;
      isSeen = true;
      void server.clock.wait(SEEN_AFTER_MS).then(() => {
        // A job that the technician has begun meanwhile stays as it is.
        if (elements.get(element(JOB))?.Status === status) plan(start, 1);
      });
      return answer;
    },
  };
}
