import { files } from 'platform/files';
import type { FileInformation, RequestOptions, SendHook } from '../../core/types';
import { zelk } from '../../core/zelk';
import { getFilesToSend } from '../cache/filesToSend';
import { InterceptorTypes } from '../constants';
import { DeviceUtils } from './DeviceUtils';

/** What the document server is sent; its resource comes without content. */
interface Body {
  readonly item: { readonly resrs: { readonly res: readonly [object, ...object[]] } };
}

const afterPrefix = (dataUrl: string): string => {
  const [, content] = dataUrl.split('base64,');
  if (!content) throw new Error('The file holds no content in base64');
  return content;
};

/** An attached file is named by its address, a recording by the record that the camera gave. */
const addressOf = ({ type, info }: FileInformation): string =>
  type === InterceptorTypes.KABRO_FILE_TO_ATTACHED ? String(info) : (info as { fullPath: string }).fullPath;

async function contentOf(file: FileInformation): Promise<string> {
  const address = addressOf(file);
  const isDataUrl = file.type === InterceptorTypes.KABRO_FILE_TO_ATTACHED;
  return afterPrefix(isDataUrl ? await (await files.file(address)).text() : await files.asDataUrl(address));
}

/** Puts a queued upload's file into the request. Fails when it cannot be read: nothing is sent without its content. */
export const updateOptionsViaInterceptor: SendHook = async (options, file) => {
  if (!file || !(file.type in InterceptorTypes)) return options;
  const isText = typeof options.data === 'string';
  const body = (isText ? JSON.parse(String(options.data)) : options.data) as Body;
  const [resource, ...others] = body.item.resrs.res;
  const resrs = { ...body.item.resrs, res: [{ ...resource, base64: await contentOf(file) }, ...others] };
  const data = { ...body, item: { ...body.item, resrs } };
  return { ...options, data: isText ? JSON.stringify(data) : data } satisfies RequestOptions;
};

/** Deletes the file of an upload that has arrived or was given up: it was kept for the upload alone. */
export async function deleteUploadFile(file: FileInformation): Promise<void> {
  await DeviceUtils.deleteFile(addressOf(file)).catch(() => undefined); // logged there, and harms nobody
}

/** Does the same for an upload that was given up, unless an event still needs the file. */
export async function dropUploadFile(file: FileInformation): Promise<void> {
  const waiting = await zelk.queueManager.getWaitingFiles();
  if (!waiting.map(addressOf).includes(addressOf(file))) await deleteUploadFile(file);
}

/** Deletes the recordings whose upload is done or was given up. A request that has lost its event is still to be sent. */
export async function removeSentRecordings(): Promise<void> {
  const waiting = [...(await getFilesToSend()), ...(await zelk.queueManager.getWaitingFiles())];
  await files.removeRecordingsExcept(waiting.map(addressOf));
}
