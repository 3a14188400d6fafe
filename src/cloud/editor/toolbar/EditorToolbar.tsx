import { type ReactNode, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';
import { pickPhotos } from '../../../media/pick/pick';
import { discardPickedCopy } from '../../../media/pick/pickedCopy';
import { resolveImageMime } from '../../../media/upload/mimeTypes';
import { uploadFile } from '../../../media/upload/upload';
import {
  type AppTheme,
  showToast,
  sidewaysStrip,
  useAction,
  useDismiss,
  useIsOpen,
  useThemedStyles,
} from '../../../ui';
import type { PageBridge } from '../pageBridge';
import type { Command, PageState } from '../pageMessages';
import { formatEntries } from './entries';
import { LinkForm } from './LinkForm';
import { ToolButton } from './ToolButton';

const HEIGHT = 46;

const NOTHING_YET: PageState = {
  selection: { from: 0, to: 0 },
  active: [],
  possible: [],
  textAlign: 'left',
};

/** The formatting bar. What it opens moves the document down, whose first line may be the one meant. */
export function EditorToolbar({ editor }: { editor: PageBridge }) {
  const styles = useThemedStyles(createStyles);
  const state = useStore(editor.state) ?? NOTHING_YET;
  /** A group by its label, or the link's form with the state in which it was asked for. */
  const [open, setOpen] = useState<{ group?: string; link?: PageState }>({});
  const close = () => setOpen({});
  const run = (command: Command) => {
    editor.send(command);
    close();
  };
  const isOpen = useIsOpen();
  const insertPicture = async () => {
    const url = await uploadPicture();
    if (!url) return;
    if (isOpen()) run({ type: 'set-image', payload: url });
    else showToast('已离开编辑，图片未写入文档');
  };
  const picture = useAction(insertPicture, {
    failureTitle: '插入图片失败',
    failure: '请稍后重试',
  });

  const entries = formatEntries(state);
  const group = entries
    .filter(entry => 'options' in entry)
    .find(({ label }) => label === open.group);
  const { link } = open;
  const isInLink = state.activeLink !== undefined;

  return (
    <>
      <View role="toolbar" style={styles.bar}>
        <Row>
          {entries.map(entry => (
            <ToolButton
              key={entry.label}
              look={entry}
              opensMore={'options' in entry}
              onPress={() => {
                if ('command' in entry) run(entry.command);
                else setOpen(entry === group ? {} : { group: entry.label });
              }}
            />
          ))}
          <ToolButton
            look={{
              label: '链接',
              icon: 'link-variant',
              active: isInLink,
              disabled: !isInLink && state.selection.from === state.selection.to,
            }}
            onPress={() => setOpen({ link: state })}
          />
          <ToolButton
            look={{ label: '图片', icon: 'image-outline', disabled: picture.isBusy }}
            onPress={() => picture.run()}
          />
        </Row>
      </View>

      {(group || link) && (
        <Popover onClose={close}>
          {group && (
            <Row>
              {group.options.map(option => (
                <ToolButton
                  key={option.label}
                  look={option}
                  onPress={() =>
                    group.keepOpen ? editor.send(option.command) : run(option.command)
                  }
                />
              ))}
            </Row>
          )}
          {link && (
            <LinkForm
              address={link.activeLink}
              onApply={href =>
                run({ type: 'set-link', payload: { href, selection: link.selection } })
              }
              onCancel={close}
            />
          )}
        </Popover>
      )}
    </>
  );
}

/** Below the bar. A press on the document beneath it only closes it. */
function Popover({ onClose, children }: { onClose(): void; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  useDismiss(true, onClose);
  return (
    <>
      <View style={styles.popover}>{children}</View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="关闭操作菜单"
        onPress={onClose}
        style={styles.rest}
      />
    </>
  );
}

function Row({ children }: { children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return (
    <ScrollView
      {...sidewaysStrip}
      keyboardShouldPersistTaps="always"
      contentContainerStyle={styles.row}
    >
      {children}
    </ScrollView>
  );
}

/** Resolves to its address, or to nothing when none was picked. */
async function uploadPicture(): Promise<string | undefined> {
  const [photo] = await pickPhotos({ limit: 1 });
  if (!photo) return undefined;
  const { uri, fileName: name, mimeType } = photo;
  const type = mimeType ?? resolveImageMime(name);
  return uploadFile({ uri, name, type }).finally(() => discardPickedCopy(uri));
}

const createStyles = ({ colors, shadows, spacing }: AppTheme) => {
  const strip = {
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: colors.border.default,
    backgroundColor: colors.surface.primary,
  };
  return StyleSheet.create({
    bar: { ...strip, height: HEIGHT },
    row: { alignItems: 'center', gap: 2, height: HEIGHT - 1, paddingHorizontal: spacing.space2 },
    popover: { ...strip, ...shadows.low, zIndex: 2 },
    rest: { position: 'absolute', top: HEIGHT, right: 0, bottom: 0, left: 0, zIndex: 1 },
  });
};
