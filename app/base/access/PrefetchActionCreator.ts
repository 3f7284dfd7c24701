/*
 * Loads a user's table rights and dispatches the outcome: the permissions when they came, or the
 * error, on which PrefetchStore drops what it held, so that later table checks grant nothing.
 */
import { announceFact } from 'tavrin-common/actions/announceFact';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import type { ReadMode } from 'tavrin-common/core/types';
import { CrmUserService } from 'tavrin-common/services/CrmUserService';

export const PrefetchActionCreator = {
  /** Fetches what the user may do with the records of each table. */
  getEntityPermissionForUser: (crmUserId: string, mode?: ReadMode) =>
    announceFact(
      'rights',
      () => CrmUserService.getEntityPermissionForUser(crmUserId, mode),
      (permissions) => dispatch('FETCH_ENTITY_PERMISSION_DONE', permissions),
      (error) => dispatch('FETCH_ENTITY_PERMISSION_FAILED', { error }),
    ),
};
