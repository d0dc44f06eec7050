/*
 * Draws one step of a form: a row with the title and the chosen label, which unfolds into radio
 * options. It keeps no choice of its own; the parent passes `chosen` and learns of a new value
 * through `onChoose`. The children are outside the folding part, so they stay visible when it is
 * closed.
 */
import Box from "@mui/material/Box";
import type { ReactNode } from "react";
import { FoldingRow } from "../../../core/widget/lists/folding_row.tsx";
import { OptionRow } from "../../../core/widget/lists/option_row.tsx";

export interface Choice<T> {
  readonly value: T;
  /**
   * Also the key in the list, so it must be unique within a step.
   */
  readonly label: string;
  readonly hint: string;
}

interface Props<T> {
  title: string;
  hint: string;
  choices: readonly Choice<T>[];
  /**
   * Compared with `===`, so an object has to be the very same one to count as chosen.
   */
  chosen: T;
  onChoose: (value: T) => void;
  /** What the chosen one needs. */
  children: ReactNode;
}

/** One of several ways, which fold away once the user has chosen. */
export function ShareStep<T>({ title, hint, choices, chosen, onChoose, children }: Props<T>) {
  const chosenLabel = choices.find(({ value }) => value === chosen)?.label;
  return (
    <Box sx={{ borderRadius: 4, bgcolor: "surfaceContainerHighest" }}>
      <FoldingRow
        title={
          <Box component="span" sx={heading}>
            {title}
            <Box component="span" sx={{ color: "primary.main" }}>
              {chosenLabel}
            </Box>
          </Box>
        }
        subtitle={hint}
      >
        {(fold) => (
          <Box role="radiogroup" aria-label={title}>
            {choices.map(({ value, label, hint }) => (
              <OptionRow
                key={label}
                kind="radio"
                label={label}
                detail={hint}
                checked={value === chosen}
                onClick={() => {
                  // The value is reported before the row folds, even if it was already the chosen
                  // one.
                  onChoose(value);
                  fold();
                }}
              />
            ))}
          </Box>
        )}
      </FoldingRow>
      <Box sx={{ display: "grid", gap: 2, px: 2, pb: 2, "&:empty": { display: "none" } }}>{children}</Box>
    </Box>
  );
}

const heading = { display: "flex", flexWrap: "wrap", justifyContent: "space-between", columnGap: 2 };
