import { onOpenUrl } from 'platform/links';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { PluginUtils } from 'tavrin-common/common/device/PluginUtils';
import { storedText } from 'tavrin-common/common/storage/LocalStore';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { currentAuthorization } from 'tavrin-common/services/executor/tokenRefresh';
import { SettingsService } from 'tavrin-common/services/SettingsService';
import { WebAPIExecutor } from 'tavrin-common/services/WebAPIExecutor';
import { toPicture } from './logo';

/**
 * An organisation's own colours and logo. Its device management, an address that opens the app and its server may each
 * set them; the last word counts.
 */
const colour = storedText('brandingcolor');
const background = storedText('brandingbackgroundcolor');
/** The logo as a data address; '' stands for the app's own. */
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

/** A colour's name, its hex digits, or rgb() or hsl() of numbers. `CSS.supports` alone also takes var(--x, url(…)). */
const PLAIN_COLOUR = /^(#[\da-f]+|[a-z]+|(rgb|hsl)a?\(([\d\s.,%/+-]|deg)+\))$/i;
const isPlainColour = (value: string): boolean => PLAIN_COLOUR.test(value) && CSS.supports('color', value);

/** Hands the stored colours to the styles. Anything but a plain colour could make the page load something. */
function showColours(): void {
  for (const name of ['brandingcolor', 'brandingbackgroundcolor'] as const) {
    const value = branding[name].get();
    if (value && isPlainColour(value)) document.body.style.setProperty(`--${name}`, value);
  }
}

function apply(): void {
  document.dispatchEvent(new Event('brandingParametersUpdate'));
  showColours();
}

/** The address of the logo that is being fetched. */
let wantedLogo = '';

/** Stores the picture, never its address: that would be asked at every start, and be missing without a network. */
async function keepLogo(source: string): Promise<void> {
  wantedLogo = source;
  const picture = await toPicture(source).catch((error: unknown) =>
    LoggerUtils.warn(`[branding] The logo cannot be kept: ${error}`),
  );
  if (!picture || wantedLogo !== source) return; // another one has come meanwhile
  setLogo(picture);
  apply();
}

function store(name: Name, value: string): void {
  if (name !== 'logourl') {
    if (!isGiven(value) || isPlainColour(value.trim())) branding[name].set(value.trim());
  } else if (isGiven(value)) void keepLogo(value);
  else setLogo('');
}

function setLogo(picture: string): void {
  wantedLogo = '';
  logo.set(picture);
}

function takeFromDeviceManagement(): void {
  const config = PluginUtils.getEmmAppConfig();
  const given = Object.entries(config).filter(([name]) => isName(name));
  if (!given.length) return;
  for (const [name, value] of given) store(name as Name, value);
  apply();
}

/** Takes the branding from an address such as "…?brandingColor=#0c3666&logoUrl=https://…", in any letter case. */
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

/** Asks the server for newer branding. Whatever goes wrong, what is there stays. */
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
        Authorization: currentAuthorization() ?? '',
        ...(hasSession && { 'TavrinCore-LogoutSession': 'true' }),
      },
      zelk: { mode: 'WAIT_FOR_NETWORK', persistInCache: false },
    });
    if (!answer) return; // nothing new
    setLogo(logoOf(answer));
    colour.set(answer.FontColor);
    background.set(answer.BackgroundColor);
    updated.set(answer.UpdatedDATE == null ? null : String(answer.UpdatedDATE));
    apply();
  } catch (error) {
    LoggerUtils.logZelkError('[branding] The server gives none:', error);
  }
}

/** Shows the stored branding and follows its sources. To be called once the device's configuration can be read. */
export function followBranding(): void {
  showColours();
  onOpenUrl(takeFromAddress);
  PluginUtils.onEmmAppConfigChange(takeFromDeviceManagement);
  takeFromDeviceManagement();
  // Just after a sign-in.
  document.addEventListener('checkForUpdatedBrandingParameters', () => void takeFromServer());
}
