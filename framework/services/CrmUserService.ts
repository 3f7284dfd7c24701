import type { CrmUser, UserContext } from '../common/records/session';
import type { ReadMode } from '../core/types';
import { contextRequest } from './executor/confirmSignIn';
import { WebAPIExecutor } from './WebAPIExecutor';

/** What users of a kind may do with the records of a table. */
export interface EntityPermission {
  readonly TableID: string;
  readonly [rights: string]: unknown;
}

/** A user's picture in base64; the record is empty when there is none. */
export interface CrmUserImage {
  readonly PrimaryKey?: string;
  readonly ImageData?: string | null;
}

const networkOnly = { mode: 'WAIT_FOR_NETWORK', persistInCache: false } as const;

/** The users of the server: who they are, what they may do, what they look like. */
export const CrmUserService = {
  getCrmUser: (crmUserId: string): Promise<CrmUser> =>
    WebAPIExecutor.getRequest({
      urlResource: `/CRMUser/Get?CRMUserID=${encodeURIComponent(crmUserId)}`,
      zelk: { mode: 'WAIT_UNLESS_KEPT' },
    }),

  /** Tries these credentials at that server; nobody is signed in by it. */
  getCrmUserContext: (
    loginName: string,
    authorization: string,
    endpointUrl: string,
    timeout?: number,
  ): Promise<UserContext> =>
    WebAPIExecutor.getRawRequest({
      ...contextRequest(loginName),
      endpointUrl,
      headers: { ...contextRequest(loginName).headers, Authorization: authorization },
      ...(timeout && { timeout }),
    }),

  getEntityPermissionForUser: (
    crmUserId: string,
    mode: ReadMode = 'WAIT_UNLESS_KEPT',
  ): Promise<readonly EntityPermission[]> =>
    WebAPIExecutor.getList({
      urlResource: '/CRMUser/EntityPermissionsForUser',
      data: { CRMUserID: crmUserId },
      zelk: { mode },
    }),
  getCrmUserImage: (crmUserId: string): Promise<CrmUserImage> =>
    WebAPIExecutor.getRequest({
      urlResource: '/CRMUserImage/GetCRMUserImage',
      data: { CRMUserID: crmUserId },
      zelk: { mode: 'WAIT_UNLESS_KEPT' },
    }),

  // This app uses nothing of what follows.

  /** Gives null when there is no such user. Without `authorization` the signed-in user asks. */
  getCrmUserId: (loginName: string, authorization?: string, timeout?: number): Promise<string | null> =>
    WebAPIExecutor.getRequest({
      urlResource: '/CRMUser/GetCRMUserID',
      data: { LoginName: loginName },
      dataType: '*',
      zelk: networkOnly,
      ...(authorization && { headers: { Authorization: authorization } }),
      ...(timeout && { timeout }),
    }),
  getCrmUserList: (): Promise<readonly CrmUser[]> =>
    WebAPIExecutor.getList({ urlResource: '/CRMUser/GetCRMUserList' }),
};
