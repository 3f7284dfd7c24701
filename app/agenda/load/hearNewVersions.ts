import { confirmedNotices } from 'tavrin-common/services/assignments/confirmedNotices';
import { hasNewVersion, type LoadStep, textIn } from './AgendaLoad';

/** Notes which jobs the office has planned anew once more, so that their notice comes without a network too. */
export const hearNewVersions: LoadStep = async (load) => {
  for (const row of load.rows) {
    const tell = (version: 'newAssignment' | 'newElement', id: 'assignmentId' | 'elementId'): void => {
      if (hasNewVersion(load, row, version)) confirmedNotices.hear(textIn(load, row, id), load.rowsAskedAt);
    };
    tell('newAssignment', 'assignmentId');
    tell('newElement', 'elementId');
  }
  return load;
};
