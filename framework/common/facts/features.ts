import type { FeatureConstants } from '../constants/FeatureConstants';
import type { Feature } from '../records/session';
import { appDoes, application } from './application';

/** The server's feature list; written by `FeatureStore`. */
export const features: { list: readonly Feature[] } = { list: [] };

/** A feature with a parent is on only when its parent is on too. */
export function IsFeatureEnabled(featureId: FeatureConstants): boolean {
  if (featureId === 'LocalizationSettings' && !appDoes('hasLocalizationSettings')) return false;
  return isOn(featureId.replace('{0}', application.id.toLowerCase()), new Set());
}

function isOn(id: string, asked: Set<string>): boolean {
  const feature = features.list.find((f) => f.FeatureID === id);
  if (!feature?.Enabled || asked.has(id)) return false;
  return !feature.ParentFeatureID || isOn(feature.ParentFeatureID, asked.add(id));
}
