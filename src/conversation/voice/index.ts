export { ChatSpeechInput } from "./ChatSpeechInput";
export type { SpeechPlaybackState } from "./phoneSpeech";
export { canRecordSpeech, SpeechInput } from "./SpeechInput";
export { usePhoneSpeech, type VoicePlaybackController } from "./usePhoneSpeech";
export { VoicePlaybackProvider } from "./VoicePlaybackProvider";
