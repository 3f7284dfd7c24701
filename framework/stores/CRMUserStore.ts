/*
 * Holds users' pictures, their rows and the language, each filled by a dispatched action and read
 * back synchronously through a getter. An answer about a picture, or the failure of one, is passed
 * on to listeners, while the handlers for the list and the language store their data without
 * emitting anything. Keys are used exactly as they arrive, so a caller must ask in the same letter
 * case.
 */
import type { CrmUser } from '../common/records/session';
import { type ActionHandlers, type Relayed, Store } from './Store';

/** A row of the user table, by primary key. */
type UserRow = Partial<CrmUser> & Readonly<Record<string, unknown>>;
type Users = Readonly<Record<string, UserRow>>;
type Language = { readonly Name?: string };

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_CRM_USER_DONE: { primaryKey: string; data: { readonly ImageData?: string | null } };
    FETCH_CRM_USER_FAILED: { error: unknown };
    FETCH_CRM_USER_LIST_DONE: Users;
    FETCH_CRM_USER_LANGUAGE_DONE: Language;
  }
}

interface Events extends Relayed<'FETCH_CRM_USER_FAILED'> {
  FETCH_CRM_USER_DONE: undefined;
}

type Unheard = 'FETCH_CRM_USER_DONE' | 'FETCH_CRM_USER_FAILED';

class CRMUsers extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({
    pictures: new Map<string, string>(),
    users: {} as Users,
    language: {} as Language,
  }));

  /** Gives a user's picture in Base64. */
  getProfilePic(primaryKey: string): string | undefined {
    return this.#state.pictures.get(primaryKey);
  }
  getCRMUser(primaryKey: string): UserRow | undefined {
    return this.#state.users[primaryKey];
  }
  getCRMUserLanguage(): Language {
    return this.#state.language;
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_CRM_USER_DONE: ({ primaryKey, data }) => {
      // A null, missing or empty picture removes the one held, so that a user whose picture was
      // taken away does not keep showing the old one.
      if (data.ImageData) this.#state.pictures.set(primaryKey, data.ImageData);
      else this.#state.pictures.delete(primaryKey);
      this.emit('FETCH_CRM_USER_DONE');
    },
    ...this.relay('FETCH_CRM_USER_FAILED'),
    FETCH_CRM_USER_LIST_DONE: (users) => {
      this.#state.set({ users });
    },
    FETCH_CRM_USER_LANGUAGE_DONE: (language) => {
      this.#state.set({ language });
    },
  };

  // This app uses nothing of what follows.

  /** Gives all users but those who have left. */
  getCRMUserList(): readonly UserRow[] {
    // Number() lets 1, '1' and true all count as inactive. A row without the column gives NaN and
    // stays in the list.
    return Object.values(this.#state.users).filter(({ Inactive }) => Number(Inactive) !== 1);
  }
}
export const CRMUserStore = new CRMUsers();
