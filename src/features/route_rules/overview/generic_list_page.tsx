import AddIcon from "@mui/icons-material/AddRounded";
import ClearAllIcon from "@mui/icons-material/ClearAllRounded";
import RemoveIcon from "@mui/icons-material/RemoveCircleOutlineRounded";
import Box from "@mui/material/Box";
import Card from "@mui/material/Card";
import IconButton from "@mui/material/IconButton";
import ListItem from "@mui/material/ListItem";
import ListItemButton from "@mui/material/ListItemButton";
import ListItemText from "@mui/material/ListItemText";
import Tooltip from "@mui/material/Tooltip";
import { useMemo } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { FloatingButton } from "../../../core/widget/inputs/floating_button.tsx";
import { LazyList } from "../../../core/widget/lists/lazy_list.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { RuleEnum } from "../model/rule_enum.ts";
import { genericListNotifierProvider } from "../notifier/generic_list_notifier.ts";
import { parseOrderId } from "../notifier/rule_notifier.ts";

interface Props {
  orderId: string;
  ruleEnum: string;
}

/** The values of one list of a rule. */
export default function GenericListPage({ orderId, ruleEnum: name }: Props) {
  const t = useTranslations();
  const { genericList } = t.pages.settings.routing.routeRule;
  // An address of the browser's can name anything.
  const ruleEnum = RuleEnum.values.find((known) => known === name) ?? "domain";
  const provider = genericListNotifierProvider({ orderId: parseOrderId(orderId), ruleEnum });
  const values = useWatch(provider);
  const notifier = useWatch(provider.notifier);
  const dialogs = useWatch(dialogNotifierProvider);
  const rows = useMemo(() => values.map((value, index) => ({ value, index })), [values]);
  const isEmpty = values.length === 0;
  const validator = RuleEnum.validator(ruleEnum, t);

  const add = async () => {
    const value = await dialogs.showSettingText({ title: genericList.addNew, validator });
    if (value !== undefined) notifier.add(value);
  };
  const edit = async (index: number, before: string) => {
    const value = await dialogs.showSettingText({ title: genericList.update, validator, value: before });
    if (value !== undefined) notifier.update(index, value);
  };
  const clear = async () => {
    const { clearList: title, clearListMsg: message } = genericList;
    if (await dialogs.showConfirmation({ title, message })) notifier.reset();
  };
  return (
    <PageScaffold
      title={RuleEnum.present(ruleEnum, t)}
      actions={
        <Tooltip title={genericList.clearList}>
          <span>
            <IconButton edge="end" disabled={isEmpty} onClick={clear} aria-label={genericList.clearList}>
              <ClearAllIcon />
            </IconButton>
          </span>
        </Tooltip>
      }
      footer={
        <FloatingButton variant={isEmpty ? "extended" : "circular"} aria-label={genericList.addNew} onClick={add}>
          <AddIcon />
          {isEmpty && genericList.addNew}
        </FloatingButton>
      }
    >
      <Box sx={{ pt: 1 }}>
        <LazyList items={rows} keyOf={({ index }) => `${index}`} rowHeight={56} gap={8}>
          {({ value, index }) => (
            <Card>
              <ListItem
                disablePadding
                secondaryAction={
                  <Tooltip title={t.common.delete}>
                    <IconButton
                      edge="end"
                      aria-label={`${t.common.delete} ${value}`}
                      onClick={() => notifier.remove(index)}
                    >
                      <RemoveIcon />
                    </IconButton>
                  </Tooltip>
                }
              >
                <ListItemButton onClick={() => edit(index, value)}>
                  <ListItemText primary={<bdi>{value}</bdi>} sx={{ overflowWrap: "anywhere" }} />
                </ListItemButton>
              </ListItem>
            </Card>
          )}
        </LazyList>
      </Box>
    </PageScaffold>
  );
}
