import { useSyncExternalStore } from 'react';
import { LocalStore } from '../../common/storage/LocalStore';
import { packageUrl } from '../kit/device';

function followBranding(listener: () => void): () => void {
  document.addEventListener('brandingParametersUpdate', listener);
  return () => document.removeEventListener('brandingParametersUpdate', listener);
}

/** Gives the company's logo when it is kept on the device, or else our own. Draws again when the branding changes. */
export function useLogoUrl(): string {
  const url = useSyncExternalStore(followBranding, () => LocalStore.get('logourl'));
  return url?.startsWith('data:image/') ? url : packageUrl('icons/logo.png');
}
