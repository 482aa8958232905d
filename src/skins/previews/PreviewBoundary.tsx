import { Component, type ReactNode } from "react";

type PreviewBoundaryProps = { onError: (error: unknown) => void; children?: ReactNode };

/** Draws nothing any more once a part of the preview has failed, and tells why. */
export class PreviewBoundary extends Component<PreviewBoundaryProps, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidCatch(error: unknown) {
    this.props.onError(error);
  }

  override render() {
    return this.state.failed ? null : this.props.children;
  }
}
