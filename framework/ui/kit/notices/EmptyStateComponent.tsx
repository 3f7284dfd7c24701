import type { EmptyStateIconTypes } from '../../../common/constants';
import { EmptyStateGlyph } from '../icons/glyphs';
import { text } from '../text';

const ACTIONS = {
  reload: ['Button_Reload', 'Reload'],
  search: ['Button_Search', 'Search'],
  clear: ['Button_Clear', 'Clear'],
  add: ['Button_Add', 'Add'],
  show: ['Button_ShowMe', 'Show me'],
  back: ['Button_Back', 'Back'],
} as const;

export interface EmptyStateProps {
  messageType: EmptyStateIconTypes;
  messageTitle: string;
  messageInfo?: string;
  messageAction?: { type: keyof typeof ACTIONS; action: () => void };
}

/** What the button of an empty state, or of a notice in its place, says. */
export function actionText({ type }: NonNullable<EmptyStateProps['messageAction']>): string {
  const [key, fallback] = ACTIONS[type];
  return text(key, fallback);
}

/** A list without rows: what is the matter, and the one thing to do about it. */
export function EmptyStateComponent({
  messageType,
  messageTitle,
  messageInfo,
  messageAction,
}: EmptyStateProps) {
  return (
    <section className="empty-state">
      <EmptyStateGlyph messageType={messageType} />
      <h2>{messageTitle}</h2>
      {messageInfo && <p>{messageInfo}</p>}
      {messageAction && (
        <button
          type="button"
          className="btn-primary"
          // The search field above keeps the focus, and with it the keyboard.
          onMouseDown={(event) => event.preventDefault()}
          onClick={messageAction.action}
        >
          {actionText(messageAction)}
        </button>
      )}
    </section>
  );
}
