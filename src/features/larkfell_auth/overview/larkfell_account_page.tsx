import LogoutIcon from "@mui/icons-material/LogoutRounded";
import OpenInNewIcon from "@mui/icons-material/OpenInNewRounded";
import PersonIcon from "@mui/icons-material/PersonRounded";
import RefreshIcon from "@mui/icons-material/RefreshRounded";
import Avatar from "@mui/material/Avatar";
import Button from "@mui/material/Button";
import Card from "@mui/material/Card";
import CardContent from "@mui/material/CardContent";
import CircularProgress from "@mui/material/CircularProgress";
import IconButton from "@mui/material/IconButton";
import ListItem from "@mui/material/ListItem";
import ListItemAvatar from "@mui/material/ListItemAvatar";
import ListItemText from "@mui/material/ListItemText";
import Stack from "@mui/material/Stack";
import Typography from "@mui/material/Typography";
import { webAddresses } from "../../../core/model/web_addresses.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { uriUtilsProvider } from "../../../core/utils/device/uri_utils.ts";
import { PullToRefresh } from "../../../core/widget/lists/pull_to_refresh.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { lineNames } from "../data/import_subscriptions.ts";
import { LarkfellSubscription } from "../model/larkfell_subscription.ts";
import { larkfellTexts } from "../model/larkfell_texts.ts";
import { logOut, subscriptionsProvider } from "../notifier/account.ts";
import { ErrorBox } from "../widget/error_box.tsx";
import { Note } from "../widget/note.tsx";
import { SubscriptionCard } from "../widget/subscription_card.tsx";

const texts = larkfellTexts.account;

export default function LarkfellAccountPage() {
  const app = useContainer();
  const isLoading = useWatch(subscriptionsProvider, ({ busy }) => busy);
  const reload = () => {
    if (!isLoading) app.invalidate(subscriptionsProvider);
  };
  return (
    <PageScaffold
      title={texts.title}
      actions={
        <IconButton edge="end" aria-label={texts.reload} onClick={reload}>
          <RefreshIcon />
        </IconButton>
      }
    >
      <PullToRefresh onRefresh={reload} />
      <Stack sx={{ gap: 2, pt: 1, wordBreak: "keep-all", overflowWrap: "anywhere" }}>
        <SignedInCard />
        {isLoading ? <CircularProgress sx={{ m: "24px auto" }} /> : <Subscriptions />}
        <Button
          variant="contained"
          startIcon={<OpenInNewIcon data-directed />}
          onClick={() => app.read(uriUtilsProvider).tryLaunch(`${webAddresses.portal}/portal`)}
        >
          <bdi>{texts.subscribe}</bdi>
        </Button>
        <Note>{texts.paymentNote}</Note>
        <Button variant="outlined" startIcon={<LogoutIcon data-directed />} onClick={() => logOut(app)}>
          {texts.logOut}
        </Button>
      </Stack>
    </PageScaffold>
  );
}

function SignedInCard() {
  const email = useWatch(Preferences.portalEmail);
  return (
    <Card>
      <ListItem component="div">
        <ListItemAvatar>
          <Avatar sx={{ bgcolor: "primaryContainer", color: "onPrimaryContainer" }}>
            <PersonIcon />
          </Avatar>
        </ListItemAvatar>
        <ListItemText primary={<bdi>{email || "—"}</bdi>} secondary={texts.signedIn} />
      </ListItem>
    </Card>
  );
}

function Subscriptions() {
  const { kind, value: subscriptions = [], error } = useWatch(subscriptionsProvider);
  if (kind === "error") return <ErrorBox error={error} />;
  if (subscriptions.length === 0) {
    return (
      <Card>
        <CardContent>
          <Typography>{texts.empty}</Typography>
          <Typography variant="bodyMedium" color="textSecondary">
            {texts.emptyHint}
          </Typography>
        </CardContent>
      </Card>
    );
  }
  const names = lineNames(subscriptions);
  return (
    <>
      {subscriptions.map((subscription, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the portal may leave ids out
        <SubscriptionCard key={index} name={names.get(subscription.id)} subscription={subscription} />
      ))}
      {subscriptions.filter(LarkfellSubscription.connectable).length > 1 && <Note>{texts.switchHint}</Note>}
    </>
  );
}
