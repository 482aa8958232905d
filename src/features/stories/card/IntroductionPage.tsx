import { Redirect, useRouter } from "expo-router";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { AppFeedback } from "@/ui/feedback";
import {
  LoadFailure,
  Loading,
  PageFooter,
  PrimaryButton,
  ProductHeader,
  ProductPage,
  ProductSurface,
  ProductText,
  ScrollArea,
  useGoBack,
} from "@/ui/kit";
import { CardCover } from "../shelf/CardCover";
import { withoutMarkup } from "../storyMarks";
import { storyPage } from "../storyPage";
import { useCardData } from "./useCardData";

export const RoleplayIntroductionPage = storyPage(["cardId"], CardIntroduction);

/** What the card says about its character, as its author wrote it. */
function CardIntroduction({ cardId }: { cardId: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const goBack = useGoBack("/theater");
  const page = useCardData({
    key: ["introduction", cardId],
    load: (client) => client.getRoleplayCard({ cardId, includeIntroduction: true }),
  });
  const card = page.data;
  const about = card?.introduction;
  if (page.isGone) return <Redirect href="/theater" />;
  return (
    <ProductPage>
      <ProductHeader title={card?.name ?? t("roleplay.cardIntroduction")} onBack={goBack} />
      <ScrollArea className="flex-1" contentContainerClassName="w-full max-w-[560px] grow self-center gap-4 px-5 pb-8">
        {page.failure !== "" && <LoadFailure inline={card !== undefined} text={page.failure} onRetry={page.reload} />}
        {!card && !page.failure && <Loading />}
        {card && (
          <>
            <View className="w-[46%] self-center pb-2 pt-1">
              <CardCover cardId={cardId} name={card.name} />
            </View>
            <Section title={t("roleplay.characterDescription")} text={about?.description} />
            <ProductSurface className="gap-4 p-4">
              <SectionTitle text={t("roleplay.creatorMetadata")} />
              <Detail label={t("roleplay.createdBy")} text={about?.creator} />
              <Detail label={t("roleplay.characterVersion")} text={about?.characterVersion} />
              <Detail label={t("roleplay.creatorNotes")} text={about?.creatorNotes} />
              <Detail label={t("roleplay.cardTags")} text={about?.tags.join(t("roleplay.tagSeparator"))} />
            </ProductSurface>
            <Section title={t("roleplay.characterPersonality")} text={about?.personality} />
          </>
        )}
      </ScrollArea>
      <PageFooter plain className="w-full max-w-[560px] self-center px-5 pb-4 pt-2">
        <PrimaryButton
          pill
          label={t("roleplay.enterTheater")}
          disabled={!card || page.failure !== ""}
          onPress={() => router.navigate({ pathname: "/theater/[cardId]", params: { cardId } })}
        />
      </PageFooter>
      <AppFeedback {...page.toast} />
    </ProductPage>
  );
}

const SectionTitle = ({ text }: { text: string }) => (
  <ProductText role="label" accessibilityRole="header">
    {text}
  </ProductText>
);

function Section({ title, text = "" }: { title: string; text?: string }) {
  return (
    <ProductSurface className="gap-2 p-4">
      <SectionTitle text={title} />
      <ProductText selectable tone="secondary">
        {withoutMarkup(text)}
      </ProductText>
    </ProductSurface>
  );
}

function Detail({ label, text = "" }: { label: string; text?: string }) {
  return (
    <View className="gap-0.5">
      <ProductText role="caption" tone="muted">
        {label}
      </ProductText>
      <ProductText selectable tone="secondary">
        {withoutMarkup(text)}
      </ProductText>
    </View>
  );
}
