/*
 * Catches what a page throws while React renders or commits it, and draws `BrokenPage` instead.
 * The error sets `failure` for the next render and is passed to `handleUncaughtError`. The retry
 * button clears `failure`, so the children mount anew with fresh state, and a repeated error takes
 * the same path again.
 */
import ErrorIcon from "@mui/icons-material/ErrorOutlineRounded";
import Button from "@mui/material/Button";
import { Component, type ReactNode } from "react";
import { handleUncaughtError } from "../crash/uncaught_errors.ts";
import { useTranslations } from "../localization/use_translations.ts";
import { ErrorPresenter } from "../model/error_presenter.ts";
import { EmptyState } from "../widget/empty_state.tsx";
import { PageScaffold } from "../widget/page_scaffold.tsx";

interface State {
  /**
   * The wrapping object marks the failure, so even `throw undefined` leads to the error page and
   * not back to the children.
   */
  readonly failure?: { readonly error: unknown };
}

/** Shows an error in place of a page that fails to render. The back button and the navigation keep working. */
export class PageErrorBoundary extends Component<{ children: ReactNode }, State> {
  override state: State = {};

  static getDerivedStateFromError(error: unknown): State {
    return { failure: { error } };
  }

  /**
   * Reporting is a side effect, so it happens after the commit; `getDerivedStateFromError` runs
   * during rendering and has to stay pure.
   */
  override componentDidCatch(error: unknown) {
    handleUncaughtError(error);
  }

  override render() {
    const { failure } = this.state;
    return failure ? (
      <BrokenPage error={failure.error} onRetry={() => this.setState({ failure: undefined })} />
    ) : (
      this.props.children
    );
  }
}

function BrokenPage({ error, onRetry }: { error: unknown; onRetry: () => void }) {
  const t = useTranslations();
  const { type, message = "" } = ErrorPresenter.errorToPair(t, error);
  return (
    <PageScaffold title={type} brand={<span />}>
      <EmptyState
        icon={<ErrorIcon />}
        title={type}
        message={message}
        action={
          <Button variant="tonal" onClick={onRetry}>
            {t.dialogs.newVersion.tryAgain}
          </Button>
        }
      />
    </PageScaffold>
  );
}
