import type { PresentationColors } from "./types";

/** A clear night at sea, lit by one lantern. */
export const night: Partial<PresentationColors> = {
  surface: "#0E1729",
  surfaceRaised: "#1A2740",
  soft: "#21304E",
  hover: "#2B3D60",
  ink: "#F1F4FA",
  secondary: "#C0CBDF",
  muted: "#A3B1CB",
  border: "#33456A",
  accent: "#F7B985",
  accentSolid: "#B04A2E",
  onAccent: "#FFFFFF",
  accentSoft: "#43343C",
  selection: "#5A5F80",
  success: "#7FD0A6",
  successSoft: "#1D3A3B",
  info: "#8FCBE4",
  infoSoft: "#1B3851",
  warning: "#F0BE6A",
  danger: "#FF9D92",
  dangerSoft: "#47303F",
  overlay: "#060A14B3",
  mediaScrim: "#0E1729B8",
  shadow: "#000000",
};
