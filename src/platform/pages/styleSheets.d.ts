/** A page of our own may import a style sheet; the bundler links it. */
declare module '*.css';
