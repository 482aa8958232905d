export { ChatSpeechInput } from "./ChatSpeechInput";
export { canRecordSpeech } from "./SpeechInput";
export { usePhoneSpeech, type VoicePlaybackController } from "./usePhoneSpeech";
export { VoicePlaybackProvider } from "./VoicePlaybackProvider";
