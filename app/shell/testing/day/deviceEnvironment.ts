export const startBrowserEnvironment = async (): Promise<void> => undefined;
