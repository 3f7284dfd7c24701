/*
 * Declares the tests that `testRestarts` makes for the argument 2.
 */
import { testRestarts } from './testing/restart';

testRestarts(2);
