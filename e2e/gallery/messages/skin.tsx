import { BuiltinPreviewContext } from "@/slots/seam";
import Talk from "./talk";

/** The same conversation, but the slot draws the bubbles' frames itself, as in every skin that is a copy of it. */
export default function Skin() {
  return (
    <BuiltinPreviewContext value>
      <Talk />
    </BuiltinPreviewContext>
  );
}
