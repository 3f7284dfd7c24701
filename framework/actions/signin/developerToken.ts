import { environment } from '../../core/environment';
import { RequestError } from '../../core/errors';

/** The answer's text is the token. */
export async function developerToken(endpointUrl: string): Promise<string> {
  const { origin } = new URL(endpointUrl);
  const response = await environment.fetch(
    new Request(`${origin}/developersts/jwt/authSvcToken?s=tvrcore&p=run-as`, { credentials: 'omit' }),
  );
  if (!response.ok) throw new RequestError('cannot get saml session cookie', response.status);
  return response.text();
}
