import type { Clock } from '../clock';

const codeLifeMs = 60_000;
/** Requests that refresh at the same time carry the same token: the replaced one is good for a moment more. */
const replacedTokenLifeMs = 60_000;

export interface Grant {
  readonly userId: string;
  readonly clientId: string;
}
export interface CodeGrant extends Grant {
  readonly redirectUrl: string;
  /** The hash of the verifier that has to come with the code, as in RFC 7636 (S256). */
  readonly challenge: string;
}
export interface TokenAnswer {
  readonly access_token: string;
  readonly refresh_token: string;
  readonly token_type: 'Bearer';
  readonly expires_in: number;
}

async function challengeOf(verifier: string): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier));
  return btoa(String.fromCharCode(...new Uint8Array(digest)))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replace(/=+$/, '');
}

/** The tokens that the gateway gives out: codes, access and refresh tokens. */
export class Tokens {
  /** The lifetime of access tokens that are given out from now on. */
  lifeSeconds = 3600;
  readonly #clock: Clock;
  readonly #newId: () => string;
  readonly #codes = new Map<string, CodeGrant & { endsAt: number }>();
  readonly #access = new Map<string, Grant & { endsAt: number }>();
  readonly #refresh = new Map<string, Grant & { endsAt: number }>();
  readonly #developer = new Set<string>();

  constructor(clock: Clock, newId: () => string) {
    this.#clock = clock;
    this.#newId = newId;
  }

  newCode(grant: CodeGrant): string {
    const code = this.#newId();
    this.#codes.set(code, { ...grant, endsAt: this.#clock.now() + codeLifeMs });
    return code;
  }

  /** A code is good for one try, and only with the verifier and the address that it was asked with. */
  async exchange(
    code: string,
    sent: { clientId: string; redirectUrl: string; verifier: string },
  ): Promise<TokenAnswer | undefined> {
    const grant = this.#codes.get(code);
    this.#codes.delete(code);
    const fits =
      grant &&
      grant.endsAt > this.#clock.now() &&
      grant.clientId === sent.clientId &&
      grant.redirectUrl === sent.redirectUrl &&
      grant.challenge === (await challengeOf(sent.verifier));
    return fits ? this.#newTokens(grant) : undefined;
  }

  refresh(token: string, clientId: string): TokenAnswer | undefined {
    const grant = this.#refresh.get(token);
    const now = this.#clock.now();
    if (!grant || grant.endsAt <= now || grant.clientId !== clientId) return undefined;
    this.#refresh.set(token, { ...grant, endsAt: Math.min(grant.endsAt, now + replacedTokenLifeMs) });
    return this.#newTokens(grant);
  }

  userOf(accessToken: string): string | undefined {
    const grant = this.#access.get(accessToken);
    return grant && grant.endsAt > this.#clock.now() ? grant.userId : undefined;
  }

  /** A developer's token signs requests as whichever user they name. */
  newDeveloperToken(): string {
    const token = this.#newId();
    this.#developer.add(token);
    return token;
  }

  isDeveloperToken(token: string): boolean {
    return this.#developer.has(token);
  }

  revokeAll(): void {
    for (const tokens of [this.#codes, this.#access, this.#refresh, this.#developer]) tokens.clear();
  }

  #newTokens({ userId, clientId }: Grant): TokenAnswer {
    const answer = {
      access_token: this.#newId(),
      refresh_token: this.#newId(),
      token_type: 'Bearer',
      expires_in: this.lifeSeconds,
    } as const;
    const endsAt = this.#clock.now() + this.lifeSeconds * 1000;
    this.#access.set(answer.access_token, { userId, clientId, endsAt });
    this.#refresh.set(answer.refresh_token, { userId, clientId, endsAt: Number.POSITIVE_INFINITY });
    return answer;
  }
}
