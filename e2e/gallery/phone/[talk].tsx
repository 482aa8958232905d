import { useLocalSearchParams } from "expo-router";
import { PhoneTalk, phoneTalks } from "../../fixtures-data/phoneTalks";

/** Every kind of message in the phone, in every state. */
export default function Talk() {
  const { talk } = useLocalSearchParams<{ talk: string }>();
  const lines = phoneTalks[talk];
  return lines ? <PhoneTalk talk={lines} /> : null;
}
