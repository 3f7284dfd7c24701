import { WebAPIExecutor } from './WebAPIExecutor';

export const LanguageService = {
  // This app uses nothing of what follows.

  /** Gives the signed-in user's language. */
  getUserLanguage: (): Promise<{ readonly Name: string }> =>
    WebAPIExecutor.getRequest({ urlResource: '/Language/GetUserLanguage' }),
};
