declare module 'virtual:cultures' {
  /** The function that runs each culture's file, by the culture's name. */
  const files: Readonly<Record<string, () => Promise<unknown>>>;
  export default files;
}
