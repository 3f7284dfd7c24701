export interface CrmUser {
  // and further columns of the server
  PrimaryKey: string;
  LoginName: string;
  FirstName: string;
  Surname: string;
  LanguageID: string;
  FacilityID: string;
  EmployeeNumber?: string | number;
  WarehouseID?: string;
  WarehouseLocationID?: string;
  RefWarehouseID?: string;
  GlobalFacilityID?: string;
  EMail?: string;
  KVTUserID?: string;
  /** Whether the user may add entries to the start menu. */
  AddShortcuts?: unknown;
}
export interface UserContext {
  User: string;
  LoginName: string;
  UserLanguage: string;
}
export interface Feature {
  FeatureID: string;
  Enabled: boolean;
  ParentFeatureID?: string | null;
}
export interface StartMenuEntry {
  '@attributes': Record<
    'name' | 'description' | 'hotkey' | 'icon' | 'stringgenericid' | 'type' | 'id',
    string
  > & { isUserCreatedShortcut?: boolean };
  filter: { '@attributes': Record<'id' | 'maintableid' | 'maintablename', string> };
  dir: { '@attributes': { path: string } };
}
export interface OrrexApiSettings {
  orrexApiUrl: string;
  orrexApiClientId: string;
  orrexApiClientSecret?: string;
  orrexApiRedirectURL: string;
  orrexApiAuthorizationServer: string;
  connectAuthorize: string;
  connectToken: string;
  tenantID: string;
  endpointUrl: string;
}
export interface KabroConnectionSettings {
  authToken: string;
  url: string;
  isOAuth2: boolean;
}
