/*
 * Sends the gallery's root address on to `/slots`.
 */
import { Redirect } from "expo-router";

export default function Gallery() {
  return <Redirect href="/slots" />;
}
