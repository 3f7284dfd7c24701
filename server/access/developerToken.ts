import type { Resources } from '../Demo';

/** Gives anyone a token that signs as any user: only for tests. */
export const developerToken: Resources = (server, { tokens }) => {
  server.get('/jwt/authSvcToken', (c) => c.text(tokens.newDeveloperToken()));
};
