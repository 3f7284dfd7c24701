import type { EntityUploadRecord } from '../../common/records/uploads';

/** Gives the id of a change's assignment, or ''. It stands in P0, which may go on with "_" and an equipment's id. */
export const assignmentOf = ({ childFilterParams }: EntityUploadRecord): string =>
  String(childFilterParams.P0 ?? '').split('_', 1)[0] ?? '';
