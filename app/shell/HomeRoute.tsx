import { Later, LaterScreen } from '../home/Later';

/** Comes while the day's data is fetched. */
export const home = new LaterScreen(async () => (await import('../home/Home')).Home);

export const HomeRoute = () => <Later of={home} props={{}} />;
