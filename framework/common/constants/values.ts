import { HuxTableIDs } from './ids';
import { keySet, type ValueOf } from './keySet';

export const Constants = {
  CHUNK_SIZE: 25,
  /** Bits of a record's access-rights number. */
  SECURITY_CODE_WRITE: 2,
  SECURITY_CODE_DELETE: 4,
  HAIR_SPACE: '\u200a',
  FIELD_INTEGER_MAX_RANGE: 2147483647,
  FIELD_INTEGER_MIN_RANGE: -2147483648,
  FIELD_INT_MAX_DIGIT: 9,
  FIELD_FLOAT_MAX_DIGIT: 15,
  MAX_RANGE_COMMENTS_AND_SIGNED_BY: 200,
  O365_REDIRECT_URIS: {
    ANDROID_PREFIX: 'msauth://',
    IOS_PREFIX: 'x-msauth-',
    WINDOWS_URI: 'https://localhost/signin',
  },
  PRODUCT_MAINTABLE_LIST: [
    HuxTableIDs.KEY_MAINTABLE_OPPORTUNITYPRODUCT,
    HuxTableIDs.KEY_MAINTABLE_ACTIVITYPRODUCT,
  ],
  ACCOUNT_TERMS_METADATA: {
    PRICE_LIST_TABLE_ID: 'AccountTerms.PriceListTableID',
    SERVICE_DISCOUNT_MODEL_ID: 'AccountTerms.ServiceDiscountModelID',
    LANGUAGE_ID: 'AccountTerms.LanguageID',
    DIVISION_ID: 'AccountTerms.DivisionID',
  },
  COMPETITOR_COLUMN_LIST: [
    'OpportunityProductCompetitor.CompetitorID',
    'ActivityProductCompetitor.CompetitorID',
  ],
} as const;

export const logSettingConstants = {
  /** The three retention values count days. */
  LOG_RETENTION_MIN: 1,
  LOG_RETENTION_MAX: 30,
  LOG_RETENTION_DEFAULT: 30,
  MAX_LOG_ROW_COUNT: 1500,
} as const;

/** A format without a zone, so that `new Date` reads the text back as the same local time. */
export const dateUptoSecondsFormat = 'YYYY-MM-DDTHH:mm:ss';

/** Who signs in, compared with the user whose data lie on the device. */
export const UserStatus = keySet('isSameUser', 'isDifferentUser', 'isFirstTimeUser');
export type UserStatus = ValueOf<typeof UserStatus>;

/** Server settings that a company's device management hands over. */
export const MdmConstants = {
  MDM_KEY_MANAGED_SERVER: 'Managed Server',
  MDM_LOCALSTORAGE_PREVIOUS_ENDPOINT: 'previousEmmEndpoint',
  MDM_LOCALSTORAGE_PREVIOUS_CONFIGURATION: 'previousEmmConfiguration',
} as const;

export const OrrexApiConstants = {
  ORREX_API_ENDPOINT: 'REST',
  ...keySet(
    'ERROR_USER_NOT_SIGNED_IN',
    'ERROR_OFFLINE',
    'ERROR_SIGNED_IN_SKIPPED',
    'ERROR_NO_CODE_RETRIEVED',
    'ERROR_AUTHORIZATION_ERROR',
    'ERROR_REDIRECT_TIMEOUT_ERROR',
    'ERROR_CONNECTION_ERROR',
  ),
} as const;

export const KabroConstants = keySet(
  'KABRO_ERROR_USER_NOT_SIGNED_IN',
  'KABRO_ERROR_OFFLINE',
  'KABRO_ERROR_SIGNED_IN_SKIPPED',
  'KABRO_ERROR_NO_CODE_RETRIEVED',
  'KABRO_ERROR_AUTHORIZATION_ERROR',
  'KABRO_ERROR_REDIRECT_TIMEOUT_ERROR',
  'KABRO_ERROR_CONNECTION_ERROR',
  'KABRO_ERROR_DOC_TYPE_NOT_IMPORTED',
);
export type KabroConstants = ValueOf<typeof KabroConstants>;

export const FORM_FACTOR = '2';
/** "CE" runs in the cloud, "OP" on premises. */
export const SoftwareType = { cloud: 'CE', onPremises: 'OP' } as const;
