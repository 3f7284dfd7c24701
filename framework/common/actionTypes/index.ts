// Every name in these sets is an action that `dispatch` accepts: see `dispatch/Actions`.
export * from './application';
export * from './baseData';
export * from './detail';
export * from './entities';
export * from './lists';
export * from './material';
export * from './pickers';
export * from './reporting';
export * from './transactionTypes';
