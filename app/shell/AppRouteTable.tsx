/*
 * Finds the screen for a path. The patterns are compiled once, when the module loads, and
 * `screenOf` goes through them in order; a path that none of them begins gives undefined. Screens
 * wrapped in `Later` have their code imported on demand.
 */
import { pathToRegexp } from 'path-to-regexp';
import type { ComponentType } from 'react';
import { Signin } from 'tavrin-common/ui/signin/Signin';
import { Later, LaterScreen } from '../home/Later';
import { detailScreen, HomeRoute } from './HomeRoute';
import { Prefetch } from './prefetch/Prefetch';

/**
 * The first four parts are required, the others are filled from the left.
 */
const DETAIL =
  '/childdetail/:mainTableId/:filterGroupId/:rowLink/:primaryKey/:parentQueueId?/:elementId?/:equipmentId?/:isFromTransaction?/:orrexRequestTableId?/:transactionType?/:parentSecurityCode?';

const filterBrowse = new LaterScreen(async () => (await import('./FilterBrowseScreen')).FilterBrowseScreen);
const serviceHistory = new LaterScreen(
  async () => (await import('../history/EquipmentServiceHistoryContainer')).EquipmentServiceHistoryContainer,
);

/**
 * The wrapping components are made here once: made during a render, they would be new types to
 * React and lose their state.
 */
const routes: readonly (readonly [pattern: string, Screen: ComponentType])[] = [
  ['/prefetch', Prefetch],
  ['/home', HomeRoute],
  ['/signin', Signin],
  [DETAIL, () => <Later of={detailScreen} props={{}} />],
  ['/filterbrowselistcontrol/:filterGroupId', () => <Later of={filterBrowse} props={{}} />],
  ['/EquipmentServiceHistory/:equipmentServiceHistoryId', () => <Later of={serviceHistory} props={{}} />],
];
/**
 * With `end: false` "/home/x" still matches "/home", but "/homes" does not.
 */
const table = routes.map(([pattern, Screen]) => ({
  begins: pathToRegexp(pattern, [], { end: false }),
  Screen,
}));

/** The first route that the path begins with; letter case does not count. */
export const screenOf = (path: string): ComponentType | undefined =>
  table.find(({ begins }) => begins.test(path))?.Screen;
