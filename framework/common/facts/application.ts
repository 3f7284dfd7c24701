export type ApplicationId = 'VOKL' | 'HUX';

/** Which application of the framework runs; written by `ApplicationStore`. */
export const application: { id: ApplicationId; formFactor: string } = { id: 'VOKL', formFactor: '2' };
