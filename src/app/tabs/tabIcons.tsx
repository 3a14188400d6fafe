/** The tab bar's own icons: outlines while idle, filled while focused. */
import type { ReactNode } from 'react';
import { Circle, G, Path, Rect, Svg } from '../../platform/screen/svg';

export interface TabIconProps {
  color: string;
  focused: boolean;
  size: number;
}

const BUBBLE = 'M20 1.5a18.5 18.5 0 1 1 0 37H3.4a1.2 1.2 0 0 1-1-1.9l3-4.6A18.5 18.5 0 0 1 20 1.5z';
const SMILE_CUT_OUT = 'M11.4 22.6c5 2.6 12.2 2.6 17.2 0-1.8 7.8-15.4 7.8-17.2 0z';

export function HomeTabIcon({ focused, ...look }: TabIconProps) {
  return (
    <Drawing {...look} width={40} height={40} filled={focused}>
      {focused ? (
        <Path fillRule="evenodd" d={BUBBLE + SMILE_CUT_OUT} />
      ) : (
        <>
          <Path d={BUBBLE} />
          <Path d="M12.8 23.4c4 4.4 10.4 4.4 14.4 0" />
        </>
      )}
    </Drawing>
  );
}

/** A circle whose corner towards the middle of the four tiles is squared off. */
const TILE = 'M7 .4a6.6 6.6 0 0 0 0 13.2h6.6V7A6.6 6.6 0 0 0 7 .4z';

export function WorkbenchTabIcon({ focused, ...look }: TabIconProps) {
  const shift = focused ? 0.5 : 2;
  return (
    <Drawing {...look} width={36} height={36} filled={focused}>
      <G transform={`translate(${shift} ${shift})`}>
        {[0, 90, 180, 270].map(angle => (
          <Path key={angle} d={TILE} transform={`rotate(${angle} 16 16)`} />
        ))}
      </G>
    </Drawing>
  );
}

const CARD = 'M11 1.5h19a5 5 0 0 1 5 5v21a5 5 0 0 1-5 5H11a5 5 0 0 1-5-5v-21a5 5 0 0 1 5-5z';
const PERSON_CUT_OUT =
  'M20.5 6.6a5.4 5.4 0 1 0 0 10.8 5.4 5.4 0 0 0 0-10.8zM11.6 27.4h17.8c-1-5-4.7-7.4-8.9-7.4s-7.9 2.4-8.9 7.4z';

export function ContactTabIcon({ color, focused, size }: TabIconProps) {
  return (
    <Drawing color={color} size={size} width={37} height={37} filled={focused}>
      <G transform="translate(0 2)">
        {focused ? (
          <Path fillRule="evenodd" d={CARD + PERSON_CUT_OUT} />
        ) : (
          <>
            <Path d={CARD} />
            <Circle cx={20.5} cy={11.5} r={5} />
            <Path d="M12.5 26.5c1-4.6 4.4-6.6 8-6.6s7 2 8 6.6" />
          </>
        )}
        <Rect x={1.5} y={8.5} width={7} height={3.4} rx={1.7} fill={color} stroke="none" />
        <Rect x={1.5} y={22} width={7} height={3.4} rx={1.7} fill={color} stroke="none" />
      </G>
    </Drawing>
  );
}

export function MineTabIcon({ focused, ...look }: TabIconProps) {
  return (
    <Drawing {...look} width={34} height={38} filled={focused}>
      {focused ? (
        <G transform="translate(0.5 0)">
          <Circle cx={16.5} cy={10} r={9} />
          <Path d="M1 37v-5a10.5 10.5 0 0 1 10.5-10.5h10A10.5 10.5 0 0 1 32 32v5z" />
        </G>
      ) : (
        <G transform="translate(2 0)">
          <Circle cx={15} cy={9.5} r={7.5} />
          <Path d="M1.5 35.5V32A9.5 9.5 0 0 1 11 22.5h8a9.5 9.5 0 0 1 9.5 9.5v3.5" />
        </G>
      )}
    </Drawing>
  );
}

function Drawing(props: {
  color: string;
  size: number;
  width: number;
  height: number;
  filled: boolean;
  children: ReactNode;
}) {
  const { color, size, width, height, filled, children } = props;
  return (
    <Svg
      width={size}
      height={size}
      viewBox={`0 0 ${width} ${height}`}
      fill={filled ? color : 'none'}
      stroke={filled ? 'none' : color}
      strokeWidth={3}
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      {children}
    </Svg>
  );
}
