import type { PageSource } from '../../kit/paging/PagedWindow';

export const PAGE_SIZE = 20;

/** The pages of one online search, of which 60 rows are held at a time. They are asked for by their number, from 1. */
export const onlinePages = <T>(read: (page: number) => Promise<readonly T[]>): PageSource<T, unknown> => ({
  pagesHeld: 3,
  read,
  keyOf: () => undefined,
});

/** Ends a read that was not tried because there is no network. */
export class NotAsked extends Error {}
