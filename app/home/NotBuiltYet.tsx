/*
 * Fills the place of a screen with a title bar and a message that it is not available yet.
 */
import { EmptyStateIconTypes } from 'tavrin-common/common/constants';
import { EmptyStateComponent } from 'tavrin-common/ui/kit/notices/EmptyStateComponent';
import { text } from 'tavrin-common/ui/kit/text';
import { TitleWithButtons } from '../base/kit/TitleWithButtons';
import { RouterAPI } from '../base/navigation/RouterAPI';

export interface NotBuiltYetProps {
  /**
   * The default title stands in only when this is undefined; an empty string stays empty.
   */
  title?: string;
  /** Absent: the way back. */
  onActionButtonClick?: () => void;
}

/** Stands in place of a screen that the app does not have yet. */
export function NotBuiltYet({ title = 'Vokaline', onActionButtonClick }: NotBuiltYetProps) {
  // One prop decides both the look and the action of the button: with a handler, detailView is off
  // and the handler runs; without one, it is on and the press goes back. backToPreviousPath is
  // handed over bare, so it must not rely on `this`.
  return (
    <>
      <header className="header">
        <TitleWithButtons
          title={title}
          detailView={!onActionButtonClick}
          isForChildView
          onActionButtonClick={onActionButtonClick ?? RouterAPI.backToPreviousPath}
        />
      </header>
      <main>
        <EmptyStateComponent
          messageType={EmptyStateIconTypes.EmptyGeneric}
          messageTitle={text('Label_NotBuiltYet', 'Not available yet')}
          messageInfo={text('Label_NotBuiltYetInfo', 'A later version of the app will have this screen.')}
        />
      </main>
    </>
  );
}
