import { WebAPIExecutor } from './WebAPIExecutor';

export const LanguageService = {
  /** The signed-in user's. */
  getUserLanguage: (): Promise<{ readonly Name: string }> =>
    WebAPIExecutor.getRequest({ urlResource: '/Language/GetUserLanguage' }),
};
