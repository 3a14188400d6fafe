/** The base colours of the light theme. Screens take colours from the theme, by their role. */
export const palette = {
  white: '#FFFFFF',
  ink: { 950: '#101214', 900: '#1B1E22', 700: '#45484D', 500: '#6A6F76', 400: '#A4A9B0' },
  neutral: { 100: '#EBEDF0', 75: '#F4F5F7', 50: '#F7F8FA' },
  border: '#E6E8EB',
  borderStrong: '#8D949D',
  accent: '#339CFF',
  accentPressed: '#1E86E8',
  accentSoft: '#E9F4FF',
  accentOnLight: '#0B6BCB',
  success: '#168A4A',
  successSoft: '#EEF9F2',
  warning: '#B96A05',
  warningSoft: '#FFF7EA',
  danger: '#D92D20',
  dangerPressed: '#B42318',
  dangerSoft: '#FEF2F1',
  overlay: 'rgba(16, 18, 20, 0.45)',
  scrimStrong: 'rgba(16, 18, 20, 0.72)',
  sentBubble: '#d3e2f8',
} as const;

const { white, ink, neutral } = palette;

export const lightColors = {
  background: {
    canvas: white,
    grouped: neutral[75],
    subtle: neutral[50],
    selected: neutral[100],
    accentSoft: palette.accentSoft,
  },
  surface: { primary: white },
  text: {
    primary: ink[900],
    secondary: ink[700],
    tertiary: ink[500],
    disabled: ink[400],
    inverse: white,
    danger: palette.danger,
  },
  icon: { primary: ink[900], secondary: ink[500], disabled: ink[400], inverse: white },
  action: {
    primary: ink[900],
    primaryPressed: ink[950],
    accent: palette.accent,
    accentPressed: palette.accentPressed,
    danger: palette.danger,
    dangerPressed: palette.dangerPressed,
  },
  border: {
    default: palette.border,
    strong: palette.borderStrong,
    focus: palette.accent,
    error: palette.danger,
  },
  status: {
    success: palette.success,
    successSoft: palette.successSoft,
    warning: palette.warning,
    warningSoft: palette.warningSoft,
    danger: palette.danger,
    dangerSoft: palette.dangerSoft,
  },
  overlay: { default: palette.overlay, strong: palette.scrimStrong },
  chat: { sentBubble: palette.sentBubble, receivedBubble: white },
};

export type ThemeColors = {
  [Group in keyof typeof lightColors]: {
    [Token in keyof (typeof lightColors)[Group]]: string;
  };
};

export const darkColors: ThemeColors = {
  background: {
    canvas: '#101214',
    grouped: '#0A0B0D',
    subtle: '#1E2124',
    selected: '#2A2E32',
    accentSoft: '#14293D',
  },
  surface: { primary: '#181A1D' },
  text: {
    primary: '#F1F3F5',
    secondary: '#C5C9CE',
    tertiary: '#959BA3',
    disabled: '#62676E',
    inverse: ink[950],
    danger: '#FF7468',
  },
  icon: { primary: '#F1F3F5', secondary: '#959BA3', disabled: '#62676E', inverse: ink[950] },
  action: {
    primary: '#F1F3F5',
    primaryPressed: '#D3D7DB',
    accent: '#57AEFF',
    accentPressed: palette.accent,
    danger: '#FF7468',
    dangerPressed: '#EF5A4D',
  },
  border: { default: '#26292D', strong: '#666C75', focus: '#57AEFF', error: '#FF7468' },
  status: {
    success: '#4CC585',
    successSoft: '#122C1F',
    warning: '#F0A93F',
    warningSoft: '#33240D',
    danger: '#FF7468',
    dangerSoft: '#3A1A18',
  },
  overlay: { default: 'rgba(0, 0, 0, 0.6)', strong: 'rgba(0, 0, 0, 0.8)' },
  chat: { sentBubble: '#1F3B55', receivedBubble: '#24272B' },
};

/** Call and media screens look the same in both themes. */
export const immersiveColors = {
  background: darkColors.background.canvas,
  /** Behind moving pictures. */
  video: '#000000',
  surface: '#24272B',
  surfacePressed: '#32363B',
  text: white,
  textMuted: '#A9AFB7',
  border: '#3A3F45',
  accent: palette.accent,
  danger: palette.danger,
  success: palette.success,
  overlay: palette.overlay,
} as const;

/** The panel above the finger that holds to talk, in both themes. */
export const recordingColors = {
  panel: 'rgba(45, 45, 45, 0.94)',
  wave: '#7BE188',
  cancelPanel: 'rgba(88, 52, 52, 0.96)',
  cancelText: '#FFB5B5',
} as const;
