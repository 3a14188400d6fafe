import { ChoiceHost } from './choose';
import { ToastHost } from './showToast';

/** Stands once, above all screens: here `showToast` and `choose` show. */
export function OverlayHost() {
  return (
    <>
      <ToastHost />
      <ChoiceHost />
    </>
  );
}
