import { files } from 'platform/files';
import type { FileInformation, RequestOptions, SendHook } from '../../core/types';
import { InterceptorTypes } from '../constants';

/** What the document server is sent; its resource comes without content. */
interface Body {
  readonly item: { readonly resrs: { readonly res: readonly [object, ...object[]] } };
}

const afterPrefix = (dataUrl: string): string => {
  const [, content] = dataUrl.split('base64,');
  if (!content) throw new Error('The file holds no content in base64');
  return content;
};

async function contentOf({ type, info }: FileInformation): Promise<string> {
  if (type === InterceptorTypes.KABRO_FILE_TO_ATTACHED) {
    return afterPrefix(await (await files.file(String(info))).text());
  }
  const { fullPath } = info as { fullPath: string };
  return afterPrefix(await files.asDataUrl(fullPath));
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
