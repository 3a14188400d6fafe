/** The navigation library hears the phone's back button itself. */
export const onBackPress =
  (_handler: () => boolean): (() => void) =>
  () => {};
