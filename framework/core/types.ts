export type ReadMode = 'ONLY_FROM_CACHE' | 'ONLY_FROM_NETWORK' | 'FROM_NETWORK_FALLBACK_TO_CACHE';
export interface RequestOptions {
  urlResource: string; // "/CRMUser/Get?CRMUserID=…"
  data?: unknown; // a read's query record, a write's body
  type?: 'GET' | 'POST' | 'DELETE' | 'HEAD';
  endpointUrl?: string; // absent: the configured endpoint
  headers?: Record<string, string>;
  dataType?: string;
  cache?: boolean;
  timeout?: number; // ms
  zelk?: {
    mode?: ReadMode;
    cache?: boolean; // false: leave the kept answers alone
    persistInCache?: boolean;
    maxAge?: number;
    omitUrlParameterValues?: readonly string[];
    authType?: 'OAUTH2';
  };
}
export interface ReadResult<T = unknown> {
  body: T;
  timestamp: string;
  serverError?: Error;
}

export interface FileInformation {
  type: 'KABRO_FILE_TO_BASE64' | 'KABRO_FILE_TO_ATTACHED';
  info: unknown;
}
export interface QmEvent {
  // JSON columns are parsed by the core
  eventId: string;
  queueId: string;
  dependedQueueId: string;
  type: 'CREATE' | 'UPDATE' | 'DELETE';
  url: string;
  createDate: string;
  delta: string;
  postData: unknown;
  ajaxOptions: RequestOptions;
  fileInformation: FileInformation | null;
}
export interface QueueState {
  queueId: string;
  syncMode: 'AUTO' | 'MANUAL';
  syncStatus: 'IDLE' | 'REVERT_IN_PROGRESS' | 'SYNC_IN_PROGRESS' | 'SYNC_ERROR';
  events: readonly QmEvent[];
}
/** Asked just before a queued request is sent. null: not now, the queue waits. */
export type SendHook = (
  options: RequestOptions,
  file: FileInformation | null,
) => Promise<RequestOptions | null>;

export interface ServerResponse {
  /** 0: no answer, or none of the server's own; the status text then says why, if the user can do something. */
  status?: number;
  statusText?: string;
  body?: unknown;
  responseText?: string;
  textStatus?: string;
  Error?: string;
}
/** Goes with the three queue outcomes "QM_SYNC_…" on the core's emitter. */
export interface QmSyncEventPayload {
  queueId: string;
  queueEvent: QmEvent;
  errorText?: string;
  serverResponse?: ServerResponse;
}
