/** Whose locale and time zone count; written by `SettingsStore` and `DeviceSettingsStore`. */
export const regional: {
  useDeviceLocale: boolean;
  useDeviceTimeZone: boolean;
  /** The locale of the server's configuration; undefined until it is known. */
  serverLocale: string | undefined;
  serverTimeZone: string | undefined;
} = { useDeviceLocale: true, useDeviceTimeZone: true, serverLocale: undefined, serverTimeZone: undefined };
