/** The most bytes that the object storage takes as one file. */
export const LARGEST_OBJECT = 1024 ** 3;
