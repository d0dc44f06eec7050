import DataUsageIcon from "@mui/icons-material/DataUsageRounded";
import EventIcon from "@mui/icons-material/EventRounded";
import VerifiedIcon from "@mui/icons-material/VerifiedOutlined";
import Box from "@mui/material/Box";
import Card from "@mui/material/Card";
import CardContent from "@mui/material/CardContent";
import Divider from "@mui/material/Divider";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { LarkfellSubscription } from "../model/larkfell_subscription.ts";
import { larkfellTexts } from "../model/larkfell_texts.ts";

const texts = larkfellTexts.account;

interface Props {
  /** That of its profile. */
  name: string | undefined;
  subscription: LarkfellSubscription;
}

/** It takes the focus, so that a remote control scrolls to each one. */
export function SubscriptionCard({ name, subscription }: Props) {
  return (
    <Card component="section" tabIndex={0}>
      <CardContent sx={{ display: "grid", gap: 1.5 }}>
        <Typography variant="titleLarge" component="h2" sx={{ fontWeight: 700 }}>
          <bdi>{name ?? subscription.planName}</bdi>
        </Typography>
        <Divider />
        <Figure icon={<VerifiedIcon />} label={texts.status}>
          {LarkfellSubscription.statusLabel(subscription)}
        </Figure>
        <Figure icon={<DataUsageIcon />} label={texts.traffic}>
          {LarkfellSubscription.trafficLabel(subscription)}
        </Figure>
        <Figure icon={<EventIcon />} label={texts.end}>
          {LarkfellSubscription.endLabel(subscription)}
        </Figure>
        {!LarkfellSubscription.connectable(subscription) && (
          <Typography variant="bodyMedium" dir="ltr" sx={warning}>
            {texts.notConnectable}
          </Typography>
        )}
      </CardContent>
    </Card>
  );
}

function Figure({ icon, label, children }: { icon: ReactNode; label: string; children: string }) {
  return (
    <Box sx={{ display: "flex", flexWrap: "wrap", alignItems: "center", columnGap: 1.5 }}>
      <Box sx={{ display: "flex", color: "primary.main" }}>{icon}</Box>
      <Typography variant="bodyMedium">{label}</Typography>
      <Typography variant="bodyMedium" sx={{ flexGrow: 1, fontWeight: 600, textAlign: "end" }}>
        <bdi>{children}</bdi>
      </Typography>
    </Box>
  );
}

const warning = {
  p: 1.5,
  borderRadius: 2,
  bgcolor: "secondaryContainer",
  color: "onSecondaryContainer",
  whiteSpace: "pre-line",
};
