import RouteIcon from "@mui/icons-material/AltRouteRounded";
import Box from "@mui/material/Box";
import Chip from "@mui/material/Chip";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { useWatch } from "../../../../core/state/react.tsx";
import { chipStrip } from "../../../../core/theme/chip_strip.ts";
import type { OutboundGroup } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { isRuleGroupTag, visibleTag } from "../../../../singbox/model/outbound_tags.ts";
import { proxiesOverviewNotifierProvider } from "../../notifier/proxies_overview_notifier.ts";

/** Leads to the groups that the core has made for routing rules, if there are any. */
export function GroupSwitcher({ shown }: { shown: OutboundGroup }) {
  const { mainGroup, ruleGroupNote } = useTranslations().pages.proxies;
  const proxies = useWatch(proxiesOverviewNotifierProvider.notifier);
  if (proxies.groups.length < 2) return null;
  return (
    <Box sx={{ pb: 2 }}>
      <Box sx={chipStrip}>
        {proxies.groups.map(({ tag }) => (
          <Chip
            key={tag}
            aria-pressed={tag === shown.tag}
            variant={tag === shown.tag ? "filled" : "outlined"}
            icon={isRuleGroupTag(tag) ? <RouteIcon /> : undefined}
            label={isRuleGroupTag(tag) ? <bdi>{visibleTag(tag)}</bdi> : mainGroup}
            onClick={() => proxies.showGroup(tag)}
          />
        ))}
      </Box>
      {isRuleGroupTag(shown.tag) && (
        <Typography variant="bodySmall" color="textSecondary">
          {ruleGroupNote({ filter: visibleTag(shown.tag) })}
        </Typography>
      )}
    </Box>
  );
}
