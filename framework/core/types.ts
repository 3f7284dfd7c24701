/** Where a read takes its answer from, and how long it waits for the server. */
export type ReadMode =
  /** The usual one: the kept answer after 5 s; without one it fails as soon as the server is silent. */
  | 'FROM_NETWORK_FALLBACK_TO_CACHE'
  | 'ONLY_FROM_CACHE'
  /** Takes no kept answer, and fails as soon as the server is silent. For checks that are left out offline. */
  | 'ONLY_FROM_NETWORK'
  /** Takes no kept answer, and waits out its own time limit. For searches and signing in. */
  | 'WAIT_FOR_NETWORK'
  /** The same for work without a network: recent answers do, others stand back behind all reads, and lost ones are sent again. */
  | 'TAKE_ALONG'
  /** The same after something has happened of which recent answers do not know. */
  | 'TAKE_ANEW'
  /** The kept answer when it is some minutes old at most; otherwise the usual way. */
  | 'UNLESS_RECENT'
  /** Waits out its own time limit, and takes the kept answer only then. For a refresh that the user asked for. */
  | 'WAIT_FOR_NETWORK_FALLBACK_TO_CACHE'
  /** The kept answer of today at once; the server is asked behind it, for the next time. */
  | 'KEPT_FIRST'
  /** The kept answer after 5 s, or after an error; without one it waits out its own time limit. For what is asked once a start. */
  | 'WAIT_UNLESS_KEPT';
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
    /** True: the answer is to prove that the server is there, so that an error page in its place proves nothing. */
    isProof?: boolean;
    /** Checks the body of a read before it is kept or handed on. One that fails counts as no answer. */
    isWellFormed?: (body: unknown) => boolean;
    /**
     * Asks for what the body is read by, side by side with it. It joins the body before that is kept, and without it the body
     * counts as no answer.
     */
    askBeside?: () => Promise<object>;
    /** The pending records that a queued write carries. */
    carries?: readonly Carried[];
    /** Which event of the same record a queued write takes the place of; without it, the write is appended. */
    replaces?: 'REFUSED' | 'REFUSED_OR_UNPOSTED';
    /** True: the server has taken all that the queued write says by an earlier one, and it is not posted any more. */
    isTaken?: boolean;
    /** True: the queued write orders something that is done anew each time, such as a print. It is never repeated unasked. */
    isOnce?: boolean;
    /**
     * The rows of a queued write that its address wants whole, by their keys, each with its table. They hold what was
     * changed, and leave with all else as the server has it by then.
     */
    whole?: Readonly<Record<string, string>>;
    /** The body with which such a creation was last posted, with the server's words of that time. */
    posted?: unknown;
    /** True: a queued write reports what is left of a line's picked parts, whatever that is by the time it leaves. */
    reportsRest?: boolean;
    /** What the used quantity of a queued write takes the place of. The office may have booked that by the time it leaves. */
    replacedUse?: ReplacedUse;
    /** What the record of a queued request says of it. A refusal shows that, even if the record is gone. */
    about?: Readonly<Record<string, unknown>>;
  };
}
/** What stood with a line of material when a used quantity was entered over an earlier one. */
export interface ReplacedUse {
  /** What was reported already and not booked yet, below 0 as given back: the entered quantity has it in it. */
  readonly unbooked: number;
  /** What was booked beside that, or was reported before it went the other way. */
  readonly booked: number;
  /** What the office called reported then. Stored changes of an earlier version lack it. */
  readonly reported?: number;
}
export interface ReadResult<T = unknown> {
  body: T;
  /** When the server was asked for the body: it may know nothing of what has happened since. */
  timestamp: string;
  /** True for a kept answer: it never counts as downloaded, and is no reason to delete anything. */
  isKept: boolean;
  serverError?: Error;
}
/** Gives a read its credentials and sends it, as often as that takes. */
export type Signer = <T>(options: RequestOptions, send: (signed: RequestOptions) => Promise<T>) => Promise<T>;

export interface FileInformation {
  type: 'KABRO_FILE_TO_BASE64' | 'KABRO_FILE_TO_ATTACHED';
  info: unknown;
}
/** One save of a pending record, as the event that carries it to the server knows it. */
export interface Carried {
  /** The record's id in upper case. */
  readonly id: string;
  readonly revision: number;
  /** False while further events belong to the same save. */
  readonly isLast: boolean;
  /** True: it was the last, and has taken a place ahead of older events. It proves the record, and they its save. */
  readonly isAhead?: boolean;
  /**
   * What the event says only because earlier saves of the record may not have arrived: by the key of its row, each such
   * column with the revision of the save that has changed it.
   */
  readonly repeats?: Readonly<Record<string, Readonly<Record<string, number>>>>;
  /** Which of the record's requests this is, in the record's own words, if several share it. */
  readonly request?: Readonly<Record<string, unknown>>;
}
/** LOST: nobody knows whether the server has done what the event orders, and it must not be repeated unasked. */
export type OutcomeKind = 'SENT' | 'REFUSED' | 'TIMED_OUT' | 'LOST' | 'GIVEN_UP';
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
  carries: readonly Carried[];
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
  /** True for an error page that came while the server itself was there. */
  isProven?: boolean;
  Error?: string;
}
/** Goes with the three queue outcomes "QM_SYNC_…" on the core's emitter. */
export interface QmSyncEventPayload {
  queueId: string;
  queueEvent: QmEvent;
  errorText?: string;
  serverResponse?: ServerResponse;
}
