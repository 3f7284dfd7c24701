/** The name and major version of a browser, from the text by which it identifies itself. */
export function browserName({
  userAgent,
  appName,
  appVersion,
}: Pick<Navigator, 'userAgent' | 'appName' | 'appVersion'>): string {
  const [, name, version] =
    /(opera|chrome|safari|firefox|msie|trident(?=\/))\/?\s*(\d+)/i.exec(userAgent) ?? [];
  if (name?.toLowerCase() === 'trident') return `IE ${/\brv[ :]+(\d+)/.exec(userAgent)?.[1] ?? ''}`;
  const [, derived, derivedVersion] = (name === 'Chrome' && /\b(OPR|Edge)\/(\d+)/.exec(userAgent)) || [];
  if (derived) return `${derived.replace('OPR', 'Opera')} ${derivedVersion}`;
  const stated = /version\/(\d+)/i.exec(userAgent)?.[1];
  return name ? `${name} ${stated ?? version}` : `${appName} ${stated ?? appVersion} -?`;
}
