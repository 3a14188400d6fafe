/** The theme's colours for what the app doesn't draw itself. */
export interface SystemColors {
  scheme: 'light' | 'dark';
  /** The scheme is the device's, and changes with it. */
  followsDevice: boolean;
  background: string;
  surface: string;
  selected: string;
  text: string;
  'text-secondary': string;
  border: string;
  accent: string;
  danger: string;
}
