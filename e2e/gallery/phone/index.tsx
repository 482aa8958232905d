import { Link } from "expo-router";
import { ScrollView } from "react-native";
import { phoneTalks } from "../../fixtures-data/phoneTalks";

export default function PhoneTalks() {
  return (
    <ScrollView style={{ flex: 1 }} contentContainerStyle={{ padding: 20 }}>
      {Object.keys(phoneTalks).map((name) => (
        <Link key={name} href={`/phone/${name}`}>
          {name}
        </Link>
      ))}
    </ScrollView>
  );
}
