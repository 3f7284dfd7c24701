/*
 * Registers the shared test with the number 3, apart from the others.
 */
import { testShare } from './neverLost';

testShare(3);
