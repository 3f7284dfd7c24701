import { events } from '../../core/constants';
import { eventEmitter } from '../../core/eventEmitter';
import { listen } from './follow';

/** Does the work whenever the network or a silent server is back. Gives the function that ends it: fits `useEffect`. */
export const whenServerIsBack = (work: () => void): (() => void) =>
  listen(eventEmitter, { [events.network.online]: work, [events.network.answersAgain]: work });
