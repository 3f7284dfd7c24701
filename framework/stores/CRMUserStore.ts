import type { CrmUser } from '../common/records/session';
import { type ActionHandlers, announce } from './handlers';
import { Store } from './Store';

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

class CRMUsers extends Store {
  readonly #pictures = new Map<string, string>();
  #users: Users = {};
  #language: Language = {};

  /** Base64. */
  getProfilePic(primaryKey: string): string | undefined {
    return this.#pictures.get(primaryKey);
  }
  getCRMUser(primaryKey: string): UserRow | undefined {
    return this.#users[primaryKey];
  }
  /** Without those who have left. */
  getCRMUserList(): readonly UserRow[] {
    return Object.values(this.#users).filter(({ Inactive }) => Number(Inactive) !== 1);
  }
  getCRMUserLanguage(): Language {
    return this.#language;
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_CRM_USER_DONE: ({ primaryKey, data }) => {
      if (data.ImageData) this.#pictures.set(primaryKey, data.ImageData);
      else this.#pictures.delete(primaryKey);
      this.emitChange({ event: 'FETCH_CRM_USER_DONE' });
    },
    ...announce(this, 'FETCH_CRM_USER_FAILED'),
    FETCH_CRM_USER_LIST_DONE: (users) => {
      this.#users = users;
    },
    FETCH_CRM_USER_LANGUAGE_DONE: (language) => {
      this.#language = language;
    },
  };
}
export const CRMUserStore = new CRMUsers();
