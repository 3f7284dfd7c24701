import { DocumentFiles } from '../../common/device/DocumentFiles';
import { isPage } from '../../common/device/isPage';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { environment } from '../../core/environment';
import { RequestError } from '../../core/errors';
import { serverProof } from '../../core/net/serverProof';
import { documentServer } from './connection';
import { toDocumentServer } from './requests';

const cleanName = (name: string): string =>
  name.replace(/[ +/\\]/g, '_').replace(/[|&;$%@"<>'?^*!#()[\],{}]/g, '');

/** Fetches a document's content without credentials: only whoever has seen the document knows this address. */
async function fetchContent(url: string, signal?: AbortSignal): Promise<Blob> {
  const response = await environment.fetch(new Request(url, { credentials: 'omit', signal }));
  const content = await response.blob();
  if ((await isPage(content)) && !(await serverProof.isThere(toDocumentServer(await documentServer(), {}))))
    throw new RequestError('The network has answered in place of the document server');
  if (!response.ok || !content.size)
    throw new RequestError('Error fetching XMLHttpRequest result', response.ok ? undefined : response.status);
  return content;
}

/**
 * Gives the address of the stored file. Rejects with the signal's reason when it says stop. With a `documentId` the
 * file lies in that document's own folder, where no other document of the same name replaces it.
 */
export async function downloadFile(
  fileName: string,
  url: string,
  signal?: AbortSignal,
  documentId?: string,
): Promise<string> {
  await DocumentFiles.open().catch((error: unknown) => {
    LoggerUtils.logZelkError('[kabroService - downloadFileFromKabro] There is no storage for files:', error);
    throw new RequestError('Resolving phone local storage failed ');
  });
  let content: Blob;
  try {
    content = await fetchContent(url, signal);
  } catch (error) {
    signal?.throwIfAborted();
    throw error instanceof RequestError ? error : new RequestError((error as Error).message);
  }
  signal?.throwIfAborted();
  const folder = documentId ? `${encodeURIComponent(documentId)}/` : '';
  return DocumentFiles.write(folder + cleanName(fileName), content).catch((error: unknown) => {
    LoggerUtils.logZelkError('[kabroService - downloadFileFromKabro] The file was not stored:', error);
    throw new RequestError('Saving file to local file directory failed', undefined, { cause: error });
  });
}
