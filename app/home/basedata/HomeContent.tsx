/*
 * Shows the base-data list with its record and passes taps on to the handlers of openFromBaseData.
 * One effect per list type records the current screen and listens for failed loads, which become
 * error dialogs. Without a type the main element stays empty, and the screen is stored as not
 * defined.
 */
import './HomeContent.css';
import { useEffect, useState } from 'react';
import { type GenericBaseDataType, ScreenTypes } from 'tavrin-common/common/constants';
import { CurrentScreenLocalStorage } from 'tavrin-common/common/storage/CurrentScreenLocalStorage';
import { BaseDataStore } from 'tavrin-common/stores/BaseDataStore';
import type { FormPermissions } from 'tavrin-common/ui/detail/formTypes';
import { listen } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import { childListPermission } from '../../base/access/Security';
import { StatusFlowLocalStorage } from '../../base/state/StatusFlowLocalStorage';
import { GenericBaseDataWithSubHeader } from './GenericBaseDataWithSubHeader';
import { onAddItemClick, onChildListItemClick, onListItemClick, showError } from './openFromBaseData';

export interface HomeContentProps {
  /** The list to show; absent when the menu entry names a list that the app does not know. */
  baseDataType: GenericBaseDataType | undefined;
  onScreenLoadingStatusUpdate: (isLoading: boolean) => void;
}

/**
 * Kept outside the component, so that every drawing passes the same object.
 */
const permissions: FormPermissions = {
  // A missing owner or security code is passed on as an empty string, not as the text "undefined".
  childFilterPermission: (layout, owner) => childListPermission(layout, String(owner?.SecurityCode ?? '')),
};

const sayNotLoaded = (details: string): void =>
  void showError(text('MessageBox_ErrorRetrievingBaseData', 'Error retrieving base data'), details);

/** The body of the base-data screens: the list, its record, and what a tap in the record opens. */
export function HomeContent({ baseDataType, onScreenLoadingStatusUpdate }: HomeContentProps) {
  // The function itself is handed over, so React calls it for the first drawing only, and the
  // names then stay the same while the component is mounted.
  const [statusList] = useState(StatusFlowLocalStorage.getStatusNames);
  useEffect(() => {
    CurrentScreenLocalStorage.setCurrentScreen(
      baseDataType ? ScreenTypes.GENERIC_BASE_DATA_TABLET_SCREEN : ScreenTypes.SCREEN_NOT_DEFINED,
    );
    // The flag belongs to one run of the effect: three failures in a row give one message, and
    // another list type may speak up again.
    let isTold = false; // the load is tried again and again
    return listen(BaseDataStore, {
      DEFERRED_BASEDATA_FAILED: (details) => {
        if (!isTold) sayNotLoaded(details);
        isTold = true;
      },
      // A failed reload is told each time, as the flag above isn't looked at here.
      RELOAD_BASEDATA_FAILED: ({ message }) => sayNotLoaded(message),
    });
  }, [baseDataType]);

  return (
    <main className="home-content">
      {baseDataType && (
        <GenericBaseDataWithSubHeader
          baseDataType={baseDataType}
          statusList={statusList}
          permissions={permissions}
          onScreenLoadingStatusUpdate={onScreenLoadingStatusUpdate}
          onListItemClick={(...tapped) => void onListItemClick(...tapped)}
          onChildListItemClick={onChildListItemClick}
          onAddItemClick={(layout) => void onAddItemClick(layout)}
          displayErrorMsg={(message) => void showError(message)}
        />
      )}
    </main>
  );
}
