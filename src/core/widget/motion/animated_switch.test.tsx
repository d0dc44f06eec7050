import { fireEvent, render, screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { AnimatedText } from "./animated_text.tsx";

test("texts that change quickly leave one after another, and never lie on themselves", () => {
  const { container, rerender } = render(<AnimatedText>Connecting</AnimatedText>);
  const texts = () => [...container.querySelectorAll("p")].map((text) => text.textContent);
  const first = screen.getByText("Connecting");
  rerender(<AnimatedText>Connecting</AnimatedText>);
  expect(texts()).toEqual(["Connecting"]);
  rerender(<AnimatedText>Connected</AnimatedText>);
  expect(texts()).toEqual(["Connecting", "Connected"]);
  expect(screen.getByText("Connecting")).toBe(first); // not drawn anew to leave
  rerender(<AnimatedText>Waiting</AnimatedText>);
  rerender(<AnimatedText>Connected</AnimatedText>);
  expect(texts()).toEqual(["Connecting", "Waiting", "Connected"]);
  for (const text of ["Connecting", "Waiting", "Connected"]) {
    fireEvent.animationEnd(screen.getByText(text).parentElement as HTMLElement);
  }
  expect(texts()).toEqual(["Connected"]);
});
