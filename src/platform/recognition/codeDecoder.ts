/** A phone's decoder is part of the app. */
export function prepareDecoder(): void {}
