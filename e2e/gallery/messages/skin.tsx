import { BuiltinPreviewContext } from "@/slots/seam";
import Talk from "./talk";

/** The same talk where the slot frames the bubbles itself, as it does in every skin that starts from it. */
export default function Skin() {
  return (
    <BuiltinPreviewContext value>
      <Talk />
    </BuiltinPreviewContext>
  );
}
