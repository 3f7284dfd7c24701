import type { QmEvent } from '../../core/types';
import type { KabroItem, KabroSearchAnswer } from '../../stores/KabroDocumentStore';
import { WebAPIExecutor } from '../WebAPIExecutor';
import { currentConnection } from './connection';
import { uploadQuery } from './queries';
import { getKabroOptions } from './requests';

type Item = Pick<KabroItem, 'attrs' | 'resrs'>;

const fileNameOf = (item?: Item): string | undefined => item?.resrs?.res?.[0]?.filename;

/**
 * Whether the document server has what an upload is to file. Photos, videos and signatures have file names of their own, and
 * a picked file is known by its moment besides. Rejects without an answer.
 */
export async function isFiled({ postData }: QmEvent): Promise<boolean> {
  const { item } = (postData ?? {}) as { item?: Item };
  const filename = fileNameOf(item);
  const attributes = (item?.attrs?.attr ?? []).map(({ name, value }) => [name, value]);
  const query = uploadQuery(Object.fromEntries(attributes));
  if (!filename || !query) return false;
  const options = getKabroOptions(await currentConnection(), query);
  const zelk = { ...options.zelk, mode: 'ONLY_FROM_NETWORK', persistInCache: false } as const;
  const { items } = await WebAPIExecutor.getRequest<KabroSearchAnswer>({ ...options, zelk });
  return (items.item ?? []).some((found) => fileNameOf(found) === filename);
}
