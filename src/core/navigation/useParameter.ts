import { useLocalSearchParams } from "expo-router";

/** A page's parameter, whichever way the address gave it. */
export function useParameter(name: string): string {
  const value = useLocalSearchParams()[name];
  return (Array.isArray(value) ? value[0] : value) ?? "";
}
