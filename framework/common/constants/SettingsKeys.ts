import { keySet, type ValueOf } from './keySet';

/** Rows of the core's settings table; values are texts, booleans "TRUE" and "FALSE" unless said otherwise. */
export const SettingsKeys = {
  // Connection
  endpointUrlDbKey: 'endpointUrl',
  lastEndpointUrlDbKey: 'lastEndpointUrl',
  ...keySet('endpointUrlBasic', 'endpointUrlORREXAPI', 'isORREXAPI', 'setTavrinCoreHeader', 'isOnPrem'),
  /** "" or "ORREXAPI". */
  appConnectionType: 'appConnectionType',

  // User
  /** "1" or "0". */
  isLoggedIn: 'isLoggedIn',
  ...keySet(
    'lastCrmUserID',
    'lastLoginUserName',
    'lastQuilletLoginName',
    'lastUserContext',
    'isClearUserDataChecked',
    'forceReloadBaseData',
  ),

  // Document server and gateway
  /** "Basic", "ORREXAPI" or "". */
  kabroConnectionType: 'kabroConnectionType',
  ...keySet(
    'guvEndpointUrl',
    'orrexApiUrl',
    'orrexApiClientId',
    'orrexApiRedirectURL',
    'orrexApiAuthorizationServer',
    'connectAuthorize',
    'connectToken',
    'orrexApiTenantID',
  ),
  /** The token's lifetime in seconds. */
  orrexApiExpiresInToken: 'orrexApiExpiresInToken',
  /** The time of the last authorization, in epoch ms. */
  orrexApiLastAuthorizationDateTime: 'orrexApiLastAuthorizationDateTime',

  // Logging
  /** "trace" or "info". */
  logLevel: 'loglevel',
  /** How many days the log is kept. */
  logRetentionPeriod: 'logretentionperiod',
  skipDeviceInfoLogging: 'skipDeviceInfoLogging',

  // Switches of the server
  ...keySet(
    'techniciansignaturemandatory',
    'customersignaturemandatory',
    'hidedatepickeronstatuschange',
    'repstosignoffmultipletimes',
    'techtosignoffmultipletimes',
  ),

  // Downloads of the other application
  /** "ONE_WEEK", "TWO_WEEKS" or "ONE_MONTH"; "" is one week. */
  huxDateRange: 'huxDateRange',
  /** A JSON list. */
  huxSelectedStartMenuDownloads: 'huxSelectedStartMenuDownloads',

  // Choice of warehouses
  ...keySet('warehousesChecked', 'otherWarehouseID', 'otherWarehouseTechnicianID', 'warehouseOrder'),
  defaultWarehouseOrder: 'defaultWarehouserOrder',

  // The core's own
  transactionPollCount: 'transactionPollCount',
  /** The pause between two polls in ms. */
  transactionPollRetryInterval: 'transactionPollRetryInterval',
  /** The time at which the token expires, in epoch ms. */
  oauth2ExpirationDate: 'oauth2-expirationDate',
  ...keySet('offlineMode', 'interactiveBasedataRetries', 'appId', 'formFactor'),
} as const;
export type SettingsKeys = ValueOf<typeof SettingsKeys>;

/** Keys of the protected store; these values never lie in the settings table. */
export const SecretKeys = keySet('orrexApiClientSecret', 'orrexApiClientSecretToken', 'orrexApiRefreshToken');
export type SecretKeys = ValueOf<typeof SecretKeys>;
