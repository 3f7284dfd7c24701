import { testShare } from './neverLost';

testShare(4);
