/** The orb and all that it opens. It takes touches only where it draws something. */
import { useEffect, useState } from 'react';
import { StyleSheet, useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { keepAwake } from '../../platform/screen/keepAwake';
import { useIsScreenCrowded } from '../../ui/overlays/crowding';
import { Backdrop, Overlay } from '../../ui/overlays/Overlay';
import { useBottomEdge } from '../../ui/screens/useBottomEdge';
import { type AssistantRoute, subjectKey } from '../assistantRoute';
import type { AssistantTrigger } from '../context/input';
import { analyze, setStatus, useAIAssistantStore } from '../store';
import { AIAssistantDetailModal } from './AIAssistantDetailModal';
import { AIFloatingOrb } from './AIFloatingOrb';
import { AIAssistantInputPanel, AIAssistantShortcutPanel } from './panels';
import { MARGIN, restingPlace, shortcutPanelPlace } from './placement';
import { Suggestions } from './Suggestions';
import { shortcutsForSurface } from './shortcuts';

const OUTCOME_SHOWN = 2000;

interface Panel {
  mode: 'input' | 'shortcuts';
  /** It closes on a screen about something else. */
  subject: string;
  prompt: string;
}

/** Without a route it draws nothing, and comes back as it was. */
export function FloatingAIAssistant({ route }: { route: AssistantRoute | null }) {
  const frame = { ...useWindowDimensions(), insets: useSafeAreaInsets() };
  const { status, analyzing, executingAll, detail } = useAIAssistantStore();
  const isCrowded = useIsScreenCrowded();
  const bottomEdge = useBottomEdge();
  const [droppedAt, setDroppedAt] = useState<number>();
  const [panel, setPanel] = useState<Panel>();

  useEffect(() => {
    if (status !== 'success' && status !== 'failure') return;
    const timer = setTimeout(() => setStatus('idle'), OUTCOME_SHOWN);
    return () => clearTimeout(timer);
  }, [status]);

  // It may take two minutes, and an iPhone whose screen goes off ends its requests.
  useEffect(() => (analyzing ? keepAwake('assistant') : undefined), [analyzing]);

  if (!route) return null;
  const subject = subjectKey(route);
  const close = () => setPanel(undefined);
  if (panel && panel.subject !== subject) close();

  const ask = (trigger: AssistantTrigger) => {
    close();
    void analyze(route, trigger);
  };
  const place = restingPlace(frame, droppedAt);
  const busy = analyzing || executingAll;
  return (
    <>
      {!isCrowded && (
        <AIFloatingOrb
          status={status}
          frame={frame}
          place={place}
          busy={busy}
          onDrop={setDroppedAt}
          onPress={press => {
            if (press === 'longPress') ask({ triggerMode: 'long_press' });
            else setPanel({ mode: press === 'tap' ? 'input' : 'shortcuts', subject, prompt: '' });
          }}
        />
      )}
      <Suggestions frame={frame} />
      {panel && (
        <Overlay visible title="AI Assistant" onClose={close} style={styles.layer}>
          {panel.mode === 'input' ? (
            <AIAssistantInputPanel
              value={panel.prompt}
              style={{ margin: MARGIN, marginBottom: MARGIN + bottomEdge }}
              onChangeText={prompt => setPanel({ ...panel, prompt })}
              onSend={() =>
                ask({ triggerMode: 'single_click_input', userPrompt: panel.prompt.trim() })
              }
            />
          ) : (
            <AIAssistantShortcutPanel
              shortcuts={shortcutsForSurface(route.surface, route.hasActiveDocument)}
              style={shortcutPanelPlace(frame, place)}
              onSelect={requestedOperationCode =>
                ask({ triggerMode: 'double_click_shortcut', requestedOperationCode })
              }
            />
          )}
          <Backdrop onPress={close} />
        </Overlay>
      )}
      {detail && <AIAssistantDetailModal detail={detail} busy={busy} />}
    </>
  );
}

const styles = StyleSheet.create({
  layer: { justifyContent: 'flex-end', backgroundColor: 'transparent' },
});
