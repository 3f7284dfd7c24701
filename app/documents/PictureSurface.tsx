import './PictureSurface.css';
import { useEffect, useState } from 'react';
import { whenServerIsBack } from 'tavrin-common/ui/kit/whenServerIsBack';

export interface PictureSurfaceProps {
  url?: string;
  /** What the picture shows, for those who do not see it. */
  name: string;
  /** Stands there while there is no `url`. */
  note?: string;
  /** Stands there when the picture does not load. */
  failure?: string;
  className?: string;
}

/** A picture, whole and centred in a box whose size does not depend on it; or a line of text in its place. */
export function PictureSurface({ url, name, note, failure, className = '' }: PictureSurfaceProps) {
  const [brokenUrl, setBrokenUrl] = useState<string>();
  useEffect(() => whenServerIsBack(() => setBrokenUrl(undefined)), []);
  const isShown = Boolean(url) && url !== brokenUrl;
  return (
    <div className={`picture-surface ${className}`.trim()}>
      {isShown && <img src={url} alt={name} onError={() => setBrokenUrl(url)} />}
      <p role="status">{!isShown && (url ? failure : note)}</p>
    </div>
  );
}
