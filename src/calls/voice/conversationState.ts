/** What a spoken conversation shows, and what the server's messages make of it. */
import { asText, type Fields } from '../../core/read';

export type VoiceChatState =
  'connecting' | 'idle' | 'listening' | 'processing' | 'speaking' | 'error';

export interface TranscriptEntry {
  role: 'user' | 'robot';
  text: string;
}

export interface Conversation {
  state: VoiceChatState;
  interimText: string;
  finalUserText: string;
  /** The current reply, as far as it has come. */
  robotText: string;
  transcript: readonly TranscriptEntry[];
  /** Only the user lifts it. */
  isMutedByUser: boolean;
  /** So that the robot does not hear itself. */
  isMutedForEcho: boolean;
  error: string | null;
  /** Nothing goes on until the user asks for it. */
  isBrokenOff: boolean;
}

export const OPENING: Conversation = {
  state: 'connecting',
  interimText: '',
  finalUserText: '',
  robotText: '',
  transcript: [],
  isMutedByUser: false,
  isMutedForEcho: false,
  error: null,
  isBrokenOff: false,
};

export const isMuted = ({ isMutedByUser, isMutedForEcho }: Conversation) =>
  isMutedByUser || isMutedForEcho;

/** What changes. */
export function hear(before: Conversation, message: Fields): Partial<Conversation> {
  const { state, robotText, finalUserText, transcript } = before;
  const text = asText(message.text) ?? '';
  switch (message.type) {
    case 'vad_start':
      return { state: 'listening', robotText: state === 'listening' ? robotText : '' };
    case 'vad_end':
      return { state: 'processing' };
    case 'stt_interim':
      return { interimText: text };
    case 'stt_final': {
      const noted = text === finalUserText ? transcript : note(transcript, { role: 'user', text });
      return { interimText: '', finalUserText: text, transcript: noted };
    }
    case 'llm_token':
      return { state: 'speaking', robotText: robotText + text };
    case 'tts_start':
      return { state: 'speaking' };
    case 'tts_active':
      return { isMutedForEcho: true };
    case 'state':
      return message.state === 'idle' ? rest(before) : {};
    case 'error':
      return { state: 'error', error: asText(message.message) ?? '语音服务异常' };
    default:
      return {};
  }
}

/** A reply is noted once it is complete; an interrupted one never is. */
export const rest = ({ transcript, robotText }: Conversation): Partial<Conversation> => ({
  state: 'idle',
  transcript: note(transcript, { role: 'robot', text: robotText }),
});

function note(transcript: Conversation['transcript'], entry: TranscriptEntry) {
  const last = transcript.at(-1);
  const isKnown = last?.role === entry.role && last.text === entry.text;
  return entry.text === '' || isKnown ? transcript : [...transcript, entry];
}
