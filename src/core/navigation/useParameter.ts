import { useLocalSearchParams } from "expo-router";

/** A page's parameter as a text, also when the router gives a list. */
export function useParameter(name: string): string {
  const value = useLocalSearchParams()[name];
  return (Array.isArray(value) ? value[0] : value) ?? "";
}
