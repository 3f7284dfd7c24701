import type { RequestOptions } from '../../core/types';

export const UPLOAD_PATH = '/api/items?%24checkout=false';

/** `pid` names one version of a document. */
export const itemPath = (pid: string): string => `/api/items/${encodeURIComponent(pid)}`;

/** Uploads are the only queued requests that never say for whom a developer works. */
export const isDocumentUpload = ({ urlResource }: RequestOptions): boolean => urlResource === UPLOAD_PATH;
