import { announce } from 'tavrin-common/actions/announce';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { CrmUserService } from 'tavrin-common/services/CrmUserService';

export const PrefetchActionCreator = {
  /** What the user may do with the records of each table. */
  getEntityPermissionForUser: (crmUserId: string) =>
    announce(
      'PrefetchActionCreator - getEntityPermissionForUser',
      () => CrmUserService.getEntityPermissionForUser(crmUserId),
      (permissions) => dispatch('FETCH_ENTITY_PERMISSION_DONE', permissions),
      (error) => dispatch('FETCH_ENTITY_PERMISSION_FAILED', { error }),
    ),
};
