/*
 * The notices of a record form: one stands in place of a record that is absent, the others stand
 * above a form that shows. The reason for an absence picks the message, and only a failed load
 * offers a reload there. Faults of the definition and unread tables are followed in their stores,
 * so those notices change without new props, while a refusal or lock comes in as plain text.
 */
import { EmptyStateIconTypes } from '../../common/constants';
import { DetailStore } from '../../stores/DetailStore';
import { useStore } from '../kit/follow';
import { BusyIndicator } from '../kit/notices/BusyIndicator';
import { EmptyStateComponent } from '../kit/notices/EmptyStateComponent';
import { FaultNotice } from '../kit/notices/FaultNotice';
import { FieldHelperMessage } from '../kit/notices/FieldHelperMessage';
import { text } from '../kit/text';
import { useIsServerUsable } from '../kit/useIsOnline';
import type { FormFaults } from './form/FormFaults';
import type { Absence } from './form/RecordLoader';

interface NoRecordProps {
  absence: Absence;
  /**
   * Matters only while loading; the other reasons ignore it.
   */
  showsLoading: boolean;
  onReload: () => void;
}

/** Stands in place of a record that is not there, and says why. */
export function NoRecord({ absence, showsLoading, onReload }: NoRecordProps) {
  // Called ahead of the switch although only a failed load uses it, because hooks must run in the
  // same order at each render.
  const isServerUsable = useIsServerUsable();
  switch (absence.why) {
    case 'loading':
      return <BusyIndicator isActive={showsLoading} />;
    case 'no record':
      return null;
    case 'no dialog':
      return (
        <EmptyStateComponent
          messageType={EmptyStateIconTypes.EmptyGeneric}
          messageTitle={text('Label_NoAccessInThisArea', 'You have no access in this area')}
          messageInfo={text('Label_NoFormForRecord', 'There is no form for this kind of record.')}
        />
      );
    // Names the group and the field concerned, as "group: field", and offers no reload.
    case 'unreadable':
      return (
        <EmptyStateComponent
          messageType={EmptyStateIconTypes.EmptyErrorLoading}
          messageTitle={text(
            'MessageBox_ErrorConfigRetrieval',
            'Error retrieving the configurations for your application',
          )}
          messageInfo={`${absence.groupName}: ${absence.fieldName}`}
        />
      );
    // The reload button is there online and offline; only the explanation differs, and it follows
    // the connection while the notice shows.
    case 'failed':
      return (
        <EmptyStateComponent
          messageType={EmptyStateIconTypes.EmptyErrorLoading}
          messageTitle={text('Label_ErrorLoadingData', 'Error Loading Data')}
          messageInfo={
            isServerUsable
              ? text('Label_RecordNotLoaded', 'The record could not be read. Try again.')
              : text(
                  'Label_RecordNotOnDevice',
                  'This record is not on the device. Try again when you are online.',
                )
          }
          messageAction={{ type: 'reload', action: onReload }}
        />
      );
  }
}

/** Says above a form what is wrong with its definition. */
export function FormFaultNotice({ faults }: { faults: FormFaults }) {
  // Follows the list, since the form's model also reports faults after the form has been drawn.
  return (
    <FaultNotice
      message={text('Label_FormHasFaults', 'Parts of this form do not work. Tell your administrator.')}
      faults={useStore(faults, ({ list }) => list)}
    />
  );
}

/** Says above a form what the office has refused, which is corrected there, or why it takes no entries. */
export const RecordNotice = (props: { type: 'error' | 'warn'; message: string | undefined }) =>
  props.message ? (
    <div className="record-notice">
      <FieldHelperMessage {...props} />
    </div>
  ) : null;

/** Says why fields are locked: what they hold could not be read. Nothing is said while the server may still have it. */
export function UnreadNotice({ onReload }: { onReload: () => void }) {
  // Two unread tables give no notice while the reading is preliminary, and give one as soon as it
  // is not. With no unread table there is none in either case.
  const isMissing = useStore(
    DetailStore,
    (store) => store.getUnreadTables().length > 0 && !store.getReading().isPreliminary,
  );
  if (!isMissing) return null;
  return (
    <div className="record-notice">
      <FieldHelperMessage
        type="warn"
        message={text(
          'Label_PartsNotRead',
          'Parts of this record could not be read. Their fields are locked.',
        )}
      />
      <button type="button" className="btn-secondary" onClick={onReload}>
        {text('Button_Reload', 'Reload')}
      </button>
    </div>
  );
}
