/*
 * Registers the shared test with the number 4, in a file of its own.
 */
import { testShare } from '../testing/neverLost';

testShare(4);
