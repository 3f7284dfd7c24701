import { WebAPIExecutor } from '../services/WebAPIExecutor';

/** Whether the server numbers issues, and how. */
export const IssueNumberSeriesAPI = {
  // This app uses nothing of what follows.

  /** `FileData`: a settings document, XML in base64. */
  getIssueNumberSeriesSettings: (): Promise<{ readonly FileData?: string | null }> =>
    WebAPIExecutor.getRequest({ urlResource: '/Issue/GetNumberSettings' }),
  getIssueNumberSeries: (): Promise<unknown> =>
    WebAPIExecutor.getRequest({ urlResource: '/Issue/GetNumberSeries' }),
};
