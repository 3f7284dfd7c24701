import './FilterListImage.css';
import { useRef, useState } from 'react';
import { EntityImageAPI } from '../../../api/EntityImageAPI';
import { LoggerUtils } from '../../../common/device/LoggerUtils';
import { Icon } from '../../kit/icons/Icon';
import { useVisible } from '../../kit/paging/useVisible';

/** The tables whose records have a picture, each with the sign that stands there until it has come. */
const PLACEHOLDERS: Readonly<Record<string, string>> = {
  Account: '#icon-group-selection',
  Contact: '#icon-user-profile',
};
export const hasPictures = (tableName: string | null | undefined): boolean =>
  Object.hasOwn(PLACEHOLDERS, tableName ?? '');

export interface EntityImageViewProps {
  entityName: string;
  primaryKey: string;
  className?: string;
}

/** The picture of a record, read when it comes into view: from the device, else from the server. */
export const EntityImageView = (props: EntityImageViewProps) => (
  <Picture key={`${props.entityName} ${props.primaryKey}`} {...props} />
);

export interface FilterListImageProps {
  mainTableName?: string | null;
  primaryKey?: string | null;
  className?: string;
}
/** The same picture for a row that may not know its table or its key. */
export const FilterListImage = ({ mainTableName, primaryKey, className }: FilterListImageProps) => (
  <EntityImageView entityName={mainTableName ?? ''} primaryKey={primaryKey ?? ''} className={className} />
);

function Picture({ entityName, primaryKey, className = '' }: EntityImageViewProps) {
  const [image, setImage] = useState('');
  const isAsked = useRef(false);

  async function read(): Promise<void> {
    if (isAsked.current || !entityName || !primaryKey) return;
    isAsked.current = true;
    try {
      setImage((await EntityImageAPI.fetchEntityImage(entityName, primaryKey))?.entityImage ?? '');
    } catch (error) {
      // The network may be back when the row comes into view again.
      isAsked.current = false;
      LoggerUtils.debug(`[FilterListImage - fetchEntityImage] ${error}`);
    }
  }
  const ref = useVisible(() => void read());

  return (
    <span ref={ref} className={`entity-image ${className}`.trim()}>
      {image ? (
        <img src={`data:image/jpg;base64,${image}`} alt="" onError={() => setImage('')} />
      ) : (
        <Icon source={PLACEHOLDERS[entityName] ?? '#icon-user-profile'} />
      )}
    </span>
  );
}
