/*
 * Registers the shared test with the number 1, in a file of its own.
 */
import { testShare } from '../testing/neverLost';

testShare(1);
