// The neighbours of a step. The keys walk the nodes that are shown; the buttons walk the steps, also in closed folders.
import $ from 'jquery';
import type { Target } from '../../core/elementOf';
import type { Stepprocess } from './Stepprocess';

type Test = (process: Stepprocess, link: HTMLElement) => boolean;

export const isReachable: Test = (process, link) =>
  !link.matches('.is-disabled') && !process.foldersAround(link).is(':not(.is-open)');

const isStep: Test = (process, link) =>
  !process.isFolder(process.itemOf(link)) &&
  !process.linkOf(process.foldersAround(link)).add(link).is('.is-disabled');

function neighbour(process: Stepprocess, link: Target, isNext: boolean, test: Test): JQuery {
  const links = isNext ? process.links.get() : process.links.get().reverse();
  const index = links.findIndex((each) => $(link ?? []).is(each));
  return $((index >= 0 && links.slice(index + 1).find((each) => test(process, each))) || []);
}

export function getNextNode(this: Stepprocess, link: Target): JQuery {
  return neighbour(this, link, true, isReachable);
}
export function getPreviousNode(this: Stepprocess, link: Target): JQuery {
  return neighbour(this, link, false, isReachable);
}
/** The step after an item; from no step, the first. */
export function getNextStep(this: Stepprocess, item: Target): JQuery {
  const link = this.linkOf(item);
  if (link.length) return neighbour(this, link, true, isStep);
  return this.links.filter((_index, each) => isStep(this, each)).first();
}
export function getPreviousStep(this: Stepprocess, item: Target): JQuery {
  return neighbour(this, this.linkOf(item), false, isStep);
}
