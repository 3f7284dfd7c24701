import { personName } from 'tavrin-common/common/facts/names';
import { CRMUserStore } from 'tavrin-common/stores/CRMUserStore';

/** First name and surname of a user; undefined when the base data lacks the user. */
export function technicianName(userId: string | null): string | undefined {
  if (!userId) return undefined;
  const user = CRMUserStore.getCRMUser(userId) ?? CRMUserStore.getCRMUser(userId.toUpperCase());
  return user && personName(user);
}
