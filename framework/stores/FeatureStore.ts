/*
 * Takes the feature list that an action brings, switches off what belongs to the other application
 * and puts the result into the shared `features` fact. The store holds no copy: its events and
 * getter hand out that same list. A change of user or a failed fetch empties it, so nothing from
 * the previous user stays behind.
 */
import { FeatureConstants } from '../common/constants';
import { type ApplicationId, application } from '../common/facts/application';
import { features } from '../common/facts/features';
import type { Feature } from '../common/records/session';
import { type ActionHandlers, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    GET_FEATURE_LIST_SUCCESS: { featureList: readonly Feature[] };
    GET_FEATURE_LIST_FAILED: undefined;
  }
}

/** Off in an application whatever the server says: they belong to the other one. */
const FOREIGN: Readonly<Record<ApplicationId, readonly string[]>> = {
  VOKL: [
    FeatureConstants.LocalizationSettings,
    FeatureConstants.ExtendLocaleSelection,
    FeatureConstants.CalendarAndDatePickerLabelsBasedOnSystemUserLanguage,
  ],
  HUX: [
    FeatureConstants.DeviceRegionalSettings,
    FeatureConstants.DeviceTimezoneSettings,
    FeatureConstants.MinuteIntervalOptions,
  ],
};

interface Events {
  GET_FEATURE_LIST_SUCCESS: readonly Feature[];
  GET_FEATURE_LIST_FAILED: readonly Feature[];
}

type Unheard = 'GET_FEATURE_LIST_FAILED' | 'GET_FEATURE_LIST_SUCCESS';

/** The list itself is a fact: ask `IsFeatureEnabled`. */
class Features extends Store<Events, Unheard> {
  clearStore(): void {
    features.list = [];
    this.changed();
  }

  protected override readonly handlers: ActionHandlers = {
    USER_CHANGED: () => this.clearStore(),
    GET_FEATURE_LIST_SUCCESS: ({ featureList }) => {
      const foreign = FOREIGN[application.id];
      // A foreign feature stays in the list but as a copy with `Enabled` false; the received
      // object is not altered. In HUX, `MinuteIntervalOptions` is off even if it arrived enabled.
      features.list = featureList.map((feature) =>
        foreign.includes(feature.FeatureID) ? { ...feature, Enabled: false } : feature,
      );
      this.emit('GET_FEATURE_LIST_SUCCESS', features.list);
    },
    GET_FEATURE_LIST_FAILED: () => {
      // Clearing has to come before the event, which then carries the empty list.
      this.clearStore();
      this.emit('GET_FEATURE_LIST_FAILED', features.list);
    },
  };

  // This app uses nothing of what follows.
  get featureList(): readonly Feature[] {
    return features.list;
  }
}
export const FeatureStore = new Features();
