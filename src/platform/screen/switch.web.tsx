import type { SwitchProps } from 'react-native';

/** A browser has none of its own: this one only shows, the row that it stands in takes the taps. */
export function Switch(props: SwitchProps & { trackColor: { false: string; true: string } }) {
  const transition = '160ms ease-out';
  return (
    <div
      style={{
        width: 46,
        height: 28,
        borderRadius: 14,
        background: props.value ? props.trackColor.true : props.trackColor.false,
        transition: `background ${transition}`,
      }}
    >
      <div
        style={{
          width: 24,
          height: 24,
          borderRadius: 12,
          background: '#FFFFFF',
          boxShadow: '0 1px 3px rgba(0, 0, 0, 0.25)',
          transform: `translate(${props.value ? 20 : 2}px, 2px)`,
          transition: `transform ${transition}`,
        }}
      />
    </div>
  );
}
