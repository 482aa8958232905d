/*
 * Renders social avatars and a public image with fixed sample data, after putting a token into the
 * session.
 */
import { useState } from "react";
import { sessionStore } from "@/session/state";
import { ProductPresentationScope } from "@/slots/seam";
import { ProductPage } from "@/ui/kit";
import { SocialAvatar, SocialPublicImage } from "@/ui/media/SocialImages";

/** Images of the social network, which need someone signed in. */
export default function Social() {
  // An initialiser rather than an effect, because it has to run before the images below render for
  // the first time.
  useState(() => sessionStore.setState({ accessToken: "gallery" }));
  return (
    <ProductPresentationScope>
      <ProductPage scroll contentClassName="items-start gap-3 p-6">
        <SocialAvatar actor={{ id: "1", name: "🦊🌿 Lin", avatarRef: "" }} size={56} />
        <SocialAvatar actor={{ id: "2", name: "Wen", avatarRef: "ref 2" }} onPress={() => undefined} />
        <SocialPublicImage attachment={{ id: "7", fileName: "hills.png" }} />
      </ProductPage>
    </ProductPresentationScope>
  );
}
