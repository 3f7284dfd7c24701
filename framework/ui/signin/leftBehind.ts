import { ownersWithUnsentRecords } from '../../common/cache/waitingOwners';
import { SettingsKeys, UserStatus } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { UserContext } from '../../common/records/session';
import { currentOwner, isOwnedBy, serverOfOwner } from '../../core/auth/owner';
import { serverOf } from '../../core/net/serverAddress';
import { ownersWithQueuedChanges } from '../../core/queue/waitingOwners';
import { SettingsService } from '../../services/SettingsService';
import { text } from '../kit/text';

/** Work on this device that a sign-in would neither show nor send. */
export interface LeftBehind {
  /** The other user who worked on this device last. */
  readonly lastUser?: string;
  /** Whether changes of others wait on this device. */
  readonly hasOthersChanges?: boolean;
  /** The addresses of other servers for which unsent changes wait. */
  readonly otherAddresses: readonly string[];
}

/** Finds what a sign-in of this user at this address would leave behind; undefined when there is nothing. */
export async function leftBehindBy(
  { User, LoginName }: UserContext,
  endpointUrl: string,
): Promise<LeftBehind | undefined> {
  const here = serverOf(endpointUrl);
  const owners = await ownersWithUnsentChanges();
  const addresses = new Set(owners.map(serverOfOwner));
  const otherAddresses = [...addresses].filter((address) => address && address !== here);
  const isSame =
    isOwnedBy(currentOwner(), User) ||
    (await SettingsService.getUserStatus(LoginName)) !== UserStatus.isDifferentUser;
  if (isSame) return otherAddresses.length ? { otherAddresses } : undefined;
  const lastUser = await lastUserName();
  const hasOthersChanges = owners.some((owner) => !isOwnedBy(owner, User));
  return { lastUser, hasOthersChanges, otherAddresses };
}

/** Names the last user if changes of his wait on this device for his next sign-in. */
export async function lastUserWithChanges(): Promise<string | undefined> {
  const isWaitedFor = currentOwner() && (await ownersWithUnsentChanges()).includes(currentOwner());
  return isWaitedFor ? lastUserName() : undefined;
}

const lastUserName = (): Promise<string> =>
  SettingsService.getSettingsAndSetToEmptyIfError(SettingsKeys.lastQuilletLoginName);

/** Says that nothing is lost with a sign-out. */
export const changesWaitText = (user: string): string =>
  text(
    'Label_OtherUsersChangesWait',
    'Changes that are not sent yet are kept until {0} signs in again.',
    user,
  );

/** Asks both files in which changes wait. What one holds that cannot be read counts as somebody's. */
async function ownersWithUnsentChanges(): Promise<string[]> {
  const lists = [ownersWithQueuedChanges(), ownersWithUnsentRecords()].map((owners) =>
    owners.catch((error: unknown) => {
      LoggerUtils.logZelkError('[leftBehind] The unsent changes cannot be read:', error);
      return [''];
    }),
  );
  return (await Promise.all(lists)).flat();
}
