/** The toolbar's own pictures. */
import type { ReactNode } from 'react';
import { Circle, G, Path, Rect, Svg } from '../../platform/screen/svg';
import { Icon, type IconName } from '../../ui/icons/Icon';

export interface ToolIconProps {
  size: number;
  color: string;
}

/** For a tool whose picture is one of the kit's. */
export const glyph = (name: IconName) => (props: ToolIconProps) => <Icon name={name} {...props} />;

const outline =
  (lines: ReactNode) =>
  ({ size, color }: ToolIconProps) => (
    <Svg width={size} height={size} viewBox="0 0 44 44" aria-hidden>
      <G fill="none" stroke={color} strokeWidth={3} strokeLinecap="round" strokeLinejoin="round">
        {lines}
      </G>
    </Svg>
  );

export const PhotoIcon = outline(
  <>
    <Rect x={2} y={5} width={40} height={34} rx={3} />
    <Circle cx={13} cy={15} r={3} />
    <Path d="M10 39 29 20l13 12" />
  </>,
);

export const CameraIcon = outline(
  <>
    <Path d="M5 11h8l4-6h10l4 6h8a3 3 0 0 1 3 3v22a3 3 0 0 1-3 3H5a3 3 0 0 1-3-3V14a3 3 0 0 1 3-3Z" />
    <Circle cx={22} cy={24} r={8} />
  </>,
);

export const LocationIcon = outline(
  <>
    <Path d="M22 36C14 28 8 23 8 16a14 14 0 0 1 28 0c0 7-6 12-14 20ZM9 42h26" />
    <Circle cx={22} cy={16} r={4.5} />
  </>,
);

export const FileIcon = outline(
  <Path d="M22 38H5a3 3 0 0 1-3-3V8a3 3 0 0 1 3-3h11l5 6h17a3 3 0 0 1 3 3v7M35 27v13m-6.5-6.5h13" />,
);

export const CallIcon = outline(
  <>
    <Path d="M5 7h7l4 10-5 4c2 5 7 10 12 12l4-5 10 4v7a3 3 0 0 1-3 3C17 41 3 27 2 10a3 3 0 0 1 3-3Z" />
    <Rect x={24} y={5} width={12} height={11} rx={2} />
    <Path d="m36 10.5 6-4v8Z" />
  </>,
);

export const ScheduleIcon = outline(
  <>
    <Rect x={4} y={7} width={36} height={34} rx={3} />
    <Path d="M14 2v10M30 2v10M14 26l6 6 11-11" />
  </>,
);
