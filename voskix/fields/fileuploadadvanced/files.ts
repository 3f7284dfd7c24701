// The type and the size of a file, and posting it.
import { Locale } from '../../locale/Locale';
import type { UploadStatus } from './statusRow';

/** The allowed extensions, each with its point. None when all are allowed. */
export function extensionsOf(allowedTypes: string): string[] {
  const types: string[] = allowedTypes.toLowerCase().match(/[^\s|]+/g) ?? [];
  return types.includes('*') ? [] : types.map((type) => type.replace(/^\.?/, '.'));
}

const UNITS = ['B', 'KB', 'MB', 'GB', 'TB'];

export function formatFileSize(bytes: number): string {
  const power = Math.min(Math.floor(Math.log2(Math.max(bytes, 1)) / 10), UNITS.length - 1);
  const amount = Locale.formatNumber(bytes / 1024 ** power, {
    minimumFractionDigits: 0,
    maximumFractionDigits: 1,
    round: true,
  });
  return `${amount} ${UNITS[power]}`;
}

/** Posts a form. Unlike `fetch`, this kind of request tells how much has been sent. */
export function post(url: string, formData: FormData, status: UploadStatus): void {
  const request = new XMLHttpRequest();
  request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
    if (lengthComputable) status.setProgress(Math.floor((100 * loaded) / total));
  };
  request.onloadend = () => {
    if (request.status >= 200 && request.status < 300) status.setCompleted();
    else status.setFailed(Locale.translate('ErrorUploadFailed'));
  };
  request.open('POST', url || location.href);
  status.setAbort(request);
  request.send(formData);
}
