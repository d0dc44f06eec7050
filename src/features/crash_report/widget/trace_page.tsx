import RecordIcon from "@mui/icons-material/FiberManualRecordRounded";
import Button from "@mui/material/Button";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { Disconnected } from "../../connection/model/connection_status.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { traceSessionProvider } from "../../log/data/trace_session_notifier.ts";
import { TraceSessionView } from "../../log/widget/trace_session_view.tsx";

/** Offers to catch the problem in a detailed log before it is reported. */
export function TracePage({ close }: { close: () => void }) {
  const connection = useWatch(connectionNotifierProvider.notifier);
  const isDisconnected = useWatch(
    connectionNotifierProvider,
    ({ value: status }) => !status || status instanceof Disconnected,
  );
  const connect = () => {
    void connection.toggleConnection();
    close();
  };
  return (
    <TraceSessionView until={useWatch(traceSessionProvider)} isDisconnected={isDisconnected} onConnect={connect} />
  );
}

export function TraceActions({ onSkip, close }: { onSkip: () => void; close: () => void }) {
  const { trace } = useTranslations().dialogs.crashReport;
  const session = useWatch(traceSessionProvider.notifier);
  if (useWatch(traceSessionProvider)) {
    return (
      <Button key="gotIt" variant="contained" autoFocus onClick={close}>
        {trace.gotIt}
      </Button>
    );
  }
  return (
    <>
      <Button onClick={onSkip}>{trace.skip}</Button>
      <Button variant="contained" autoFocus startIcon={<RecordIcon />} onClick={() => session.start()}>
        {trace.start}
      </Button>
    </>
  );
}
