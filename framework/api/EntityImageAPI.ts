import type { EntityImage } from '../common/cache/images';
import { LocalCache } from '../common/cache/LocalCache';
import { CacheTextFile } from '../common/device/CacheTextFile';
import { LoggerUtils } from '../common/device/LoggerUtils';
import type { EntityRecord } from '../common/records/uploads';
import { EntityService } from '../services/EntityService';

export interface ImageReference {
  /** Name of its table. */
  readonly entity: string;
  readonly primaryKey: string;
}
const fileOf = ({ primaryKey }: ImageReference): string => `${primaryKey}.txt`;

/** Pictures of records, in base64. */
export const EntityImageAPI = {
  /** Asks the server once; null: the record has no picture. */
  async fetchEntityImage(entity: string, primaryKey: string): Promise<EntityImage | null> {
    const kept = await LocalCache.getImage(entity, primaryKey);
    if (kept) return kept;
    const { entityImage } = await EntityService.getEntityImage(entity, primaryKey);
    const { ImageData, PrimaryKey } = (entityImage ?? {}) as EntityRecord;
    if (!ImageData) return null;
    const image = { entityImage: String(ImageData), entityImageKey: String(PrimaryKey) };
    LocalCache.addImage(entity, primaryKey, image.entityImage, image.entityImageKey).catch((error: unknown) =>
      LoggerUtils.error(`[EntityImageAPI - fetchEntityImage] The image is not kept: ${error}`),
    );
    return image;
  },

  // This app uses nothing of what follows.

  /** Pictures that a screen keeps as files. */
  getEntityImage: (image: ImageReference): Promise<string> => CacheTextFile.read(image.entity, fileOf(image)),
  saveEntityImage: (image: ImageReference, imageData: string): Promise<void> =>
    CacheTextFile.write(image.entity, fileOf(image), imageData),
};
