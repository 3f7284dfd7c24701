import type { Resources } from '../Demo';
import { parameter } from '../http/input';

/** The colours and logo of an organisation. The demo has none of its own. */
export const branding: Resources = (server, { store }) => {
  server.get('/Branding/getBrandingByAppIdAndDateTime', (c) => {
    const known = Number(parameter(c, 'DateTime') ?? 0);
    const newer = store
      .table('Branding')
      .all()
      .find(({ UpdatedDATE }) => Number(UpdatedDATE) > known);
    return newer ? c.json(newer) : c.body('');
  });
};
