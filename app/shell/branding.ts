import { onOpenUrl } from 'platform/links';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { PluginUtils } from 'tavrin-common/common/device/PluginUtils';
import { storedText } from 'tavrin-common/common/storage/LocalStore';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { SettingsService } from 'tavrin-common/services/SettingsService';
import { WebAPIExecutor } from 'tavrin-common/services/WebAPIExecutor';
import { toPicture } from './logo';

/**
 * An organisation's own colours and logo. Its device management, an address that opens the app and its server may each
 * set them; the last word counts.
 */
const colour = storedText('brandingcolor');
const background = storedText('brandingbackgroundcolor');
/** '': the app's own. */
const logo = storedText('logourl');
const branding = { brandingcolor: colour, brandingbackgroundcolor: background, logourl: logo };
type Name = keyof typeof branding;
const isName = (name: string): name is Name => Object.hasOwn(branding, name);

const updated = storedText('brandingLastUpdateDate');
/** This application's number at the branding service. */
const APP_ID = 9;

interface ServerBranding {
  readonly ImageData?: string | null;
  readonly ImageSuffix?: string | null;
  readonly FontColor?: string | null;
  readonly BackgroundColor?: string | null;
  readonly UpdatedDATE?: string | number | null;
}

const isGiven = (value: unknown): boolean =>
  !StringUtils.isNullOrEmptyOrNULLString(value) && value !== 'undefined';

/** Styles get colours only: anything else could make the page load something. */
function showColours(): void {
  for (const name of ['brandingcolor', 'brandingbackgroundcolor'] as const) {
    const value = branding[name].get();
    if (value && CSS.supports('color', value)) document.body.style.setProperty(`--${name}`, value);
  }
}

function apply(): void {
  document.dispatchEvent(new Event('brandingParametersUpdate'));
  showColours();
}

/** A logo from elsewhere has to be there without a network, too. */
async function keepLogo(source: string): Promise<void> {
  const picture = await toPicture(source).catch((error: unknown) =>
    LoggerUtils.warn(`[branding] The logo cannot be kept: ${error}`),
  );
  if (!picture || logo.get() !== source) return; // another one has come meanwhile
  logo.set(picture);
  apply();
}

function store(name: Name, value: string): void {
  branding[name].set(value);
  if (name === 'logourl' && isGiven(value)) void keepLogo(value);
}

function takeFromDeviceManagement(): void {
  const config = PluginUtils.getEmmAppConfig();
  const given = Object.entries(config).filter(([name]) => isName(name));
  if (!given.length) return;
  for (const [name, value] of given) store(name as Name, value);
  apply();
}

/** "…?brandingColor=#0c3666&logoUrl=https://…", in any letter case. */
export function takeFromAddress(url: string): void {
  let query: string | undefined;
  try {
    query = decodeURIComponent(url).split('?')[1];
  } catch {
    // not encoded as an address should be
  }
  if (query === undefined) {
    LoggerUtils.warn('[branding] The address that opened the app makes no sense');
    return;
  }
  const pairs = query.split('&').map((pair) => pair.split('='));
  const given = pairs.map(([name = '', value = '']) => [name.toLowerCase(), value] as const);
  if (!given.some(([name]) => isName(name))) return;
  for (const [name, value] of given) if (isName(name)) store(name, value);
  apply();
}

function logoOf({ ImageData, ImageSuffix }: ServerBranding): string {
  if (!isGiven(ImageData)) return '';
  if (ImageSuffix?.toLowerCase() !== 'svg') return `data:image/png;base64,${ImageData}`;
  const bytes = Uint8Array.from(atob(String(ImageData)), (character) => character.charCodeAt(0));
  return `data:image/svg+xml;utf8,${encodeURIComponent(new TextDecoder().decode(bytes))}`;
}

/** Whatever goes wrong, what is there stays. */
export async function takeFromServer(): Promise<void> {
  const endpoint = await SettingsService.getEndpointUrl();
  if (!isGiven(endpoint)) return apply();
  const since = updated.get();
  const hasSession = await SettingsService.getTavrinCoreHeader();
  try {
    const answer = await WebAPIExecutor.getRawRequest<ServerBranding | null>({
      urlResource: '/Branding/getBrandingByAppIdAndDateTime',
      data: { AppID: APP_ID, DateTime: isGiven(since) ? since : 0 },
      headers: {
        Authorization: UserLocalStorage.authToken.get() ?? '',
        ...(hasSession && { 'TavrinCore-LogoutSession': 'true' }),
      },
      zelk: { mode: 'ONLY_FROM_NETWORK', persistInCache: false },
    });
    if (!answer) return; // nothing new
    logo.set(logoOf(answer));
    colour.set(answer.FontColor);
    background.set(answer.BackgroundColor);
    updated.set(answer.UpdatedDATE == null ? null : String(answer.UpdatedDATE));
    apply();
  } catch (error) {
    LoggerUtils.logZelkError('[branding] The server gives none:', error);
  }
}

/** Once the device's own configuration can be read. */
export function followBranding(): void {
  showColours();
  onOpenUrl(takeFromAddress);
  PluginUtils.onEmmAppConfigChange(takeFromDeviceManagement);
  takeFromDeviceManagement();
  // Just after a sign-in.
  document.addEventListener('checkForUpdatedBrandingParameters', () => void takeFromServer());
}
