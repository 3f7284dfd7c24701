/*
 * Shows a notice in place of its children when one of them throws while rendering. React calls
 * `getDerivedStateFromError` for the state that makes `render` switch, and `componentDidCatch` to
 * log the error.
 */
import { Component, type ReactNode } from 'react';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { text } from 'tavrin-common/ui/kit/text';

/** A screen that fails leaves a way on, not an empty page. React tells of it to classes only. */
export class CrashGuard extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  /**
   * Nothing sets this back: only the reload behind the button shows the children again.
   */
  static getDerivedStateFromError = () => ({ hasFailed: true });

  override componentDidCatch(error: unknown): void {
    // Anything can be thrown, so a value that is no Error is logged as it is.
    LoggerUtils.error(`[CrashGuard] ${error instanceof Error ? (error.stack ?? error) : error}`);
  }

  override render(): ReactNode {
    if (!this.state.hasFailed) return this.props.children;
    return (
      <main className="empty-state" role="alert">
        <h1>{text('Label_ScreenFailed', 'This screen has failed.')}</h1>
        <p>
          {text('Label_ScreenFailedAdvice', 'What you have saved is kept. Start the app again to go on.')}
        </p>
        <button type="button" className="btn-primary" onClick={() => location.reload()}>
          {text('Button_StartAgain', 'Start again')}
        </button>
      </main>
    );
  }
}
