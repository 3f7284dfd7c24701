import { SettingsKeys } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { UserContext } from '../../common/records/session';
import { isRecord } from '../../core/isRecord';
import { askAboutUser } from '../../core/net/ownRefusal';
import type { RequestOptions } from '../../core/types';
import { zelk } from '../../core/zelk';
import { isRefusal } from './errorText';
import { prepareRequest } from './prepareRequest';
import { currentAuthorization, isTokenStale, renewToken, requireSignOut, signInLapse } from './tokenRefresh';

/** What the core server says about the signed-in user. UNANSWERED: nothing just now. */
export type Word = { is: 'ACCEPTED'; context: UserContext } | { is: 'REFUSED' | 'UNANSWERED' };

/** Asks for a user's context. Only the core server has an answer of this form. */
export const contextRequest = (loginName: string) =>
  ({
    type: 'POST',
    urlResource: `/CRMUser/CreateUserContextFromLoginName?LoginName=${encodeURIComponent(loginName)}`,
    headers: { 'Content-Type': 'application/json', Accept: 'application/json' },
    zelk: {
      mode: 'WAIT_FOR_NETWORK',
      isProof: true,
      persistInCache: false,
      isWellFormed: (body) => isRecord(body) && typeof body.User === 'string',
    },
  }) satisfies RequestOptions;

let open: { owner: string; word: Promise<Word> } | undefined;

/**
 * Asks the core server whether it still accepts the signed-in user, and ends the sign-in if it doesn't. Nothing else ends
 * one but a gateway that refuses to renew it: any other refusal may be about its request alone, or come from a proxy. These
 * two count once they are proven to be no network's.
 * All who ask meanwhile share the answer. Never rejects.
 */
export function confirmSignIn(): Promise<Word> {
  const owner = zelk.auth.currentOwner();
  if (open?.owner === owner) return open.word;
  const question = { owner, word: ask(owner) };
  open = question;
  void question.word.finally(() => {
    if (open === question) open = undefined;
  });
  return question.word;
}

async function ask(owner: string): Promise<Word> {
  if (!owner) return { is: 'UNANSWERED' }; // the first sign-in is still under way, and has nothing to end
  if (signInLapse.isRecent()) return { is: 'UNANSWERED' };
  const { answer, isOfNetwork } = await askAboutUser(askWithFreshToken, (word) => word.is === 'REFUSED');
  if (isOfNetwork) {
    signInLapse.note();
    return { is: 'UNANSWERED' };
  }
  if (answer.is === 'REFUSED') requireSignOut(owner);
  return answer;
}

/** A token can end before its time, and whoever asks without a refusal of his own has not had it renewed yet. */
async function askWithFreshToken(): Promise<Word> {
  const token = currentAuthorization();
  const word = await askOnce();
  if (word.is !== 'REFUSED') return word;
  await renewToken(token);
  return currentAuthorization() === token ? word : askOnce();
}

async function askOnce(): Promise<Word> {
  const options = contextRequest(zelk.settings.peek(SettingsKeys.lastLoginUserName) ?? '');
  try {
    const { body } = await zelk.read<UserContext>(options, async (request, send) =>
      send(await prepareRequest(request)),
    );
    return { is: 'ACCEPTED', context: body };
  } catch (error) {
    LoggerUtils.logZelkError('[confirmSignIn]', error);
    const isOfUser = isRefusal(error) && !isTokenStale();
    return { is: isOfUser ? 'REFUSED' : 'UNANSWERED' };
  }
}
