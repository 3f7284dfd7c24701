import { PluginUtils } from 'tavrin-common/common/device/PluginUtils';

/** What the company's device management has set on the device. */
declare const managedConfig: ReturnType<typeof PluginUtils.getEmmAppConfig> | undefined;

export async function startBrowserEnvironment(): Promise<void> {
  const given = managedConfig;
  if (given) Object.assign(PluginUtils, { getEmmAppConfig: () => given });
}
