import AppsIcon from "@mui/icons-material/AppsRounded";
import ClearAllIcon from "@mui/icons-material/ClearAllRounded";
import ErrorIcon from "@mui/icons-material/ErrorOutlineRounded";
import FilterIcon from "@mui/icons-material/FilterListRounded";
import InboxIcon from "@mui/icons-material/InboxRounded";
import LinkOffIcon from "@mui/icons-material/LinkOffRounded";
import Box from "@mui/material/Box";
import CircularProgress from "@mui/material/CircularProgress";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import Typography from "@mui/material/Typography";
import { type ReactNode, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { ByteFormatter } from "../../../core/utils/format/byte_formatter.ts";
import { SearchField } from "../../../core/widget/inputs/search_field.tsx";
import { LazyList } from "../../../core/widget/lists/lazy_list.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import type { Connection, ConnectionList } from "../../../korvanecore/generated/kcore/connections_pb.ts";
import { errorText } from "../../../korvanecore/rpc_texts.ts";
import { SwitchPreferenceWidget } from "../../common/widget/switch_preference_widget.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { connectionMatches } from "../model/connection_texts.ts";
import { connectionsNotifierProvider } from "../notifier/connections_notifier.ts";
import { ConnectionTile } from "../widget/connection_tile.tsx";
import { RouteTestCard } from "../widget/route_test_card.tsx";

/** What goes through the tunnel right now, and which way. */
export default function ConnectionsPage() {
  const t = useTranslations().pages.connections;
  const app = useContainer();
  const { kind, value: list, error } = useWatch(connectionsNotifierProvider);
  const [query, setQuery] = useState("");

  const close = async (id?: string) => {
    const outcome = await app.read(connectionsNotifierProvider.notifier).close(id);
    if (outcome.ok) return;
    app.read(inAppNotificationControllerProvider).showErrorToast(t.closeFailed({ message: outcome.failure }));
  };
  return (
    <PageScaffold
      title={t.title}
      actions={
        !!list?.connections.length && (
          <Tooltip title={t.closeAll}>
            <IconButton edge="end" onClick={() => close()}>
              <ClearAllIcon />
            </IconButton>
          </Tooltip>
        )
      }
    >
      <RouteTestCard />
      <Section>
        <SwitchPreferenceWidget
          icon={<AppsIcon />}
          title={t.showPrograms}
          subtitle={t.showProgramsMsg}
          preference={ConfigOptions.findProcess}
        />
      </Section>
      <Box sx={{ flex: "none", pt: 2 }}>
        <SearchField icon={<FilterIcon />} hint={t.filter} value={query} onChange={setQuery} />
      </Box>
      {kind === "error" ? (
        <Message icon={<ErrorIcon />}>{t.error({ message: errorText(error) })}</Message>
      ) : list ? (
        <Connections list={list} query={query} onClose={close} />
      ) : kind === "loading" ? (
        <CircularProgress sx={{ m: "32px auto" }} />
      ) : (
        <Message icon={<LinkOffIcon />}>{t.notRunning}</Message>
      )}
    </PageScaffold>
  );
}

interface ConnectionsProps {
  list: ConnectionList;
  query: string;
  onClose: (id: string) => void;
}

function Connections({ list, query, onClose }: ConnectionsProps) {
  const t = useTranslations().pages.connections;
  const shown = list.connections.filter((connection) => connectionMatches(connection, query));
  return (
    <>
      <Typography
        variant="bodyMedium"
        color="textSecondary"
        sx={{ px: 2, py: 1.5, fontVariantNumeric: "tabular-nums" }}
      >
        {t.count({ n: shown.length })}
        {"  ·  "}
        <bdi>↑ {ByteFormatter.size(list.uploadTotal)}</bdi>
        {"  "}
        <bdi>↓ {ByteFormatter.size(list.downloadTotal)}</bdi>
      </Typography>
      {shown.length === 0 && <Message icon={<InboxIcon />}>{t.empty}</Message>}
      <LazyList items={shown} keyOf={idOf} rowHeight={120} gap={8}>
        {(connection) => <ConnectionTile connection={connection} onClose={() => onClose(connection.id)} />}
      </LazyList>
    </>
  );
}

const idOf = ({ id }: Connection) => id;

function Message({ icon, children }: { icon: ReactNode; children: ReactNode }) {
  return (
    <Box sx={message}>
      {icon}
      <Typography color="textSecondary">{children}</Typography>
    </Box>
  );
}

const message = {
  display: "grid",
  justifyItems: "center",
  gap: 1.5,
  p: 4,
  textAlign: "center",
  overflowWrap: "anywhere",
  color: "outline",
  "& > svg": { fontSize: 40 },
};
