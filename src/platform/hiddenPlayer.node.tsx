/** Makes no sound. */
export const PhoneSpeechPlayer = () => null;
