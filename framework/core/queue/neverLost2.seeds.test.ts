/*
 * Registers the shared test with the number 2, apart from the others.
 */
import { testShare } from './neverLost';

testShare(2);
