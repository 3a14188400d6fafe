import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { APP_CONFIG } from '../core/config';
import { BottomSheet } from '../ui/overlays/BottomSheet';
import { lazyScreen } from '../ui/screens/lazyScreen';
import { spacing } from '../ui/theme/theme';

/** Brings the query cache and the HTML reader, which signing in can do without. */
const AgreementText = lazyScreen(async () => (await import('./AgreementText')).AgreementText, View);

const { serviceAgreement, privacyAgreement } = APP_CONFIG.articles;
const AGREEMENTS = {
  service: { title: '用户协议', article: serviceAgreement },
  privacy: { title: '隐私政策', article: privacyAgreement },
};

export type AgreementKind = keyof typeof AGREEMENTS;

export function AgreementSheet({ kind, onClose }: { kind: AgreementKind | null; onClose(): void }) {
  // The text stays while the sheet closes.
  const [shown, setShown] = useState(kind ?? 'service');
  if (kind && kind !== shown) setShown(kind);
  const agreement = AGREEMENTS[shown];
  const [title, setTitle] = useState<string>();

  return (
    <BottomSheet visible={kind !== null} title={title || agreement.title} onClose={onClose}>
      <ScrollView>
        <View style={{ minHeight: 240, padding: spacing.space4 }}>
          <AgreementText id={agreement.article} onTitle={setTitle} />
        </View>
      </ScrollView>
    </BottomSheet>
  );
}
