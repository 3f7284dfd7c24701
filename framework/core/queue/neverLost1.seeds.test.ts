import { testShare } from './neverLost';

testShare(1);
