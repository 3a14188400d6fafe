/** The most bytes that the object storage takes as one file. */
export const LARGEST_OBJECT = 1024 ** 3;

/** The most bytes of a picture that it makes a smaller one of. */
export const LARGEST_TO_SHRINK = 20_000_000;
