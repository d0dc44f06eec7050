import ErrorIcon from "@mui/icons-material/ErrorOutlineRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { Component, type ReactNode } from "react";
import { handleUncaughtError } from "../crash/uncaught_errors.ts";
import { useTranslations } from "../localization/use_translations.ts";
import { ErrorPresenter } from "../model/error_presenter.ts";
import { EmptyState } from "../widget/empty_state.tsx";
import { PageScaffold } from "../widget/page_scaffold.tsx";

interface Props {
  /** Draws what stands in the place of the part that failed, if anything. `retry` brings that part back. */
  fallback?: (error: unknown, retry: () => void) => ReactNode;
  /** `retry` is for what can't fail again in the same way, or it would never end. */
  onFailed?: (retry: () => void) => void;
  children: ReactNode;
}

interface State {
  readonly failure?: { readonly error: unknown };
}

/** A part of the screen that fails to render takes nothing else along. */
export class ErrorBoundary extends Component<Props, State> {
  override state: State = {};

  static getDerivedStateFromError(error: unknown): State {
    return { failure: { error } };
  }

  override componentDidCatch(error: unknown) {
    handleUncaughtError(error);
    this.props.onFailed?.(this.#retry);
  }

  override render() {
    const { failure } = this.state;
    if (!failure) return this.props.children;
    return this.props.fallback?.(failure.error, this.#retry);
  }

  #retry = () => this.setState({ failure: undefined });
}

/** Stands in the place of a page. The back button and the navigation keep working. */
export function BrokenPage({ error, onRetry }: { error: unknown; onRetry: () => void }) {
  const t = useTranslations();
  return (
    <PageScaffold title={ErrorPresenter.presentShortError(t, error)} brand={<span />}>
      <Broken
        error={error}
        action={
          <Button variant="tonal" onClick={onRetry}>
            {t.dialogs.newVersion.tryAgain}
          </Button>
        }
      />
    </PageScaffold>
  );
}

/** Stands in the place of what a dialog or sheet shows. */
export function BrokenOverlay({ error, close }: { error: unknown; close: () => void }) {
  const { common } = useTranslations();
  return (
    // An empty state has room around it for a page.
    <Box sx={{ px: 3, my: -3, overflowWrap: "anywhere" }}>
      <Broken
        error={error}
        action={
          <Button autoFocus variant="tonal" onClick={close}>
            {common.close}
          </Button>
        }
      />
    </Box>
  );
}

function Broken({ error, action }: { error: unknown; action: ReactNode }) {
  const { type, message } = ErrorPresenter.errorToPair(useTranslations(), error);
  return <EmptyState icon={<ErrorIcon />} title={type} message={message} action={action} />;
}
