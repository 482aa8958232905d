/*
 * Visits each page of the app's shell in one signed-in session and collects what is wrong with it.
 * The addresses come from the route files themselves, so a new page is covered without a change
 * here, unless it needs an id that isn't prepared. Faults are gathered for each route and compared
 * only at the end, so one run shows them all.
 */
import { globSync } from "node:fs";
import type { Page } from "@playwright/test";
import { characterCard } from "../server/demo/stories";
import { button, expect, ordersTrouble, test } from "./fixtures";
import { signIn } from "./openChat";

/** These addresses have no page yet. */
const EMPTY = ["/feed", "/personas"];

/** The faults of a page: no text, buttons without a name, texts that are cut off or contain a programming error. */
const faults = (page: Page) =>
  page.evaluate(() => {
    const pressable = "[role=button], [role=switch], [role=tab], [role=checkbox], [role=radio], input, textarea";
    const isSeen = (element: Element) => element.checkVisibility({ visibilityProperty: true, opacityProperty: true });
    // An empty aria-label counts as no name even if there is text, because ?? passes on only when
    // the attribute is missing.
    const nameOf = (element: Element) =>
      element.getAttribute("aria-label") ?? element.getAttribute("placeholder") ?? element.textContent;
    const isScrolled = (element: Element | null): boolean =>
      element !== null &&
      ((element.scrollWidth > element.clientWidth && /auto|scroll/.test(getComputedStyle(element).overflowX)) ||
        isScrolled(element.parentElement));
    const isCut = (element: Element) => {
      const { left, right } = element.getBoundingClientRect();
      // Text counts as cut off if it starts inside the window and ends more than one pixel
      // outside, unless something around it scrolls sideways. At a width of 320, a right edge at
      // 322 is a fault and 321 is not.
      return left < innerWidth && right > innerWidth + 1 && !isScrolled(element.parentElement);
    };
    const all = [...document.querySelectorAll("#root *")].filter(isSeen);
    // Only elements without children, so that a text isn't reported again for everything around
    // it.
    const words = all.filter(({ children, textContent }) => children.length === 0 && textContent?.trim());
    return [
      ...(words.length === 0 ? ["nothing"] : []),
      ...all.filter((one) => one.matches(pressable) && !nameOf(one)?.trim()).map(({ outerHTML }) => outerHTML),
      ...words.filter(isCut).map((one) => `cut off: ${one.textContent}`),
      ...words.filter((one) => /undefined|\bNaN\b|\[object |\{\{/.test(one.textContent)).map((one) => one.textContent),
    ];
  });

// The narrowest phones that are sold.
test.use({ locale: "zh-CN", colorScheme: "dark", viewport: { width: 320, height: 640 } });

test("each address opens a page on which everything has a name and its place", async ({ page, server }) => {
  // Some pages are opened without the thing that they show, and tell the user so.
  ordersTrouble();
  const { control } = server;
  control.publishSettings({ contact: { showSocialEntry: true, showBeingSkillEntry: true, shapeEnabled: true } });
  const { userId, ...account } = control.createAccount({ preferred_name: "Ada" });
  const ben = control.createAccount({ preferred_name: "Ben" }).userId;
  const beingId = control.addBeing(userId, { name: "Mira" }).id;
  const ids: Record<string, string> = {
    beingId,
    being_id: beingId,
    chatId: control.addChat(userId, beingId, ["Hello", "Hi!"]).id,
    cardId: control.addRoleplayCard(userId, characterCard("night-train")),
    skinId: control.wearSkin(userId, "Moss", { "skin.tsx": 'export * from "./index";' }),
    slug: "kestin",
  };
  const records: Record<string, string> = {
    "/phone/post": String(control.publishPost(ben, "A quiet morning")),
    "/phone/profile": `actor-${ben}`,
    "/phone/social-chat": control.befriend(userId, ben),
  };
  await signIn(page, server, account);
  await page.goto("/");
  await button(page, "Mira").first().waitFor();

  const found: Record<string, string[]> = {};
  for (const file of globSync("**/*.tsx", { cwd: "src/routes/(shell)", exclude: ["**/_layout.tsx"] })) {
    // Drops the groups in brackets and the file ending: "(tabs)/chat/[chatId]/index.tsx" would
    // become "/chat/[chatId]".
    const route = `/${file}`.replace(/\/\([^)]*\)|(\/index)?\.tsx$/g, "");
    // A name in square brackets needs an entry in ids, or the address would contain "undefined".
    const path = route.replace(/\[(\w+)\]/g, (_, name: string) => ids[name]!) || "/";
    const address = `${path}?${new URLSearchParams({ ...ids, id: records[route] ?? "" })}`;
    // Moves on without a reload, so the app keeps its state. pushState doesn't fire popstate
    // itself, hence the event.
    await page.evaluate((to) => {
      history.pushState(null, "", to);
      dispatchEvent(new PopStateEvent("popstate", { state: null }));
    }, address);
    if (EMPTY.includes(route)) continue;
    const isWell = () => faults(page).then((now) => (found[route] = now).length === 0);
    // Pages may still be loading, so the faults are counted again until none are left. A timeout
    // is swallowed here, and the last faults stay in found.
    await expect
      .poll(isWell, { timeout: 5_000 })
      .toBe(true)
      .catch(() => undefined);
    if (found[route]?.length === 0) delete found[route];
  }
  expect(found).toEqual({});
});
