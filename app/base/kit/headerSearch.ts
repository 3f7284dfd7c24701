import { UXSettingsStore } from 'tavrin-common/stores/UXSettingsStore';
import { listen, ScreenModel } from 'tavrin-common/ui/kit/follow';

/** The list below the header. */
export interface SearchedList {
  /** How the search was left. */
  readonly kept: { readonly text: string; readonly isOpen: boolean };
  /** Shows the rows that hold the text, all for an empty one. */
  filter(text: string): void;
  keepOpen(isOpen: boolean): void;
}

/**
 * The search in a list's header. In the classic look an open search takes the header's place until it is closed. In the
 * modern one it does so while it has the focus; then it stays open only with a text.
 */
export class HeaderSearch extends ScreenModel {
  readonly #list: SearchedList;
  text: string;
  isOpen: boolean;
  hasFocus = false;

  constructor(list: SearchedList) {
    super();
    this.#list = list;
    this.text = list.kept.text;
    this.isOpen = list.kept.isOpen && this.text !== '';
  }

  /** Opens the search with the focus in its field. */
  open(): void {
    this.#show(true, true);
  }
  /** Filters while the typing goes on. */
  type(text: string): void {
    this.text = text;
    this.#list.filter(text);
    this.changed();
  }
  submit(text: string): void {
    this.text = text;
    this.#settle();
    this.#list.filter(text);
  }
  /** Takes note that the field has lost the focus. */
  blur(): void {
    this.#settle();
  }
  /** Empties the search text; whoever clears wants to type something else. */
  clear(): void {
    this.text = '';
    this.#show(this.isOpen || UXSettingsStore.useModernUi, true);
    this.#list.filter('');
  }
  close(): void {
    this.text = '';
    this.#show(false, false);
    this.#list.filter('');
  }
  /** Applies the search to the list's new rows. */
  repeat(): void {
    this.#list.filter(this.text);
  }

  /** Closes the search whenever the look changes. */
  override start(): () => void {
    return listen(UXSettingsStore, { CHANGE_EVENT: () => this.close() });
  }

  #settle(): void {
    this.#show(UXSettingsStore.useModernUi ? this.text !== '' : this.isOpen, false);
  }
  #show(isOpen: boolean, hasFocus: boolean): void {
    this.isOpen = isOpen;
    this.hasFocus = isOpen && hasFocus;
    this.#list.keepOpen(isOpen);
    this.changed();
  }
}
