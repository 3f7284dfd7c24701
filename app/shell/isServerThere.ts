import { zelk } from 'tavrin-common/core/zelk';

/** Whether the server answers. Right after a start nobody may have noticed yet that it is silent, so it is asked. */
export const isServerThere = async (): Promise<boolean> =>
  zelk.isServerUsable() && (await zelk.endpointIsReachable());
