import FilterIcon from "@mui/icons-material/FilterListRounded";
import Box from "@mui/material/Box";
import Chip from "@mui/material/Chip";
import Typography from "@mui/material/Typography";
import { useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { isProxyFilter } from "../../../core/utils/text/text_checks.ts";
import { CustomTextFormField } from "../../../core/widget/inputs/custom_text_form_field.tsx";
import { ProxyFilter, proxyFilterModes } from "../model/proxy_filter.ts";

interface Props {
  expression: string;
  /** Gets every expression that can be used. */
  onChange: (expression: string) => void;
}

/** Which proxies may carry a rule's traffic. What is written stays while another choice is tried. */
export function ProxyFilterEditor({ expression, onChange }: Props) {
  const { rule } = useTranslations().pages.settings.routing.routeRule;
  const [filter, setFilter] = useState(() => ProxyFilter.parse(expression));
  const { mode, text } = filter;

  const change = (next: ProxyFilter) => {
    setFilter(next);
    const written = ProxyFilter.toRegex(next);
    if (isProxyFilter(written) && written !== expression) onChange(written);
  };
  return (
    <Box sx={{ display: "grid", gap: 1.5, px: 2, py: 1.5 }}>
      <Typography variant="bodyLarge" sx={{ display: "flex", alignItems: "center", gap: 1 }}>
        <FilterIcon fontSize="small" color="primary" />
        {rule.proxyFilterTitle}
      </Typography>
      <Box sx={{ display: "flex", flexWrap: "wrap", columnGap: 1, rowGap: 2 }}>
        {proxyFilterModes.map((choice) => (
          <Chip
            key={choice}
            aria-pressed={choice === mode}
            variant={choice === mode ? "filled" : "outlined"}
            label={rule.proxyFilterModes[choice]}
            onClick={() => change({ mode: choice, text })}
          />
        ))}
      </Box>
      {mode !== "all" && (
        <CustomTextFormField
          hint={rule.proxyFilterExample[mode]}
          value={text}
          onChange={(next) => change({ mode, text: next })}
          error={isProxyFilter(ProxyFilter.toRegex(filter)) ? null : rule.validProxyFilter}
          autoCorrect={false}
        />
      )}
      <Typography variant="bodyMedium" color="textSecondary">
        <Explanation mode={mode} text={text.trim()} />
      </Typography>
    </Box>
  );
}

function Explanation({ mode, text }: ProxyFilter) {
  const { rule } = useTranslations().pages.settings.routing.routeRule;
  if (mode === "all" || !text) return rule.proxyFilterAll;
  const explain = {
    contains: rule.proxyFilterContains,
    exact: rule.proxyFilterExact,
    regex: rule.proxyFilterRegex,
  }[mode];
  return `${explain({ text })} ${rule.proxyFilterGroup}`;
}
